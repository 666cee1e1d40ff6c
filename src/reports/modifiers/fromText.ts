/*
 * Reads one Russian request into a fresh set of modifiers, knowing nothing of earlier messages.
 * modifiersFromText keeps the request in several forms: with its capitals for a shelf's name,
 * normalised without known shelf names for columns, parts and budget, and normalised without the
 * wording of new columns for the names of goods. Flags are set first and the words that bring
 * things back are tested after them, so they win within one message. merge.ts lays the result over
 * the last sheet and tests the exported reset patterns again there.
 */
import { normalizeText } from '../../core/text/normalizeText.ts';
import { allMatches, replaceAllMatches, russian, says } from '../../core/text/russianPattern.ts';
import { operationTypesAsked, parseEventTypeFilter } from '../../core/warehouse/analyticsLayout/operationFilter.ts';
import { movementsAsked } from '../../core/warehouse/movementWords.ts';
import { isFullStockSheetRequest } from '../requests/documentRequests.ts';
import { isPeriodReportRequest } from '../requests/fileRequests.ts';
import {
  ITEM_NAME,
  mentionsMoney,
  parseExcludeTokens,
  parseIncludeTokens,
  parseSubjectFilter,
} from '../requests/filterWords.ts';
import { asksForMovements } from '../requests/movementRequests.ts';
import { MOVEMENTS, MOVES_GOODS, PART_WORDS, SHEET_PARTS } from '../requests/requestWords.ts';
import { mentionsShelfFilter } from '../requests/stockRequests.ts';
import { withoutShelves } from '../shelfAsPlace.ts';
import { addColumnKey } from './columns.ts';
import { defaultReportModifiers, type ReportModifiers, type ReportPart } from './modifierRecord.ts';

/** The words that the assistant names beside a narrowed sheet. */
export const EVERYTHING_AGAIN = russian`\<верни все(?= ?(?:[.,!]|$)| (?:обратно|как было|но|в|на|и)\>)|\<(?:без фильтр(?:а|ов)|сбрось фильтры?)(?! полк)`;
/**
 * Wider than EVERYTHING_AGAIN: «верни все разделы» fits here and not there, so a budget that was
 * left out on request stays out.
 */
export const ALL_PARTS_AGAIN = russian`верни все|\<все раздел|покажи все блок|полный лист`;
export const BUDGET_AGAIN = russian`\<(?:с|верни|покажи) бюджет`;
/**
 * «все разделы» fits ALL_PARTS_AGAIN as well, so it frees the shelf and the hidden parts at once.
 */
export const SHELF_RESET = russian`\<все (?:полк|раздел)|без фильтра полк|сбрось полк`;

/** «убери раздел Крепёж» leaves the section out: it must not pass for the one that the sheet is narrowed to. */
const WITHOUT_SHELF = russian`(убери|скрой|без|кроме) (?:раздел[ауы]?|полк[уи]) [«"]?`;

/** What one message asks for, on its own. */
export function modifiersFromText(request: string, shelves: readonly { name: string }[] = []): ReportModifiers {
  const modifiers = defaultReportModifiers();
  // The verb stays: «убери раздел пришло» turns into «убери пришло», which HIDE_IN still finds.
  const message = replaceAllMatches(request, WITHOUT_SHELF, '$1 ');
  // «Только полку Товары на продажу» asks for no sales.
  const unnamed = withoutShelves(message, shelves).text;
  const text = normalizeText(unnamed);
  modifiers.extraColumns = namedColumns(text);
  modifiers.onlySection = onlyPart(text);
  modifiers.hideIn = says(text, HIDE_IN);
  modifiers.hideOut = says(text, HIDE_OUT);
  modifiers.hideLeft = says(text, HIDE_LEFT);
  // Has to follow the four assignments above, since it clears what they set.
  if (says(text, ALL_PARTS_AGAIN)) showAllParts(modifiers);

  // The name of a new column is no name of an item.
  const wishes = replaceAllMatches(normalizeText(message), ADD_COLUMN, ' ');
  modifiers.excludeTokens = parseExcludeTokens(wishes);
  modifiers.includeTokens = parseIncludeTokens(wishes);
  // namedShelf gets the message with its capitals, as ONLY_NAME depends on them. The included
  // words come last, and an empty join turns into null.
  modifiers.shelfFilter =
    namedShelf(message) ?? parseSubjectFilter(wishes) ?? (modifiers.includeTokens.join(' ') || null);
  // Runs before the narrowing is judged, so a full sheet isn't taken for a narrowed one and keeps
  // its budget.
  widenForFullSheet(modifiers, message);

  const narrowed = Boolean(modifiers.shelfFilter) || modifiers.includeTokens.length > 0;
  const hidesBudget = says(text, HIDE_BUDGET);
  // A narrowed sheet drops the budget unless money is mentioned: «остатки гвоздей в excel» loses
  // it, «только полку Касса» keeps it. Asking for the budget beats both reasons to hide it.
  modifiers.hideBudget = !says(text, BUDGET_AGAIN) && (hidesBudget || (narrowed && !mentionsMoney(text)));
  // Remembers that narrowing alone hid the budget, so that it can return with the other shelves.
  if (modifiers.hideBudget && !hidesBudget) modifiers.budgetLeftWithShelf = true;
  if (says(text, SHELF_RESET)) modifiers.shelfFilter = null;
  // Null and undefined differ here: both leave eventTypes null, but showAsked may run just for
  // undefined.
  const named = parseEventTypeFilter(text);
  modifiers.eventTypes = named ?? null;
  if (named === undefined && isPeriodReportRequest(unnamed) && asksForMovements(unnamed)) showAsked(modifiers, text);
  return modifiers;
}

/** «выдачи за неделю в pdf», «ведомость списаний»: a sheet of these alone. */
function showAsked(modifiers: ReportModifiers, text: string): void {
  // Hidden words go first, or «без приходов» would count as asking for receipts.
  const asked = movementsAsked(replaceAllMatches(text, HIDDEN, ' '));
  const went = asked.filter((type) => type !== 'received');
  // One or two kinds of outgoing movement narrow the types; with all three there is nothing to
  // narrow.
  if (went.length > 0 && went.length < EVERYTHING_THAT_WENT) modifiers.eventTypes = operationTypesAsked(text);
  const isOneWay = went.length === 0 || went.length === asked.length;
  // With nothing asked, `went` is empty too and would pass for receipts, hence the check of
  // `asked`. Receipts named together with write-offs keep both tables, and so does a mention of
  // what is left. A part already chosen by onlyPart stands.
  if (asked.length > 0 && isOneWay && !says(text, LEFT)) modifiers.onlySection ??= went.length === 0 ? 'in' : 'out';
}

export function showAllParts(modifiers: ReportModifiers): void {
  Object.assign(modifiers, { onlySection: null, hideIn: false, hideOut: false, hideLeft: false });
}

/** The full stock sheet covers everything, unless its request names a shelf or a subject. */
export function widenForFullSheet(modifiers: ReportModifiers, message: string): void {
  // Changes the record in place, and serves both a fresh one and the merged one. The shelf goes in
  // either case, while the included words survive if the message has a subject.
  if (mentionsShelfFilter(message) || !isFullStockSheetRequest(message)) return;
  modifiers.shelfFilter = null;
  if (!parseSubjectFilter(message)) modifiers.includeTokens = [];
}

const SUPPLIER = russian`поставщик`;
const COMMENT = russian`комментар|примечан`;
/** «Кому что выдали»: it has who got the goods, too. */
const PLACE = russian`добавь.{0,24}мест|колонк.{0,12}мест|\<(?:кому|куда)\>`;
/**
 * Takes a single word of 2 to 24 characters: «добавь колонку вес и цену» adds «вес» alone.
 */
const ADD_COLUMN = russian`добавь колонк[а-я]{0,6} (?<word>[\w./-]{2,24})`;

/**
 * «добавь колонку поставщик» fits both SUPPLIER and ADD_COLUMN, so its key is offered twice, and
 * addColumnKey has to keep one.
 */
function namedColumns(text: string): string[] {
  const keys: string[] = [];
  if (says(text, SUPPLIER)) addColumnKey(keys, 'поставщик');
  if (says(text, COMMENT)) addColumnKey(keys, 'комментарий');
  if (says(text, PLACE)) addColumnKey(keys, 'место');
  for (const { groups } of allMatches(text, ADD_COLUMN)) addColumnKey(keys, groups?.word ?? '');
  return keys;
}

const EVERYTHING_THAT_WENT = 3;
const LEFT = russian`${PART_WORDS.left}`;
/** «Только ушло», «только то, что ушло» */
const ONLY = '(?:только|лишь)(?: (?:то,? )?что)?';
const ONLY_OUT = russian`${ONLY} ${PART_WORDS.out}`;
const ONLY_IN = russian`${ONLY} ${PART_WORDS.in}`;
/**
 * The lookahead lets «приход» and «приходы» through, but not «приходов».
 */
const ASKS_IN = russian`(?:какие|что) .{0,48}пришл|приходы?(?![а-яa-z])`;
const ONLY_LEFT = russian`${ONLY} ${PART_WORDS.left}`;

/**
 * `every` is true for an empty list, so ASKS_IN has to match as well. «убери приход» does match
 * it, and the HIDE_IN check keeps that from turning into a sheet of receipts alone.
 */
function onlyPart(text: string): ReportPart | null {
  if (says(text, ONLY_OUT)) return 'out';
  const asksOnlyIn = movementsAsked(text).every((type) => type === 'received') && says(text, ASKS_IN);
  if (says(text, ONLY_IN) || (asksOnlyIn && !says(text, HIDE_IN))) return 'in';
  return says(text, ONLY_LEFT) ? 'left' : null;
}

const HIDE = '(?:убери|без|скрой) (?:раздел )?';
const HIDDEN = russian`${HIDE}[а-яё]{3,20}`;
const HIDE_IN = russian`${HIDE}${PART_WORDS.in}`;
const HIDE_OUT = russian`${HIDE}${PART_WORDS.out}`;
const HIDE_LEFT = russian`${HIDE}${PART_WORDS.left}`;
/**
 * Words of MOVES_GOODS hide the budget by themselves, as in «что продали за неделю, файлом». Up to
 * five names may stand before the money word: «без масла сливочного, муки и кассы» hides it too.
 */
const HIDE_BUDGET = russian`${MOVES_GOODS}|\<(?:без|кроме) (?:${ITEM_NAME}(?:,| и) ){0,5}(?:бюджет|ден(?:ег|ьги)\>|касс|₽)|(?:убери|скрой) (?:раздел )?(?:бюджет|деньги|касс)`;

/**
 * Spaces belong to the name, so without quotes it runs on into the request: «Инструменты за вчера»
 * is cut back by REST_OF_REQUEST. A closing quote ends it at once.
 */
const NAME = '[«"]?(?<name>[\\w./ -]{2,32})[»"]?';
const ONLY_SHELF = russian`только полк[ауие]? ${NAME}`;
const SHELF = russian`(?:полк[ауие]|раздел[ае]?) ${NAME}`;
/** A capital letter tells a shelf's name from the other things that follow "только". */
const ONLY_NAME = /(?:^|\s)только\s+([А-ЯЁA-Z0-9][а-яёА-ЯЁa-zA-Z0-9./-]{0,24})/;
const NO_SHELF = russian`^(?:день|сегодня|смен|полк|${MOVEMENTS}|${SHEET_PARTS})`;
const REPORT_PART = russian`^ ?${SHEET_PARTS}`;
/** Where the request goes on after the name of a shelf. */
const REST_OF_REQUEST = russian` (?:за|без|кроме|на лист|в (?:чат|файл|excel|эксел|xls|pdf|пдф))(?![\w]).{0,40}$`;

/**
 * Goes from the plainest wording to the loosest: «только полку …», then a capitalised word after
 * «только», then any «полка» or «раздел» with a name. «раздел пришло» is a part of the sheet, so
 * the last step turns it down.
 */
function namedShelf(message: string): string | null {
  const only = message.match(ONLY_SHELF)?.groups?.name;
  if (only) return shelfName(only);
  const capital = message.match(ONLY_NAME)?.[1];
  if (capital && !says(capital, NO_SHELF)) return capital;
  const named = message.match(SHELF)?.groups?.name;
  return named && !says(named, REPORT_PART) ? shelfName(named) : null;
}

/**
 * Null instead of an empty name lets modifiersFromText go on to its next source with `??`.
 */
const shelfName = (name: string): string | null => name.replace(REST_OF_REQUEST, '').trim() || null;
