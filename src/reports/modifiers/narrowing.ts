/*
 * Puts the narrowing of a sheet into words. describeNarrowing gathers the phrases in a fixed order
 * and drops those that don't apply; its subject comes from subjectOf as the user said it, and
 * shelfName swaps in the real name of a shelf where exactly one fits.
 */
import type { AnalyticsLayout } from '../../core/warehouse/analyticsLayout/layout.ts';
import { describeEventTypeFilter } from '../../core/warehouse/analyticsLayout/operationFilter.ts';
import type { ReportSection } from '../warehouseRows.ts';
import { shelfMatchesToken } from './filter.ts';
import type { ReportModifiers } from './modifierRecord.ts';

const ONLY = { in: 'только пришло', out: 'только ушло', left: 'только остатки' };

/** What a sheet is narrowed to, as it was said. */
export const subjectOf = ({ section, shelfFilter, includeTokens, parties = [] }: ReportModifiers): string =>
  section ?? ([...includeTokens, ...parties].join(', ') || shelfFilter || '');

/** What a sheet was narrowed to, for the sentence beside it: «только «Витрина», без бюджета». Empty for a whole one. */
export function describeNarrowing(
  modifiers: ReportModifiers,
  sections: readonly ReportSection[],
  layout?: AnalyticsLayout,
): string {
  const { excludeTokens, onlySection, eventTypes } = modifiers;
  const subject = shelfName(modifiers, sections);
  // Entries that don't apply are false, null, undefined or empty, and the filter removes them all.
  // A budget that merely left with the shelf goes unmentioned.
  return [
    subject && `только «${subject}»`,
    ...excludeTokens.map((word) => `без «${word}»`),
    onlySection && ONLY[onlySection],
    modifiers.hideIn && 'без пришло',
    modifiers.hideOut && 'без ушло',
    modifiers.hideLeft && 'без остатков',
    modifiers.hideBudget && !modifiers.budgetLeftWithShelf && 'без бюджета',
    eventTypes && `только операции «${describeEventTypeFilter(eventTypes)}»`,
    layout && isNarrowing(layout) && 'только выбранное в аналитике',
  ]
    .filter(Boolean)
    .join(', ');
}

/** «только полку Витрину» names the shelf «Витрина». */
function shelfName(modifiers: ReportModifiers, sections: readonly ReportSection[]): string {
  const said = subjectOf(modifiers);
  if (!said) return '';
  const named = sections.filter(({ name }) => shelfMatchesToken(name, said, modifiers));
  // With no match or several, the user's own words stay, as no single shelf can be named.
  return named.length === 1 ? named[0].name : said;
}

/**
 * Of the cards, those of kind «section» count; hiding another kind isn't reported as narrowing.
 */
const isNarrowing = ({ cards, eventIds, eventTypes }: AnalyticsLayout): boolean =>
  Boolean(eventIds || eventTypes) ||
  cards.some(({ kind, hidden, assetIds, statusKeys }) => kind === 'section' && (hidden || assetIds || statusKeys));
