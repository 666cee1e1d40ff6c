/*
 * Carries wishes over from one sheet to the next. parseReportModifiers copies the last modifiers,
 * lays the message over them and then the payload, so the payload wins where the two disagree. The
 * helpers change that one copy in place. Words that bring something back are handled first and cut
 * from the message, so that modifiersFromText doesn't read them as new wishes; the resets of
 * parts, shelves and budget are applied after its result is merged.
 */
import { nameStems } from '../../core/text/matchNames.ts';
import { normalizeText } from '../../core/text/normalizeText.ts';
import { russian, says } from '../../core/text/russianPattern.ts';
import { parseEventTypeFilter } from '../../core/warehouse/analyticsLayout/operationFilter.ts';
import { ITEM_NAME } from '../requests/filterWords.ts';
import { PART_WORDS } from '../requests/requestWords.ts';
import { addColumnKey } from './columns.ts';
import {
  ALL_PARTS_AGAIN,
  BUDGET_AGAIN,
  EVERYTHING_AGAIN,
  modifiersFromText,
  SHELF_RESET,
  showAllParts,
  widenForFullSheet,
} from './fromText.ts';
import { defaultReportModifiers, type ReportModifiers, type ReportPart } from './modifierRecord.ts';

/**
 * The values arrive unchecked, so mergePayload tests the type of each before it uses it.
 */
export type ReportPayload = Record<string, unknown>;

/**
 * The wishes of the last sheet, changed by what the message and an assistant's action ask for. What one of the `shelves` is
 * called asks for nothing.
 */
export function parseReportModifiers(
  message: string,
  payload: ReportPayload = {},
  previous?: ReportModifiers | null,
  shelves: readonly { name: string }[] = [],
): ReportModifiers {
  const merged = copyModifiers(previous ?? defaultReportModifiers());
  mergeMessage(merged, message, shelves);
  mergePayload(merged, payload);
  return merged;
}

/**
 * The copy has to be deep: columns are added to the array in place, and a shared one would change
 * the previous sheet. structuredClone throws on functions, so the record must stay plain data.
 */
export function copyModifiers(modifiers: ReportModifiers): ReportModifiers {
  return structuredClone(modifiers);
}

/** Flags are only set here; the words "верни" and "покажи" clear them. */
function mergeMessage(merged: ReportModifiers, message: string, shelves: readonly { name: string }[]): void {
  const text = normalizeText(message);
  // Comes before the wishes are read, so «верни всё, но без бюджета» first clears everything and
  // then hides the budget.
  if (says(text, EVERYTHING_AGAIN)) showEverything(merged);
  // Left in the text, the «приход» of «верни приход» would match ASKS_IN and could narrow the
  // sheet to receipts.
  const wished = modifiersFromText(showPartsAgain(merged, takeBackExclusion(merged, message)), shelves);
  for (const key of wished.extraColumns) addColumnKey(merged.extraColumns, key);
  // Null means that the message named no shelf, so the old one stays. New included words replace
  // the old, whereas excluded ones pile up without duplicates.
  merged.shelfFilter = wished.shelfFilter ?? merged.shelfFilter;
  if (wished.includeTokens.length > 0) merged.includeTokens = wished.includeTokens;
  // Needed again on the merged record: the null that it left in `wished` can't clear an older
  // shelf.
  widenForFullSheet(merged, message);
  merged.excludeTokens = [...new Set([...merged.excludeTokens, ...wished.excludeTokens])];

  merged.onlySection = wished.onlySection ?? merged.onlySection;
  merged.hideIn ||= wished.hideIn;
  merged.hideOut ||= wished.hideOut;
  merged.hideLeft ||= wished.hideLeft;
  // The flags above are joined by «or», so the parts hidden earlier have to be cleared here.
  if (says(text, ALL_PARTS_AGAIN)) showAllParts(merged);
  mergeBudget(merged, wished);
  if (says(text, SHELF_RESET)) showAllShelves(merged);
  if (says(text, BUDGET_AGAIN)) merged.hideBudget = false;

  // «только списания» behind a sheet of receipts, «только ушло» behind one of write-offs
  const isNamedAnew = wished.eventTypes || wished.onlySection || parseEventTypeFilter(text) === null;
  // Both go together: after «приходы за неделю в pdf», «только списания» would otherwise look for
  // write-offs among the receipts. Types that parse to null count as named, too.
  if (isNamedAnew) Object.assign(merged, { eventTypes: wished.eventTypes, onlySection: wished.onlySection });
}

/**
 * The defaults have no budgetLeftWithShelf, so Object.assign would leave an old one standing; it
 * is cleared by name. Added columns survive.
 */
function showEverything(merged: ReportModifiers): void {
  const { extraColumns } = merged;
  Object.assign(merged, defaultReportModifiers(), { extraColumns, budgetLeftWithShelf: undefined });
}

/**
 * The budget returns just where narrowing had hidden it: after «без бюджета», «только полку
 * Инструменты», «все полки» it stays out.
 */
function showAllShelves(merged: ReportModifiers): void {
  Object.assign(merged, { shelfFilter: null, includeTokens: [], excludeTokens: [] });
  if (merged.budgetLeftWithShelf) Object.assign(merged, { hideBudget: false, budgetLeftWithShelf: undefined });
}

/** Whoever has asked for no budget gets none, whatever else the sheet was narrowed to meanwhile. */
function mergeBudget(merged: ReportModifiers, { hideBudget, budgetLeftWithShelf }: ReportModifiers): void {
  if (!hideBudget) return;
  // A newly hidden budget takes the reason of this message. For one already hidden, an outright
  // «без бюджета» replaces the weaker reason, but narrowing can't replace an outright one.
  if (!merged.hideBudget || !budgetLeftWithShelf) merged.budgetLeftWithShelf = budgetLeftWithShelf;
  merged.hideBudget = true;
}

export const BRING_BACK = russian`\<верни (?<name>${ITEM_NAME})`;

/** «верни саморезы» after «без саморезов» puts them back beside the others. Gives what else the message says. */
function takeBackExclusion(merged: ReportModifiers, message: string): string {
  const name = message.match(BRING_BACK)?.groups?.name;
  // Stems are compared, and each word brought back must be among the excluded ones: «верни масло»
  // frees «масла сливочного».
  const isMeant = (left: string) =>
    name &&
    nameStems(name)
      .split(' ')
      .every((word) => nameStems(left).split(' ').includes(word));
  const kept = merged.excludeTokens.filter((left) => !isMeant(left));
  // Nothing was freed, so the message stays whole and showPartsAgain can still find its «верни
  // приход».
  if (kept.length === merged.excludeTokens.length) return message;
  merged.excludeTokens = kept;
  return message.replace(BRING_BACK, ' ');
}

const PART = String.raw`(?:${Object.values(PART_WORDS).join('|')})[а-яё]{0,2}\>`;
const PARTS_AGAIN = russian`\<(?:верни|добавь)(?: раздел)? ${PART}(?:(?:,| и) ${PART})?`;

/** «верни пришло» after «только ушло» shows both. Gives what else the message says. */
function showPartsAgain(merged: ReportModifiers, message: string): string {
  const [wanted] = message.match(PARTS_AGAIN) ?? [];
  if (!wanted) return message;
  const { onlySection } = merged;
  // A part stays hidden if it isn't named now and was out of sight before. After «только ушло»,
  // «верни пришло» gives hideIn false, hideOut false and hideLeft true. The types are cleared as
  // well, since they could still keep rows out of the part brought back.
  const isHidden = (part: ReportPart, wasHidden: boolean) =>
    !says(wanted, russian`${PART_WORDS[part]}`) && (wasHidden || (onlySection !== null && onlySection !== part));
  Object.assign(merged, {
    onlySection: null,
    eventTypes: null,
    hideIn: isHidden('in', merged.hideIn),
    hideOut: isHidden('out', merged.hideOut),
    hideLeft: isHidden('left', merged.hideLeft),
  });
  return message.replace(PARTS_AGAIN, ' ');
}

/** Keys come in snake case and camel case; null means "clear". */
function mergePayload(merged: ReportModifiers, payload: ReportPayload): void {
  const columns = payload.extra_columns ?? payload.extraColumns;
  // Columns come as a list or as one string: «вес; место» is split into two. They are added to
  // those present, and no value here removes one.
  const words = Array.isArray(columns) ? columns : typeof columns === 'string' ? columns.split(/[,;]/) : [];
  for (const word of words) addColumnKey(merged.extraColumns, String(word));

  const shelves = [payload.shelf_filter, payload.shelfFilter];
  // The first string that isn't blank wins, even over a null under the other key. Blank strings
  // neither set nor clear the shelf.
  const shelf = shelves.find((value) => typeof value === 'string' && value.trim());
  if (shelf) merged.shelfFilter = String(shelf).trim();
  else if (shelves.includes(null)) merged.shelfFilter = null;

  const part = payload.sections ?? payload.only_section ?? payload.onlySection;
  // A value other than the three part names, null included, leaves the choice of the message.
  if (isReportPart(part)) merged.onlySection = part;

  const budget = [payload.hide_budget, payload.hideBudget];
  if (budget.includes(true)) merged.hideBudget = true;
  // Tested last, so false wins if the two spellings disagree.
  if (budget.includes(false)) merged.hideBudget = false;
  // The payload can hide these parts, but false doesn't bring them back.
  if (payload.hide_in === true || payload.hideIn === true) merged.hideIn = true;
  if (payload.hide_out === true || payload.hideOut === true) merged.hideOut = true;
  if (payload.hide_left === true || payload.hideLeft === true) merged.hideLeft = true;

  const types = [payload.event_types, payload.eventTypes];
  const list = types.find(Array.isArray);
  // Here null beats a list under the other key, unlike the shelf, where a name beats null.
  if (types.includes(null)) merged.eventTypes = null;
  else if (list) merged.eventTypes = list.map(String);
}

function isReportPart(value: unknown): value is ReportPart {
  return value === 'in' || value === 'out' || value === 'left';
}
