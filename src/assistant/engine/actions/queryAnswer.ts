/*
 * Turns a count or rows that were already read into the Russian text of an answer, with the number
 * of records beside it. The heading names what was asked about, the status and the period, and the
 * count, list and movement-sum answers share it. A list gives one line to a row of whatever
 * entity, while a sum either adds balances by unit or adds movements by item and type. Nothing
 * here reads the database, so `kind`, which decides between money and plain units, has to be on
 * the rows before they arrive.
 */
import { DAY, formatDate, MOMENT } from '../../../core/i18n/formats.ts';
import { inRussian } from '../../../core/i18n/language.ts';
import { amountIn, type Books } from '../../../core/money/bookCurrency.ts';
import { moneyUnitFor } from '../../../core/money/currencies.ts';
import { isMoneyAccount } from '../../../core/money/ledger.ts';
import { groupBy } from '../../../core/records/groupBy.ts';
import { stripTaskMarkers } from '../../../core/tasks/description/markers.ts';
import { stripTaskNoteVudo } from '../../../core/tasks/materials/taskNote.ts';
import { TASK_STATUS_LABELS } from '../../../core/tasks/taskVocabulary.ts';
import { trimText } from '../../../core/text/normalizeText.ts';
import { formatDueDate, isWholeDay, MOSCOW_DAY } from '../../../core/time/dueDates.ts';
import { INVENTORY_EVENT_LABELS } from '../../../core/warehouse/stockVocabulary.ts';
import type { ItemKind } from '../../../core/warehouse/warehouseTypes.ts';
import { wallTimeAt } from '../dates/localTime.ts';
import type { ActionRecord } from '../orchestrator/requestTypes.ts';
import type { WorkspaceQuery } from './workspaceQuery.ts';

export type QueryRow = Record<string, unknown>;

export interface WorkspaceQueryResult extends ActionRecord {
  count: number;
  summary: string;
}

const SUBJECTS = { tasks: 'Задачи', inventory_events: 'Операции', comments: 'Комментарии', documents: 'Документы' };
const DOMAINS = { debt: 'Наши долги', money: 'Денежные счета', stock: 'Склад' };

/**
 * An unknown code gives undefined, which leaves the fallback to the caller: movementLabel takes a
 * general word, rowLine shows the raw status.
 */
const labelOf = (labels: Record<string, string>, code: unknown): string | undefined => labels[trimText(code)];
const movementLabel = (type: unknown): string => labelOf(INVENTORY_EVENT_LABELS, type) ?? 'Операция';
const itemsSubject = ({ domain }: WorkspaceQuery): string => `${domain ? DOMAINS[domain] : 'Позиции'}. Текущие остатки`;

/** A moment on the user's clock, without the hour at midnight. */
function momentText(value: string, timeZone?: string): string {
  const moment = new Date(value);
  const { hour, minute } = wallTimeAt(moment, timeZone);
  // Hour and minute are never negative, so their sum is zero only at 00:00: that shows the day
  // alone, while 00:30 sums to 30 and keeps its time. A whole-day value takes its own format and
  // ignores `timeZone`.
  const format = isWholeDay(value) ? MOSCOW_DAY : { ...(hour + minute > 0 ? MOMENT : DAY), timeZone };
  return inRussian(() => formatDate(moment, format)).replace(',', '');
}

/** A device names the clock of each deadline. The service's own clock is nobody's: it tells the user's. */
const dueText = (due: string, timeZone?: string): string =>
  timeZone ? momentText(due, timeZone) : inRussian(() => formatDueDate(due));

function heading(query: WorkspaceQuery, timeZone?: string): string {
  const { entity, status, date_field, from, to } = query;
  // A missing bound passes through unformatted, so that the period below can put a word for an
  // open start or end in its place.
  const [first, last] = [from, to].map((bound) => bound && momentText(bound, timeZone));
  // The end is told as excluded because buildQuery in runQuery.ts compares record dates with `lt`.
  const period = `${date_field === 'due_date' ? 'срок' : 'дата записи'}: ${first || 'начало'} — ${last || 'сейчас'} (конец не включён)`;
  // For items without bounds the last part is false and drops out: a balance is current and has no
  // period to tell.
  return [
    entity === 'assets' ? itemsSubject(query) : SUBJECTS[entity],
    status && `статус: ${labelOf(TASK_STATUS_LABELS, status)}`,
    from || to ? period : entity !== 'assets' && 'за всё время',
  ]
    .filter(Boolean)
    .join(' · ');
}

export const countAnswer = (query: WorkspaceQuery, count: number, timeZone?: string): WorkspaceQueryResult => ({
  count,
  summary: `${heading(query, timeZone)}: ${count}.`,
});

/** The person has no tasks, or the workspace no items of the kind that was asked about. */
export function nothingToAskAbout({ entity, domain }: WorkspaceQuery): WorkspaceQueryResult {
  // An empty id list comes from a domain or from an assignee, so without a domain the question was
  // about somebody's tasks.
  if (!domain) return { count: 0, summary: 'У этого исполнителя задач по выбранным условиям нет.' };
  const none = domain === 'stock' ? 'записей нет.' : 'записей нет, сумма 0 руб.';
  return {
    count: 0,
    summary: `${DOMAINS[domain]}: ${entity === 'assets' ? none : 'по выбранным условиям операций нет.'}`,
  };
}

/** `timeZone` is the user's; without it the device knows. */
export function listAnswer(
  query: WorkspaceQuery,
  rows: QueryRow[],
  books: Books,
  timeZone?: string,
): WorkspaceQueryResult {
  const { format } = new Intl.DateTimeFormat('ru-RU', { dateStyle: 'short', timeStyle: 'short', timeZone });
  // Both dates are made here, where the clock is known. An empty string stands for a missing date
  // and falls out of the line later.
  const line = (row: QueryRow) =>
    rowLine(row, books, {
      written: row.created_at ? format(new Date(String(row.created_at))) : '',
      due: row.due_date ? `срок ${dueText(String(row.due_date), timeZone)}` : '',
    });
  const summary =
    rows.length > 0
      ? `${heading(query, timeZone)}. Всего: ${rows.length}.\n\n${rows.map(line).join('\n')}`
      : `${heading(query, timeZone)}. По выбранным условиям записей нет.`;
  return { count: rows.length, summary, rows };
}

const isMoney = ({ kind }: QueryRow): boolean => isMoneyAccount({ kind: kind as ItemKind });

/** Money is stored in roubles and shown as the books have it. */
const amountText = (row: QueryRow, books: Books, amount: unknown, unit: unknown = ''): string =>
  isMoney(row) ? `${amountIn(books, amount)} ${moneyUnitFor(books.currency)}` : trimText(`${amount} ${unit}`);

/**
 * Rows of each entity go through the same parts, and those that a row lacks are falsy and vanish.
 * The quantities are tested with `in`, not by value, so a balance of 0 is still told.
 */
function rowLine(row: QueryRow, books: Books, { written, due }: Record<'written' | 'due', string>): string {
  const name = trimText(row.title || row.name || row.content || row.asset_name) || 'Без названия';
  const description = stripTaskMarkers(trimText(row.description));
  const parts = [
    description ? `${name}\n  ${description}` : name,
    'quantity' in row && `остаток ${amountText(row, books, row.quantity, row.unit)}`,
    row.shelf,
    'quantity_change' in row && `${movementLabel(row.event_type)}: ${amountText(row, books, row.quantity_change)}`,
    row.route,
    stripTaskNoteVudo(trimText(row.note)),
    written,
    labelOf(TASK_STATUS_LABELS, row.status) ?? row.status,
    due,
    row.people && `делает ${row.people}`,
  ];
  return `• ${parts.filter(Boolean).join(' · ')}`;
}

/**
 * Only movements get the heading with the period; balances write their own title.
 */
export const sumAnswer = (
  query: WorkspaceQuery,
  rows: QueryRow[],
  books: Books,
  timeZone?: string,
): WorkspaceQueryResult =>
  query.entity === 'assets' ? sumOfBalances(query, rows, books) : sumOfMovements(rows, books, heading(query, timeZone));

function sumOfBalances(query: WorkspaceQuery, rows: QueryRow[], books: Books): WorkspaceQueryResult {
  // Checked before anything is added, since one NaN would spoil the whole sum. A null passes as 0,
  // a missing field is refused.
  if (!rows.every(({ quantity }) => Number.isFinite(Number(quantity))))
    throw new Error('Некорректный остаток; итог не рассчитан.');
  const { currency } = books;
  // This text is both the group key and the printed unit, so the money accounts fall into one sum.
  const moneyUnit = `${currency === 'RUB' ? 'руб' : currency} (учётная сумма)`;
  // Different units are never added together: 5 шт, 3 шт and 2 кг give the lines «8 шт» and «2
  // кг».
  const byUnit = groupBy(rows, (row) => (isMoney(row) ? moneyUnit : trimText(row.unit) || 'без единицы'));
  // Money is converted row by row before the addition, so the sum is already in the currency that
  // the unit names.
  const shown = (row: QueryRow) => (isMoney(row) ? amountIn(books, row.quantity) : Number(row.quantity));
  const lines = [...byUnit].map(([unit, items]) => `${total(items.map(shown))} ${unit}`);
  const summary = `${itemsSubject(query)}, позиций: ${rows.length}. Суммы отдельно по единицам:\n${lines.join('\n') || '0'}`;
  return { count: rows.length, summary };
}

function sumOfMovements(rows: QueryRow[], books: Books, title: string): WorkspaceQueryResult {
  if (!rows.every(({ quantity_change }) => Number.isFinite(Number(quantity_change)))) {
    throw new Error('В журнале есть некорректная сумма; итог не рассчитан.');
  }
  // JSON keeps the three values apart, whatever signs a name contains. The name is part of the
  // key, so movements of one item recorded under two names make two lines.
  const groups = groupBy(rows, (row) => JSON.stringify([row.asset_id, row.asset_name, row.event_type]));
  // The first movement can speak for its group, because the key makes these fields equal.
  // Quantities are added without their sign: -3 and -2 of one type give 5, and the label of the
  // type tells the direction.
  const totals = [...groups.values()].map((movements) => ({
    asset_id: movements[0].asset_id,
    asset_name: trimText(movements[0].asset_name) || 'Без названия',
    event_type: movements[0].event_type,
    kind: movements[0].kind,
    quantity: total(movements.map(({ quantity_change }) => Math.abs(Number(quantity_change)))),
  }));
  // No unit is passed on, so goods show a bare number; the caption explains whose units these are.
  const lines = totals.map(
    ({ quantity, ...row }) =>
      `${row.asset_name} · ${movementLabel(row.event_type)}: ${amountText(row, books, quantity)}`,
  );
  const caption =
    'Суммы отдельно по позиции/счёту и типу операции (в единицах этой позиции; переводы не являются доходом):';
  // `totals` keep the quantities as stored, and only the text lines have money converted into the
  // currency of the books.
  return {
    count: rows.length,
    summary: `${title}. Записей: ${rows.length}. ${caption}\n${lines.join('\n') || '0'}`,
    totals,
  };
}

/** To two decimals, so that 1.005 gives 1.01. */
const total = (values: number[]): number =>
  Math.round((values.reduce((sum, value) => sum + value, 0) + Number.EPSILON) * 100) / 100;
