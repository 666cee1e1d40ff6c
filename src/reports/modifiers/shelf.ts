import { getWorkspaceJargon, rememberJargon } from '../../core/text/jargonStore.ts';
import { normalizeText } from '../../core/text/normalizeText.ts';
import { expandReportTokens, expandSearchTerm, isReportStopWord, type JargonMap } from '../../core/text/searchTerms.ts';
import { shelfNotFoundReply } from '../../core/text/shelfReply.ts';
import { isFullStockSheetRequest } from '../requests/documentRequests.ts';
import type { ReportAsset, ReportSection } from '../warehouseRows.ts';
import { nameMatchesToken } from './filter.ts';
import type { ReportModifiers } from './modifierRecord.ts';

/** A word that belongs to a built-in group of synonyms has at least so many forms. */
const SYNONYM_FORMS = 4;

/** The shelf to filter by, or null when the workspace has none of that name. */
export function resolveShelfFilter(
  word: string | null | undefined,
  sections: ReportSection[],
  assets: ReportAsset[],
  jargon?: JargonMap,
): string | null {
  const key = normalizeText(word);
  if (!word || !key) return null;
  if (jargon && Object.hasOwn(jargon, key)) return jargon[key];
  const names = [...sections, ...assets].map(({ name }) => name);
  if (names.some((name) => nameMatchesToken(name, word, jargon))) return word;
  return expandSearchTerm(word, jargon).length >= SYNONYM_FORMS ? word : null;
}

interface ShelfRequest {
  message: string;
  workspaceId?: string;
  sections: ReportSection[];
  assets: ReportAsset[];
}

/**
 * Completes the modifiers with the workspace's slang and settles the requested shelf in them. Returns a question when
 * the workspace has no such shelf.
 */
export function settleShelf(modifiers: ReportModifiers, request: ShelfRequest): string | null {
  const { message, workspaceId, sections, assets } = request;
  const jargon = workspaceId ? getWorkspaceJargon(workspaceId) : {};
  modifiers.jargon = jargon;
  modifiers.includeTokens = expandReportTokens(modifiers.includeTokens, jargon);
  modifiers.excludeTokens = expandReportTokens(modifiers.excludeTokens, jargon);

  const wanted = modifiers.shelfFilter;
  if (!wanted) return null;
  modifiers.shelfFilter = resolveShelfFilter(wanted, sections, assets, jargon);
  if (!modifiers.shelfFilter) {
    const coversAll = isReportStopWord(wanted) || isFullStockSheetRequest(message);
    return coversAll ? null : shelfNotFoundReply(wanted, sections);
  }
  const matching = sections.filter(({ name }) => nameMatchesToken(name, wanted, jargon));
  if (workspaceId && matching.length === 1 && matching[0].name) rememberJargon(workspaceId, wanted, matching[0].name);
  return null;
}
