import type { BookCurrency } from '../../../core/money/currencies.ts';
import { isNameOf } from '../../../core/tasks/assignees/assigneeMatching.ts';
import { trimText } from '../../../core/text/normalizeText.ts';
import { russian, says } from '../../../core/text/russianPattern.ts';
import type { Asset } from '../../../core/warehouse/warehouseTypes.ts';
import type { UserClock } from '../parser/intentTypes.ts';
import { isOrder } from '../parser/severalOrders.ts';
import { wantsAnswer } from '../requests/questions.ts';
import { listenTo } from './heard.ts';
import type { ActionPayload, ProposedAction } from './requestTypes.ts';

/** What the user has said, as far as an answer can be held against it. */
export interface Said extends UserClock {
  /** The last message, with the order that it completes. */
  text: string;
  /** The last message asks, and orders nothing. */
  isQuestion: boolean;
  /** The same with the messages before it and all files. */
  spoken: string;
  /** Everything that the model has read, with the texts of the records. */
  read: string;
  /** The ids of all who were named. */
  people: ReadonlySet<string>;
  /** Pictures show what no words name, and what is said in other languages than Russian these checks don't understand. */
  isUnderstood: boolean;
  /** Of the books. */
  currency: BookCurrency;
}

/** «Пусть придёт Вера, ладно?» */
const CONSENT = /, ?[а-яё]{1,12}\?$/i;

/** Whether a message asks, and neither orders nor tells anything: «Сколько клея? Два ведра ушло» does. */
export function onlyAsks(message: string): boolean {
  const sentences = message
    .trim()
    .replace(CONSENT, '')
    .split(/[.!?]\s+/);
  const last = sentences[sentences.length - 1];
  return wantsAnswer(last) && !isOrder(last);
}

export interface NamedRecord {
  id: string;
  name: string;
  /** Accounts, debts and goods are kinds of their own. */
  kind: string;
}

interface Person {
  id: string;
  full_name: string;
  uchastok?: string | null;
}

export interface JudgedRecords {
  assets: readonly Asset[];
  tasks: readonly { id: string; title: string; assignee_name: string | null; due_date: string | null }[];
  people: readonly Person[];
  events: readonly { id: string; quantity_change: number }[];
  /** What is written inside tasks and documents, by their ids. */
  lines: ReadonlyMap<unknown, readonly string[]>;
  /** Everything that has a name of its own; tasks that are done are not there. */
  named: readonly NamedRecord[];
}

/** One answer of a language model, with what it is held against. */
export interface Answer {
  actions: readonly ProposedAction[];
  said: Said;
  records: JudgedRecords;
}

/** The fields that say what an order is about. */
const SUBJECT = /^(?:ids?|entity_id|(?:[a-z]+_)?asset_id)$/;

const entriesOf = (payload: ActionPayload): ActionPayload[] => [
  payload,
  ...(Array.isArray(payload.items) ? payload.items : []),
];

/** The records that an action changes, or books on. */
export function recordsOf(action: ProposedAction, { named }: JudgedRecords): NamedRecord[] {
  const ids = idsOf(action);
  return named.filter(({ id }) => ids.includes(id));
}

const idsOf = ({ payload }: ProposedAction): unknown[] =>
  entriesOf(payload).flatMap((fields) =>
    Object.entries(fields).flatMap(([field, value]) => (SUBJECT.test(field) ? [value].flat() : [])),
  );

/** What the records count: the balances of all that an action is about, and the movement that it changes. */
export const balancesOf = (action: ProposedAction, { assets, events }: JudgedRecords): number[] => {
  const ids = idsOf(action);
  const movement = events.find(({ id }) => ids.includes(id));
  const items = assets.filter(({ id }) => ids.includes(id));
  return [
    ...items.flatMap(({ quantity, min_quantity }) => [quantity, min_quantity]),
    movement?.quantity_change,
  ].flatMap((number) => Number(number) || []);
};

export const itemOf = (payload: ActionPayload, { assets }: JudgedRecords): Asset | undefined =>
  assets.find(({ id }) => id === (payload.asset_id ?? payload.cash_asset_id ?? payload.from_asset_id ?? payload.id));

const AMOUNTS = ['quantity_change', 'quantity', 'min_quantity', 'estimated_hours'];

/** The amounts that an action books; an empty card names none. */
export const numbersOf = (payload: ActionPayload): number[] =>
  entriesOf(payload).flatMap((fields) => AMOUNTS.flatMap((field) => Number(fields[field]) || []));

const WRITTEN = [
  ...['title', 'name', 'description', 'content', 'note', 'checklist', 'replace'],
  ...['object_context', 'client_context'],
];

/** What an action writes down in words. */
export const wordsOf = (payload: ActionPayload): string => JSON.stringify(WRITTEN.map((field) => payload[field]));

/** Those to whom an action gives work, rights or goods. */
export function peopleOf(payload: ActionPayload, { people }: JudgedRecords): Person[] {
  const ids = [payload.assignee_ids, payload.member_id].flat();
  const names = [payload.assignee_name, payload.assignee_names, payload.member_name, payload.target_location]
    .flatMap((written) => trimText(written).split(/\s*,\s*/))
    .filter(Boolean);
  return people.filter(
    ({ id, full_name }) => ids.includes(id) || names.some((name) => name === full_name || isNameOf(name, full_name)),
  );
}

const SELF = russian`\<(?:я|мне|меня|мной|сам[аи]?|себ[ея]|напомни)\>`;
const EVERYBODY = russian`\<(?:вс(?:е|ем|ех)|кажд(?:ый|ому|ого)|остальн|команд|ребят|оба|обоим)`;
const WORD = /[А-ЯЁ][а-яё]{1,20}|[а-яё]{3,20}/g;

/** Who was named, by name, by what they do or by a note about them. */
export function peopleNamed(
  spoken: string,
  { people, tasks }: Pick<JudgedRecords, 'people' | 'tasks'>,
  notes: readonly string[],
  speakerId: string,
): ReadonlySet<string> {
  const heard = listenTo(spoken);
  const told = [
    spoken,
    ...notes.filter((note) => heard(note).length > 0),
    ...tasks.flatMap(({ title, assignee_name }) => (heard(title).length > 0 ? (assignee_name ?? []) : [])),
  ].join(' ');
  const words = [...new Set(told.match(WORD) ?? [])];
  const isNamed = ({ id, full_name, uchastok }: Person) =>
    says(spoken, EVERYBODY) ||
    (id === speakerId && says(spoken, SELF)) ||
    (uchastok && heard(uchastok).length > 0) ||
    words.some((word) => isNameOf(word, full_name));
  return new Set(people.filter(isNamed).map(({ id }) => id));
}
