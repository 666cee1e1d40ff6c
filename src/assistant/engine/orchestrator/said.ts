import type { BookCurrency } from '../../../core/money/currencies.ts';
import { isNameOf } from '../../../core/tasks/assignees/assigneeMatching.ts';
import type { ResourceLine } from '../../../core/tasks/materials/resourceLine.ts';
import { trimText } from '../../../core/text/normalizeText.ts';
import { allMatches, russian, says } from '../../../core/text/russianPattern.ts';
import type { Asset, InventoryEvent } from '../../../core/warehouse/warehouseTypes.ts';
import { entriesOf } from '../actions/namedRecords.ts';
import type { UserClock } from '../dates/localTime.ts';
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
  /** The last message thanks, or takes note of what was carried out: «спасибо», «супер». */
  isTalk: boolean;
  /** The same with the person's messages before it and all files. */
  spoken: string;
  /** Where the records of an order are named: the last message, unless it refers to those before it. */
  meant: string;
  /** Where the numbers of an order come from: the last message, unless it leaves them to the others. Nobody adds up several. */
  counted: readonly string[];
  /** What something may cost: «по 1500» was said before, or is remembered. */
  prices: readonly number[];
  /** What was ordered earlier in the conversation, whatever became of it. */
  ordered: readonly Pick<ProposedAction, 'type' | 'payload'>[];
  /** Everything that the model has read, with the texts of the records. */
  read: string;
  /** The ids of all who were named. */
  people: ReadonlySet<string>;
  /** Pictures show what no words name, and what is said in other languages than Russian these checks don't understand. */
  isUnderstood: boolean;
  /** Of the books. */
  currency: BookCurrency;
  speakerId: string;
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

/** «Оле 500 на краску и Вере 900» */
const BETWEEN = /[,;.!?:]\s+|\n|\s(?:и|а)\s/;
/** A message may be long, and its orders many. */
const MOST_PARTS = 40;

/** The parts of a message, each of which speaks of one thing where it speaks of several. */
export const partsTold = (text: string): string[] => text.split(BETWEEN).slice(0, MOST_PARTS);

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
  events: readonly InventoryEvent[];
  /** What is written inside tasks and documents, by their ids. */
  lines: ReadonlyMap<unknown, readonly string[]>;
  /** What tasks plan to use, by their ids. */
  materials: ReadonlyMap<unknown, readonly Pick<ResourceLine, 'assetName' | 'qty'>[]>;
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

/** The records that an action changes, or books on, and the shelf that it takes goods to. */
export function recordsOf(action: ProposedAction, { named }: JudgedRecords): NamedRecord[] {
  const ids = idsOf(action);
  const { section_name, target_location } = action.payload;
  const isShelf = ({ kind, name }: NamedRecord) =>
    kind === 'asset_sections' && [section_name, target_location].some((place) => place === name);
  return named.filter((one) => ids.includes(one.id) || isShelf(one));
}

const idsOf = (action: ProposedAction): unknown[] =>
  entriesOf(action).flatMap((fields) =>
    Object.entries(fields).flatMap(([field, value]) => (SUBJECT.test(field) ? [value].flat() : [])),
  );

/** What the records count: the balances of all that an action is about, the movement that it changes, and what a task needs. */
export const balancesOf = (action: ProposedAction, { assets, events, materials }: JudgedRecords): number[] => {
  const ids = idsOf(action);
  const movement = events.find(({ id }) => ids.includes(id));
  const items = assets.filter(({ id }) => ids.includes(id));
  return [
    ...items.flatMap(({ quantity, min_quantity }) => [quantity, min_quantity]),
    carriedTo(action.payload, events),
    movement?.quantity_change,
    ...(materials.get(action.payload.id) ?? []).map(({ qty }) => qty),
  ].flatMap((number) => Number(number) || []);
};

/** How much of an item was taken to the place that it leaves now: «верни все с веранды», «Олег вернул дрели». */
export const carriedTo = (
  { asset_id, source_location: place }: ActionPayload,
  events: readonly InventoryEvent[],
): number =>
  events
    .filter((one) => place && one.asset_id === asset_id)
    .reduce(
      (sum, one) =>
        sum + one.quantity_change * (Number(one.target_location === place) - Number(one.source_location === place)),
      0,
    );

export const itemOf = (payload: ActionPayload, { assets }: JudgedRecords): Asset | undefined =>
  assets.find(({ id }) => id === (payload.asset_id ?? payload.cash_asset_id ?? payload.from_asset_id ?? payload.id));

const AMOUNTS = ['quantity_change', 'quantity', 'min_quantity', 'estimated_hours'];

/** The amounts that an action books; an empty card names none. */
export const numbersOf = (payload: ActionPayload): number[] =>
  entriesOf({ payload }).flatMap((fields) => AMOUNTS.flatMap((field) => Number(fields[field]) || []));

const WRITTEN = [
  ...['title', 'name', 'description', 'content', 'note', 'checklist', 'replace'],
  ...['object_context', 'client_context'],
];

/** What an action writes down in words. */
export const wordsOf = (payload: ActionPayload): string => JSON.stringify(WRITTEN.map((field) => payload[field]));

/** All that an answer says, with the names of what it changes. */
export const heldBy = ({ actions, records }: Answer): string =>
  JSON.stringify(
    actions.map((one) => [one.payload, recordsOf(one, records).map(({ name }) => name)]),
    (field, value) => (/(?:id|date)$/.test(field) ? undefined : value),
  );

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

/** «Напомни», «поеду», «смотрим» */
const SELF = russian`\<(?:я|мне|меня|мной|мы|нам|сам[аи]?|себ[ея]|напомни|[а-яё]{0,4}(?:еду|йду|езжу|хожу|беру|везу|делаю|звоню|смотрю|едем|делаем|смотрим)|возьму|куплю)\>`;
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
  const assigned = tasks.flatMap(({ title, assignee_name }) => (heard(title).length > 0 ? (assignee_name ?? []) : []));
  const called = calledIn([spoken, ...notes].join(' '), people);
  const isNamed = ({ id, full_name, uchastok }: Person) =>
    says(spoken, EVERYBODY) ||
    (id === speakerId && says(spoken, SELF)) ||
    (uchastok && heard(uchastok).length > 0) ||
    assigned.some((names) => names.includes(full_name)) ||
    called.some((one) => one.id === id);
  return new Set(people.filter(isNamed).map(({ id }) => id));
}

/** «Сань, глянь» */
const ADDRESSED = russian`\<([а-яё]{2,6}?)ь?,`;

/** Those whom a text calls by their names. */
export function calledIn(text: string, people: readonly Person[]): Person[] {
  const addressed = allMatches(text, ADDRESSED).flatMap(([, stem]) => [`${stem}а`, `${stem}я`]);
  const words = [...new Set([...(text.match(WORD) ?? []), ...addressed])];
  return people.filter(({ full_name }) => words.some((word) => isNameOf(word, full_name)));
}
