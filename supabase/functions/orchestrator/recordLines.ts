/*
 * Turns the records gathered for a request into titled lists of text lines, then cuts those lists
 * down to a character limit. recordLists picks and orders the records, while the fact helpers
 * return loose arrays in which false, null and empty values mean that there is nothing to say;
 * listed drops those. Building a line also gives its record a number if it has none yet, so the
 * order of building decides the numbers. writeLists runs last, on the finished lists, and takes
 * lines away from the end of whichever list is longest at that moment.
 */
import { amountIn, type Books } from '../../../src/core/money/bookCurrency.ts';
import { isMoneyAccount } from '../../../src/core/money/ledger.ts';
import { stripTaskNoteVudo } from '../../../src/core/tasks/materials/taskNote.ts';
import { isTaskOverdue } from '../../../src/core/tasks/taskFocus.ts';
import { TASK_PRIORITY_LABELS, TASK_STATUS_LABELS } from '../../../src/core/tasks/taskVocabulary.ts';
import { dueDateParts, isWholeDay } from '../../../src/core/time/dueDates.ts';
import { isLowStock, isStockItem, serialNumberList } from '../../../src/core/warehouse/stockItems.ts';
import { ASSET_STATUS_LABELS, INVENTORY_EVENT_LABELS } from '../../../src/core/warehouse/stockVocabulary.ts';
import type { Asset, InventoryEvent } from '../../../src/core/warehouse/warehouseTypes.ts';
import type { NeededRecords } from './neededRecords.ts';
import type { RecordNumbers } from './recordNumbers.ts';
import type { PersonRow, TaskRow } from './records.ts';
import type { RecordText } from './recordTexts.ts';

/** One kind of records, the most needed first: a list that is too long loses its end. */
export interface RecordList {
  title: string;
  lines: string[];
}

/** How the user reads money and time; without books only the device knows the currency. */
export interface Reader {
  books: Books | null;
  timeZone: string;
}

/** Each record on a line of its own, with its short number before its name. People are never told the numbers. */
export function recordLists(
  records: NeededRecords,
  texts: ReadonlyMap<string, RecordText>,
  numbers: RecordNumbers,
  { books, timeZone }: Reader,
): RecordList[] {
  const { people, sections, assets, tasks, events, documents, notes, slang, isPart } = records;
  // An id that is null or not among the records gives undefined, and listed later drops it, so the
  // line just says nothing of the place.
  const shelf = (id: string | null) => sections.find((section) => section.id === id)?.name;
  const folder = (id: string | null) => documents.find((document) => document.id === id)?.title;
  // numberOf gives the number already known for this id or assigns the next one, so calling this
  // has a lasting effect on `numbers`. With no facts left the line ends after the name.
  const line = (kind: Parameters<RecordNumbers['numberOf']>[0], id: string, name: string | null, facts: unknown[]) =>
    oneLine(`${numbers.numberOf(kind, id)} ${name}${listed(facts)}`);
  const text = (id: string) => texts.get(id)?.lines ?? [];
  const goods = (items: readonly Asset[]) =>
    items.map((item) => line('assets', item.id, item.name, itemFacts(item, shelf(item.section_id))));
  const money = new Set(assets.filter(isMoneyAccount).map(({ id }) => id));
  // A money movement is converted with the books; without books it becomes null and is left out,
  // instead of showing a sum with no currency. Other movements keep their plain quantity.
  const movedAmount = ({ asset_id, quantity_change }: InventoryEvent) =>
    asset_id && money.has(asset_id) ? books && amountIn(books, quantity_change) : quantity_change;
  // Naming who wrote a movement down tells something only when there is more than one person.
  const author = ({ user_id }: InventoryEvent) =>
    people.length > 1 ? people.find(({ id }) => id === user_id)?.full_name : undefined;
  // The array is evaluated from top to bottom, and accounts and goods share the counter for
  // assets. With fresh numbers, two accounts become с1 and с2, and the first item in stock с3.
  // Moving a list therefore changes the numbers as well as the order of the text.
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
      title: isPart.assets ? 'Склад (не весь)' : 'Склад',
      lines: goods(assets.filter((item) => isStockItem(item) && !isLowStock(item))),
    },
    { title: 'Заканчивается на складе', lines: goods(assets.filter((item) => isStockItem(item) && isLowStock(item))) },
    {
      title: isPart.tasks ? 'Задачи (не все)' : 'Задачи',
      lines: tasks.flatMap((task) => [line('tasks', task.id, task.title, taskFacts(task, timeZone)), ...text(task.id)]),
    },
    {
      title: 'Последние операции',
      lines: events.map((event) =>
        oneLine(
          `${numbers.numberOf('inventory_events', event.id)} ${labelOf(INVENTORY_EVENT_LABELS, event.event_type)} ${event.asset_name}${listed(movementFacts(event, movedAmount(event), timeZone, author(event)))}`,
        ),
      ),
    },
    {
      title: isPart.documents ? 'Документы (не все)' : 'Документы',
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
  // A list without lines goes together with its title, so an empty space gives an empty array.
  return lists.filter(({ lines }) => lines.length > 0);
}

const inCurrency = ({ currency }: Books): string => (currency === 'RUB' ? 'в рублях' : `в ${currency}`);

/** A name with a line break would look like a line of the request itself. */
const oneLine = (text: string): string => text.replace(/\s+/g, ' ').trim();

function listed(facts: readonly unknown[]): string {
  // Zero is kept because a quantity of 0 is a fact, while other falsy values stand for an absent
  // one. For example ['5 шт', undefined, false, 'минимум 2'] becomes «: 5 шт, минимум 2».
  const known = facts.filter((fact) => fact === 0 || Boolean(fact));
  return known.length > 0 ? `: ${known.join(', ')}` : '';
}

/**
 * A code that has no label is shown as it is, not dropped.
 */
const labelOf = (labels: Record<string, string>, code: string): string => labels[code] ?? code;

/**
 * Tabs that are not listed here add nothing to the sentence of sectionsSeen; if none is listed, it
 * says «только чат».
 */
const SECTIONS: Record<string, string> = {
  tasks: 'задачи',
  resources: 'склад и деньги',
  documents: 'документы',
  analytics: 'отчёты',
};

/** «видит задачи и документы» */
export const sectionsSeen = (tabs: readonly string[]): string =>
  `видит ${tabs.flatMap((tab) => SECTIONS[tab] ?? []).join(', ') || 'только чат'}`;

/**
 * can_edit is compared with false itself, since readPeople leaves it undefined when the caller may
 * not know the rights, and then nothing must be claimed. Likewise a missing visible_tabs is
 * silent, but an empty array is truthy and reads as «только чат».
 */
const personFacts = ({ uchastok, can_edit, visible_tabs }: PersonRow): unknown[] => [
  uchastok,
  can_edit === false && 'только смотрит',
  visible_tabs && sectionsSeen(visible_tabs),
];

/**
 * Quantity and unit form one string, so an item that has run out still shows «0 шт». The usual
 * status and a minimum of 0 or null are left out to keep lines short.
 */
const itemFacts = (item: Asset, shelf?: string): unknown[] => {
  const { quantity, unit, status, min_quantity, description, serial_numbers, serial_number } = item;
  const serials = serialNumberList(serial_numbers, serial_number);
  return [
    `${quantity} ${unit || 'шт'}`,
    shelf,
    status !== 'available' && labelOf(ASSET_STATUS_LABELS, status),
    min_quantity && `минимум ${min_quantity}`,
    serials.length > 0 && `серийный номер ${serials.join(' и ')}`,
    description && `описание «${description}»`,
  ];
};

/** «2026-12-28 10:00» on the user's clock, as the tools take it. */
const wallTime = (moment: string, timeZone: string): string =>
  new Date(moment).toLocaleString('sv', { timeZone }).slice(0, 16);

/**
 * The Swedish locale writes dates as year-month-day. In Europe/Moscow the moment 2026-03-01T22:30Z
 * falls on 2026-03-02, so the zone can decide whether a task is overdue.
 */
const dayOn = (moment: Date, timeZone: string): string => moment.toLocaleDateString('sv', { timeZone });

/**
 * Abbreviated units need no agreement with the number: an interval of 2 with `weekly` reads
 * «повтор раз в 2 нед.».
 */
const REPEATED = { daily: 'дн.', weekly: 'нед.', monthly: 'мес.' };

/** A deadline as the user's clock shows it. */
const deadlineText = (due: string, timeZone: string): string =>
  isWholeDay(due) ? (dueDateParts(due)?.ymd ?? '') : wallTime(due, timeZone);

const taskFacts = (task: TaskRow, timeZone: string): unknown[] => {
  const { status, priority, due_date, assignee_name, estimated_hours, repeat_rule } = task;
  return [
    labelOf(TASK_STATUS_LABELS, status),
    priority !== 'normal' && `приоритет ${labelOf(TASK_PRIORITY_LABELS, priority)}`,
    due_date && `срок ${deadlineText(due_date, timeZone)}`,
    isTaskOverdue(due_date, status, undefined, (moment) => dayOn(moment, timeZone)) && 'просрочена',
    assignee_name && `делает ${assignee_name}`,
    estimated_hours && `оценка ${estimated_hours} ч`,
    repeat_rule && `повтор раз в ${repeat_rule.interval} ${REPEATED[repeat_rule.frequency]}`,
  ];
};

/**
 * A movement with just one known place shows that place without an arrow. The time is cut to its
 * first ten characters, the date on the user's clock.
 */
const movementFacts = (event: InventoryEvent, amount: unknown, timeZone: string, author?: string): unknown[] => [
  amount,
  [event.source_location, event.target_location].filter(Boolean).join(' → '),
  stripTaskNoteVudo(event.note),
  wallTime(event.created_at, timeZone).slice(0, 10),
  author && `записал ${author}`,
];

/** The lists as text of at most so many characters: the longest loses its end first. */
export function writeLists(lists: readonly RecordList[], limit: number): string {
  // Lines are popped below, so the arrays are copied to leave the caller's lists whole.
  const written = lists.map(({ title, lines }) => ({ title, lines: [...lines] }));
  // The 2 is the colon and line break after a title, and the 1 is the break after a line. «Полки»
  // with one line of 10 characters counts as 5 + 2 + 10 + 1 = 18. The final join writes no last
  // break, so the text is one character shorter than counted and stays within the limit.
  const sizes = written.map(({ title, lines }) =>
    lines.reduce((size, line) => size + line.length + 1, title.length + 2),
  );
  let size = sizes.reduce((sum, next) => sum + next, 0);
  while (size > limit) {
    // On a tie the earlier list loses its line. The sizes must be lowered along with the total, or
    // the same list would be picked again and again.
    const longest = sizes.indexOf(Math.max(...sizes));
    // The text lines of a task or document stand after its own line, so they go first, each as a
    // whole.
    const last = written[longest]?.lines.pop();
    // The longest list is down to its bare title and the total is still over the limit, so nothing
    // is written at all.
    if (last === undefined) return '';
    sizes[longest] -= last.length + 1;
    size -= last.length + 1;
  }
  return written.map(({ title, lines }) => [`${title}:`, ...lines].join('\n')).join('\n');
}
