import { isSmallTalk } from '../../../src/assistant/engine/requests/smallTalk.ts';
import { amountIn, type Books } from '../../../src/core/money/bookCurrency.ts';
import { isMoneyAccount } from '../../../src/core/money/ledger.ts';
import { TASK_PRIORITY_LABELS, TASK_STATUS_LABELS } from '../../../src/core/tasks/taskVocabulary.ts';
import { itemStems, nameStems } from '../../../src/core/text/matchNames.ts';
import { ASSET_STATUS_LABELS, INVENTORY_EVENT_LABELS } from '../../../src/core/warehouse/stockVocabulary.ts';
import type { Asset, InventoryEvent } from '../../../src/core/warehouse/warehouseTypes.ts';
import type { RecordNumbers } from './recordNumbers.ts';
import type { PersonRow, TaskRow, WorkspaceRecords } from './records.ts';
import type { RecordText } from './recordTexts.ts';

/** One kind of records, the most needed first: a list that is too long loses its end. */
export interface RecordList {
  title: string;
  lines: string[];
}

export interface NeededRecords extends WorkspaceRecords {
  /** Those that the message names: an edit may need what is written inside them. */
  named: { tasks: string[]; documents: string[] };
}

const NEWEST = { tasks: 20, events: 6, documents: 6, assets: 6 };
/** So few items are listed whole: a model knows that «картошка» is «Картофель». */
const SMALL_STOCK = 40;
const MOST_NAMED = 40;

/** The records that a message may mean: those it names, everything that is always few, and the newest of the others. */
export function neededRecords(records: WorkspaceRecords, message: string, earlier: string): NeededRecords {
  const said = new Set(stemsOf(`${message} ${earlier}`));
  const slang = records.slang.filter((word) => stemsOf(word.said).every((stem) => said.has(stem)));
  for (const stem of slang.flatMap(({ means }) => stemsOf(means))) said.add(stem);
  const named = <Row>(rows: readonly Row[], stems: (row: Row) => string): Row[] => {
    const hits = rows.map((row) => ({ row, shared: words(stems(row)).filter((stem) => said.has(stem)).length }));
    const found = hits.filter(({ shared }) => shared > 0).sort((a, b) => b.shared - a.shared);
    return found.slice(0, MOST_NAMED).map(({ row }) => row);
  };
  const byTitle = ({ title }: { title: string }) => nameStems(title);
  const assets = named(records.assets, itemStems);
  const tasks = named(records.tasks, byTitle);
  const documents = named(records.documents, byTitle);
  const isTalk = isSmallTalk(message.split(/[,.!?]/, 1)[0]) && !/\d/.test(message);
  if (isTalk && [assets, tasks, documents].every((rows) => rows.length === 0)) return NO_RECORDS;

  const open = records.tasks.filter(({ status }) => status !== 'done');
  const money = records.assets.filter(isMoneyAccount);
  const listed = records.assets.length > SMALL_STOCK ? NEWEST.assets : SMALL_STOCK;
  const newest = records.assets.toSorted((a, b) => b.updated_at.localeCompare(a.updated_at)).slice(0, listed);
  const moved = records.events.filter((event) => assets.some(({ id }) => id === event.asset_id));
  return {
    ...records,
    slang,
    assets: [...new Set([...assets, ...money, ...newest])],
    tasks: [...new Set([...tasks, ...open.slice(0, NEWEST.tasks)])],
    documents: [...new Set([...documents, ...records.documents.slice(0, NEWEST.documents)])],
    events: [...new Set([...moved.slice(0, MOST_NAMED), ...records.events.slice(0, NEWEST.events)])],
    named: { tasks: idsOf(tasks), documents: idsOf(documents.filter(({ is_folder }) => !is_folder)) },
  };
}

const idsOf = (rows: readonly { id: string }[]): string[] => rows.map(({ id }) => id);

export const NO_RECORDS: NeededRecords = {
  assets: [],
  sections: [],
  events: [],
  tasks: [],
  documents: [],
  notes: [],
  people: [],
  slang: [],
  named: { tasks: [], documents: [] },
};

const words = (stems: string): string[] => stems.split(' ').filter((word) => word.length >= 3);
const stemsOf = (text: string): string[] => words(nameStems(text));

/** Each record on a line of its own, with its short number before its name. People are never told the numbers. */
export function recordLists(
  records: WorkspaceRecords,
  texts: ReadonlyMap<string, RecordText>,
  numbers: RecordNumbers,
  books: Books | null,
): RecordList[] {
  const { people, sections, assets, tasks, events, documents, notes, slang } = records;
  const shelf = (id: string | null) => sections.find((section) => section.id === id)?.name;
  const folder = (id: string | null) => documents.find((document) => document.id === id)?.title;
  const line = (kind: Parameters<RecordNumbers['numberOf']>[0], id: string, name: string | null, facts: unknown[]) =>
    oneLine(`${numbers.numberOf(kind, id)} ${name}${listed(facts)}`);
  const text = (id: string) => texts.get(id)?.lines ?? [];
  const goods = assets.filter((item) => !isMoneyAccount(item));
  const money = new Set(assets.filter(isMoneyAccount).map(({ id }) => id));
  const movedAmount = ({ asset_id, quantity_change }: InventoryEvent) =>
    asset_id && money.has(asset_id) ? books && amountIn(books, quantity_change) : quantity_change;
  const lists = [
    { title: 'Люди', lines: people.map((one) => line('people', one.id, one.full_name, personFacts(one))) },
    { title: 'Полки', lines: sections.map(({ id, name }) => line('asset_sections', id, name, [])) },
    {
      title: books ? `Счета и долги, ${inCurrency(books)}` : 'Счета и долги, остатки даст QUERY_WORKSPACE',
      lines: assets
        .filter(isMoneyAccount)
        .map(({ id, name, kind, quantity }) =>
          line('assets', id, name, [kind === 'debt' && 'наш долг', books && amountIn(books, quantity)]),
        ),
    },
    {
      title: 'Склад',
      lines: goods.map((item) => line('assets', item.id, item.name, itemFacts(item, shelf(item.section_id)))),
    },
    {
      title: 'Задачи',
      lines: tasks.flatMap((task) => [line('tasks', task.id, task.title, taskFacts(task)), ...text(task.id)]),
    },
    {
      title: 'Последние операции',
      lines: events.map((event) =>
        oneLine(
          `${numbers.numberOf('inventory_events', event.id)} ${labelOf(INVENTORY_EVENT_LABELS, event.event_type)} ${event.asset_name}${listed(movementFacts(event, movedAmount(event)))}`,
        ),
      ),
    },
    {
      title: 'Документы',
      lines: documents.flatMap(({ id, title, is_folder, parent_id }) => [
        line('documents', id, title, [is_folder && 'папка', folder(parent_id) && `в папке ${folder(parent_id)}`]),
        ...text(id),
      ]),
    },
    {
      title: 'Что просили помнить',
      lines: notes
        .filter(({ event_type }) => event_type === 'doroz_fact')
        .map(({ id, title }) => line('memory_events', id, title, [])),
    },
    { title: 'Слова этой команды', lines: slang.map(({ said, means }) => oneLine(`${said} = ${means}`)) },
  ];
  return lists.filter(({ lines }) => lines.length > 0);
}

const inCurrency = ({ currency }: Books): string => (currency === 'RUB' ? 'в рублях' : `в ${currency}`);

/** A name with a line break would look like a line of the request itself. */
const oneLine = (text: string): string => text.replace(/\s+/g, ' ').trim();

function listed(facts: readonly unknown[]): string {
  const known = facts.filter((fact) => fact === 0 || Boolean(fact));
  return known.length > 0 ? `: ${known.join(', ')}` : '';
}

const labelOf = (labels: Record<string, string>, code: string): string => labels[code] ?? code;

const personFacts = ({ uchastok, can_edit, visible_tabs }: PersonRow): unknown[] => [
  uchastok,
  can_edit === false && 'только смотрит',
  visible_tabs && `видит ${visible_tabs.join(' и ') || 'только чат'}`,
];

const itemFacts = ({ quantity, unit, status, min_quantity, description }: Asset, shelf?: string): unknown[] => [
  `${quantity} ${unit || 'шт'}`,
  shelf,
  status !== 'available' && labelOf(ASSET_STATUS_LABELS, status),
  min_quantity && `минимум ${min_quantity}`,
  description && `описание «${description}»`,
];

const taskFacts = ({ status, priority, due_date, assignee_name }: TaskRow): unknown[] => [
  labelOf(TASK_STATUS_LABELS, status),
  priority !== 'normal' && `приоритет ${labelOf(TASK_PRIORITY_LABELS, priority)}`,
  due_date && `срок ${due_date.replace(/[T ]00:00:00.*$/, '')}`,
  assignee_name && `делает ${assignee_name}`,
];

const movementFacts = (event: InventoryEvent, amount: unknown): unknown[] => [
  amount,
  [event.source_location, event.target_location].filter(Boolean).join(' → '),
  event.note,
  event.created_at.slice(0, 10),
];

/** The lists as text of at most so many characters: the longest loses its end first. */
export function writeLists(lists: readonly RecordList[], limit: number): string {
  const written = lists.map(({ title, lines }) => ({ title, lines: [...lines] }));
  const sizes = written.map(({ title, lines }) =>
    lines.reduce((size, line) => size + line.length + 1, title.length + 2),
  );
  let size = sizes.reduce((sum, next) => sum + next, 0);
  while (size > limit) {
    const longest = sizes.indexOf(Math.max(...sizes));
    const last = written[longest]?.lines.pop();
    if (last === undefined) return '';
    sizes[longest] -= last.length + 1;
    size -= last.length + 1;
  }
  return written.map(({ title, lines }) => [`${title}:`, ...lines].join('\n')).join('\n');
}
