/*
 * Narrows the report's stock to what the analytics layout shows and words that choice for the
 * reader. Cards decide at two levels: a section card that is not hidden admits its section, then
 * its asset and status lists pick the goods inside. Budget visibility is worked out separately and
 * governs the money accounts that lie outside sections.
 */
import { tx } from '../core/i18n/translate.ts';
import { isMoneyAccount } from '../core/money/ledger.ts';
import type { AnalyticsCard, AnalyticsLayout } from '../core/warehouse/analyticsLayout/layout.ts';
import { ASSET_STATUS_LABELS } from '../core/warehouse/stockVocabulary.ts';
import type { ReportAsset, ReportSection } from './warehouseRows.ts';

export interface ArrangedStock {
  assets: ReportAsset[];
  sections: ReportSection[];
  hideBudget: boolean;
}

/** What the user's arrangement of the analytics screen leaves of the stock. */
export function arrangeStock(stock: ArrangedStock, layout: AnalyticsLayout): ArrangedStock {
  const budgetCards = layout.cards.filter(
    ({ kind, title }) => kind === 'budget' || (kind === 'section' && /бюджет/i.test(title ?? '')),
  );
  // The length check matters: `every` is true for an empty list, so a layout without budget cards
  // would hide the budget.
  const hideBudget = stock.hideBudget || (budgetCards.length > 0 && budgetCards.every(({ hidden }) => hidden));
  const shelves = new Map(
    layout.cards.filter(({ kind, hidden }) => kind === 'section' && !hidden).map((card) => [card.sectionId, card]),
  );
  // With no visible section card the lists stay whole, even if section cards exist and all are
  // hidden.
  if (shelves.size === 0) return { ...stock, hideBudget };
  // Goods outside all sections belong to the whole stock, but to no choice of sections.
  const showsAllSections = stock.sections.every(({ id }) => shelves.has(id));
  return {
    hideBudget,
    sections: stock.sections.filter(({ id }) => shelves.has(id)),
    assets: stock.assets.filter((asset) => {
      // Without a section, a money account follows the budget and other goods need all sections
      // shown.
      if (!asset.section_id) return isMoneyAccount(asset) ? !hideBudget : showsAllSections;
      const card = shelves.get(asset.section_id);
      return card ? showsAsset(card, asset) : false;
    }),
  };
}

/**
 * A missing list sets no limit, whereas an empty one lets nothing through.
 */
function showsAsset({ assetIds, statusKeys }: AnalyticsCard, asset: ReportAsset): boolean {
  return (!assetIds || assetIds.includes(asset.id)) && (!statusKeys || statusKeys.includes(asset.status ?? ''));
}

/** «Инструменты: Дрель, Пила (Доступен)»: what the report covers, a part for each section. */
export function describeShelves(sections: ReportSection[], assets: ReportAsset[], layout?: AnalyticsLayout): string[] {
  return sections.map(({ id, name: stored }) => {
    const name = tx(stored);
    const card = layout?.cards.find(({ kind, sectionId }) => kind === 'section' && sectionId === id);
    // Names come from the assets passed in, so a listed id that is absent there is skipped.
    const named = assets.filter((asset) => card?.assetIds?.includes(asset.id)).map((asset) => asset.name || '—');
    const shelf = named.length > 0 ? `${name}: ${named.join(', ')}` : name;
    return card?.statusKeys ? `${shelf} ${describeStatuses(card.statusKeys)}` : shelf;
  });
}

function describeStatuses(keys: string[]): string {
  if (keys.length === 0) return tx('(нет статусов)');
  const labels: Record<string, string> = ASSET_STATUS_LABELS;
  // The own-property check keeps a key such as `constructor` from finding an inherited member;
  // unknown keys are printed as they are.
  return `(${keys.map((key) => tx(Object.hasOwn(labels, key) ? labels[key] : key)).join(', ')})`;
}
