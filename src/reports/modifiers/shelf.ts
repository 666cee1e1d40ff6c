import { ownName } from '../../core/text/findNamed.ts';
import { getWorkspaceJargon, rememberJargon } from '../../core/text/jargonStore.ts';
import { itemStems, nameStems } from '../../core/text/matchNames.ts';
import { normalizeText } from '../../core/text/normalizeText.ts';
import { expandReportTokens, expandSearchTerm, type JargonMap, jargonName } from '../../core/text/searchTerms.ts';
import { nameNotFoundReply, type ShelfReply, shelfNotFoundReply } from '../../core/text/shelfReply.ts';
import { isFullStockSheetRequest } from '../requests/documentRequests.ts';
import { mentionsShelfFilter } from '../requests/stockRequests.ts';
import type { ReportAsset, ReportSection } from '../warehouseRows.ts';
import { nameMatchesToken } from './filter.ts';
import type { ReportModifiers } from './modifierRecord.ts';

/** A word that belongs to a built-in group of synonyms has at least so many forms. */
const SYNONYM_FORMS = 4;

/**
 * The shelf to filter by, or null when the workspace has none of that name. Behind a name the request may go on: «по
 * полке АКБ в pdf».
 */
export function resolveShelfFilter(
  said: string | null | undefined,
  sections: ReportSection[],
  assets: ReportAsset[],
  jargon?: JargonMap,
): string | null {
  const names = [...sections, ...assets].map(({ name }) => name);
  const isKnown = (word: string) => names.some((name) => nameMatchesToken(name, word, jargon));
  const words = said?.trim().split(/\s+/) ?? [];
  for (let end = words.length; end > 0; end -= 1) {
    const word = words.slice(0, end).join(' ');
    const known = normalizeText(word) && (jargonName(word, jargon) ?? (isKnown(word) ? word : undefined));
    if (known) return known;
  }
  return said && normalizeText(said) && expandSearchTerm(said, jargon).length >= SYNONYM_FORMS ? said : null;
}

interface ShelfRequest {
  message: string;
  workspaceId?: string;
  sections: ReportSection[];
  assets: ReportAsset[];
}

/** «отчёт по рамкам» means the frames, if there are any, and «по полке Рамки» what lies there. */
function sectionMeant(wanted: string, known: string | undefined, { message, sections, assets }: ShelfRequest) {
  const called = sections.find((section) => itemStems(section) === nameStems(wanted))?.name;
  const isGoods = assets.some((item) => nameStems(ownName(item.name)).split(' ').includes(nameStems(wanted)));
  return called && (called === known || !isGoods || mentionsShelfFilter(message)) ? called : undefined;
}

/**
 * Completes the modifiers with the workspace's slang and settles the requested shelf in them. Returns a question when
 * the workspace has no such shelf.
 */
export function settleShelf(modifiers: ReportModifiers, request: ShelfRequest): ShelfReply | null {
  const { message, workspaceId, sections, assets } = request;
  const jargon = workspaceId ? getWorkspaceJargon(workspaceId) : {};
  modifiers.jargon = jargon;
  const names = [...sections, ...assets].map(({ name }) => name);
  const isNamed = (word: string) => names.some((name) => nameMatchesToken(name, word, jargon));
  // «без нулевых» would leave the sheet as it was, and call it narrowed.
  const unknown = modifiers.excludeTokens.find((word) => !expandReportTokens([word], jargon).some(isNamed));
  if (unknown) return nameNotFoundReply(unknown, sections);
  modifiers.includeTokens = expandReportTokens(modifiers.includeTokens, jargon);
  modifiers.excludeTokens = expandReportTokens(modifiers.excludeTokens, jargon);

  const wanted = modifiers.shelfFilter;
  modifiers.section = wanted ? sectionMeant(wanted, modifiers.section, request) : undefined;
  if (!wanted || modifiers.section) return null;
  modifiers.shelfFilter = resolveShelfFilter(wanted, sections, assets, jargon);
  if (!modifiers.shelfFilter) {
    return isFullStockSheetRequest(message) ? null : shelfNotFoundReply(wanted, sections);
  }
  const { shelfFilter } = modifiers;
  const matching = sections.filter(({ name }) => nameMatchesToken(name, shelfFilter, jargon));
  const isSlang = workspaceId && shelfFilter === wanted && matching.length === 1 && matching[0].name;
  if (isSlang) rememberJargon(workspaceId, wanted, matching[0].name);
  return null;
}
