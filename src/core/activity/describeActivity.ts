/*
 * Turns raw history entries into text for people: a title, a list of labelled details, a one-line
 * summary and the filter an entry belongs to. Details are loose data, so they are read through
 * `detailText` or checked for a label before they are shown. Whether an entry concerns money is
 * decided first, from its details alone, and that decision steers both the filter and the wording
 * of the summary. Nothing here changes an entry.
 */
import { formatNumber } from '../i18n/formats.ts';
import { dateLocaleFor, type LanguageCode } from '../i18n/language.ts';
import { tx } from '../i18n/translate.ts';
import { isMoneyUnit } from '../money/currencies.ts';
import { moneyNoteText } from '../money/moneyNoteText.ts';
import { ACTION_TYPE_LABELS } from '../records/actionTypes.ts';
import { countedUnit } from '../text/unitWords.ts';
import { currentTime } from '../time/currentTime.ts';
import { dueClock, formatDueDate } from '../time/dueDates.ts';
import { activityFieldLabel, activityValueLabel, changedFieldLabel, inLanguage } from './activityLabels.ts';

/** One line of the workspace's history. */
export interface ActivityLogEntry {
  id: string;
  entity_type: string;
  entity_id: string | null;
  action: string;
  title: string | null;
  details: Record<string, unknown> | null;
  author_name: string | null;
  created_at: string;
}

export interface ActivityDetail {
  label: string;
  value: string;
}

type Entry = Pick<ActivityLogEntry, 'entity_type' | 'action' | 'title' | 'details'>;

/**
 * Entries of the assistant may carry such a code as their title. The three below are spread over
 * the shared labels, so they win if the same code appears there.
 */
const ASSISTANT_ACTIONS: Record<string, string> = {
  ...ACTION_TYPE_LABELS,
  TRANSFER_MONEY: 'Перевод денег',
  REMEMBER_FACT: 'Записать в память',
  FORGET_FACT: 'Удалить из памяти',
};

export function activityTitle(entry: Pick<Entry, 'entity_type' | 'title'>, language: LanguageCode): string {
  const title = (entry.title ?? '').trim();
  if (Object.hasOwn(ASSISTANT_ACTIONS, title)) return tx(ASSISTANT_ACTIONS[title], {}, language);
  // Hides an unknown code, but only for the assistant's own entries: elsewhere a title in capitals
  // may be a name that somebody typed.
  if (entry.entity_type === 'doroz' && /^[A-Z][A-Z_]+$/.test(title)) {
    return inLanguage(['Действие Dudov', 'Doroz action'], language);
  }
  return title || inLanguage(['Без названия', 'Untitled'], language);
}

/**
 * An unknown value in one of these is shown as "Другое", never as the raw code.
 */
const CODE_FIELDS = ['status', 'old_status', 'new_status', 'priority', 'event_type', 'finance_kind', 'error_code'];
/** A code, or what people have written. */
const SOMETIMES_CODES = ['category', 'source_location', 'target_location'];
/**
 * What these hold depends on the field named beside them in `field`.
 */
const CHANGED_VALUES = ['value', 'old_value', 'new_value'];
const QUANTITY_FIELDS = ['quantity', 'quantity_change', 'min_quantity'];

/** The details of an entry that people can read, in their order. */
export function activityDetailItems(details: ActivityLogEntry['details'], language: LanguageCode): ActivityDetail[] {
  const changedField = String(details?.field ?? '');
  return Object.entries(details ?? {}).flatMap(([key, value]) => {
    const label = activityFieldLabel(key, language);
    // Zero and false pass, since they say something. Objects and arrays are dropped, as they have
    // no readable form.
    if (!label || value === null || value === undefined || value === '' || typeof value === 'object') return [];
    // The note is cleaned with the locations of the same entry, so it needs all the details and
    // not just its own value.
    if (key === 'note') return [{ label, value: noteText({ details }, language) }];
    // With { field: 'status', value: 'review' } the value is read as a status and gives "На
    // проверке". Without `field` the kind stays `value`, and the text is shown as logged.
    const kind = CHANGED_VALUES.includes(key) && changedField ? changedField : key;
    return [{ label, value: detailValue(kind, value, language) }];
  });
}

function detailValue(kind: string, value: unknown, language: LanguageCode): string {
  // Comes before the checks by kind, which work on text and would treat "true" as an unknown code.
  if (typeof value === 'boolean') return inLanguage(value ? ['Да', 'Yes'] : ['Нет', 'No'], language);
  const text = String(value);
  if (CODE_FIELDS.includes(kind))
    return activityValueLabel(text, language) ?? inLanguage(['Другое', 'Other'], language);
  if (SOMETIMES_CODES.includes(kind)) return activityValueLabel(text, language) ?? text;
  if (kind === 'field') return changedFieldLabel(text, language) ?? inLanguage(['Запись', 'Record'], language);
  if (kind === 'due_date') return dueText(text);
  if (kind === 'unit') return tx(text, {}, language);
  if (QUANTITY_FIELDS.includes(kind)) return quantityText(text, language);
  return text;
}

/** «12 500,5» to a Russian reader, "12,500.5" to an English one. What is no number stays as it is. */
function quantityText(text: string, language: LanguageCode, isMoney = false): string {
  // `Number` makes 0 of a blank text, so blanks are turned into NaN to come back unchanged.
  const quantity = text.trim() ? Number(text) : Number.NaN;
  if (!Number.isFinite(quantity)) return text;
  // Money shows kopecks only when there are some: 1500 stays whole, 12500.5 becomes 12 500,50.
  // Because of `min2` four digits are not grouped, five are.
  const minimumFractionDigits = isMoney && !Number.isInteger(quantity) ? 2 : 0;
  const format = { minimumFractionDigits, maximumFractionDigits: 6, useGrouping: 'min2' } as const;
  return formatNumber(quantity, format, dateLocaleFor(language));
}

/** A date that was logged as people write it stays so: `Date` would read «05.03.2026» as 3 May. */
const dueText = (text: string): string =>
  (/^\d{4}-/.test(text) && formatDueDate(text)) ||
  text.replace(/\d\d:\d\d$/, (time) => time + dueClock(currentTime().toISOString()));

/**
 * A logged 0 comes back as the text "0", which is truthy, so the `||` chains below keep it and
 * pass over only what is missing or blank.
 */
const detailText = ({ details }: Pick<Entry, 'details'>, key: string): string => {
  const value = details?.[key];
  return value === null || value === undefined || typeof value === 'object' ? '' : String(value).trim();
};

/** Money is noted with marks and tags for the system. */
const noteText = (entry: Pick<Entry, 'details'>, language: LanguageCode): string =>
  moneyNoteText(
    {
      note: detailText(entry, 'note'),
      source_location: detailText(entry, 'source_location'),
      target_location: detailText(entry, 'target_location'),
    },
    language,
  );

/**
 * Keep it without the `g` flag: `test` would then remember its position from one entry to the
 * next.
 */
const MONEY_NOTE = /\[статья:|\[контрагент:|\[перевод\]|\[погашение долга\]/i;

/** The server notes `kind` with whatever concerns an account or a debt. The assistant's own lines tell it by the unit. */
const isFinanceActivity = (entry: Pick<Entry, 'details'>): boolean =>
  detailText(entry, 'kind') === 'finance' ||
  detailText(entry, 'domain') === 'finance' ||
  isMoneyUnit(detailText(entry, 'unit')) ||
  MONEY_NOTE.test(detailText(entry, 'note'));

export type FinanceActivityKind = 'income' | 'expense' | 'transfer' | 'finance';

/**
 * The sources are asked in order of trust: the stated kind, then the mark in the note, then the
 * stock event. `finance` is left for money entries without a direction.
 */
function financeActivityKind(entry: Pick<Entry, 'details'>): FinanceActivityKind {
  const kind = detailText(entry, 'finance_kind');
  if (kind === 'income' || kind === 'expense' || kind === 'transfer') return kind;
  // An entry about an account itself has no direction, whatever its event type says.
  if (kind === 'account') return 'finance';
  const eventType = detailText(entry, 'event_type');
  // Must precede the check for `received`: the receiving side of a transfer would otherwise count
  // as income.
  if (/\[перевод\]/i.test(detailText(entry, 'note')) || eventType === 'transferred') return 'transfer';
  if (eventType === 'received') return 'income';
  return ['consumed', 'issued', 'written_off'].includes(eventType) ? 'expense' : 'finance';
}

/** Under which filter of the history an entry falls. */
export const activityDomain = (entry: Entry): string =>
  isFinanceActivity(entry) ? financeActivityKind(entry) : entry.entity_type;

/** An entry in one line. */
export function activitySummary(entry: Entry, language: LanguageCode): string {
  const summary = summaryWithoutNote(entry, language);
  const note = noteText(entry, language);
  // A stock movement already ends with its note, as in "Списание: -5 шт. брак", and the check
  // keeps it from appearing twice. An empty summary gives the dash.
  return (note && summary && !summary.includes(note) ? `${summary} (${note})` : summary) || '—';
}

/**
 * The sign belongs to the prefix, so the amount that follows must come without one.
 */
const MONEY_PREFIXES = {
  income: ['Доход: +', 'Income: +'],
  expense: ['Расход: −', 'Expense: −'],
  transfer: ['Перевод: ', 'Transfer: '],
} as const;

/**
 * Other event types, `consumed` among them, have no wording here and fall through to the later
 * branches of `summaryWithoutNote`.
 */
const MOVEMENT_PREFIXES: Record<string, readonly [string, string]> = {
  received: ['Приход: +', 'Received: +'],
  written_off: ['Списание: -', 'Written off: -'],
  issued: ['Выдача: ', 'Issued: '],
  transferred: ['Перемещение: ', 'Transferred: '],
};

function summaryWithoutNote(entry: Entry, language: LanguageCode): string {
  const say = (russian: string, english: string) => inLanguage([russian, english], language);
  // The change says what happened, while `quantity` may be the balance, so it serves only when no
  // change was logged.
  const stated = detailText(entry, 'quantity_change') || detailText(entry, 'quantity');
  const isMoney = isFinanceActivity(entry);
  // Cuts the minus off the text: "-6" becomes "6". `detailText` has trimmed it, so the sign comes
  // first. Text that is no number compares false and stays whole.
  const amount = quantityText(Number(stated) < 0 ? stated.slice(1) : stated, language, isMoney);
  const title = (entry.title ?? '').trim();

  if (isMoney) {
    // Money without a unit is taken as roubles. A missing amount is filtered out, so no stray
    // space is left.
    const money = [amount, detailText(entry, 'unit') || '₽'].filter(Boolean).join(' ');
    const kind = financeActivityKind(entry);
    return kind === 'finance'
      ? say('Финансы: ', 'Finance: ') + (title || money)
      : inLanguage(MONEY_PREFIXES[kind], language) + money;
  }
  const eventType = detailText(entry, 'event_type');
  // Comes before the check for `created`, so a new record logged with a receipt reads as the
  // receipt.
  if (Object.hasOwn(MOVEMENT_PREFIXES, eventType)) {
    const unit = detailText(entry, 'unit');
    // The unit is put in the form that the number asks for: 6 and "ящик" give "6 ящиков". Pieces
    // keep one short form and skip this.
    const measure = unit && unit !== 'шт' ? countedUnit(Number(stated), tx(unit, {}, language)) : say('шт.', 'pcs.');
    const movement = `${inLanguage(MOVEMENT_PREFIXES[eventType], language)}${amount} ${measure} `;
    return (movement + detailText(entry, 'note')).trim();
  }
  if (detailText(entry, 'field') === 'quantity') {
    // The dash is no number, so `quantityText` hands it back as it is.
    const value = detailText(entry, 'new_value') || detailText(entry, 'value') || '—';
    return say('Остаток изменён на ', 'Quantity adjusted to ') + quantityText(value, language);
  }
  if (entry.action === 'rotate_keys') return say('Плановая ротация ключей', 'Scheduled key rotation');
  if (entry.action === 'created') return (say('Создание записи ', 'Created record ') + title).trim();
  // The last resort is to list the readable details. If none are left, the text is empty and
  // `activitySummary` puts the dash.
  return activityDetailItems(entry.details, language)
    .map(({ label, value }) => `${label}: ${value}`)
    .join(' · ');
}
