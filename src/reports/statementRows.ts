import { pacedFilter, pacedMap } from '../core/live/pacedMap.ts';
import { isCashFlowEvent, isMoneyAccount } from '../core/money/ledger.ts';
import { periodTest, type ReportPeriod } from '../core/time/moscowDays.ts';
import type { AnalyticsLayout } from '../core/warehouse/analyticsLayout/layout.ts';
import { isOfTypes, ofWholeSpace } from '../core/warehouse/ofWholeSpace.ts';
import { assetsInBookCurrency, eventsInBookCurrency } from './bookCurrencyFigures.ts';
import { arrangeStock } from './layoutFilter.ts';
import { filterReportAssets, passesReportFilter } from './modifiers/filter.ts';
import type { ReportModifiers } from './modifiers/modifierRecord.ts';
import { isWithAny } from './parties.ts';
import {
  AssetIndex,
  itemsEverHad,
  itemsOfDay,
  listedStockItems,
  type ReportAsset,
  type ReportEvent,
  type ReportSection,
  type ReportWarehouse,
  reportSignedQuantity,
  stockAsOf,
} from './warehouseRows.ts';

/** What a statement shows, with money in the currency of the books. */
export interface StatementRows {
  sections: ReportSection[];
  index: AssetIndex;
  arrivals: ReportEvent[];
  departures: ReportEvent[];
  /** The stock at the end of the period. */
  left: ReportAsset[];
  /** What of it the sheet lists. */
  listed: ReportAsset[];
  /** The types that layout and request agree on; null for all. */
  eventTypes: string[] | null;
}

export interface StatementScope {
  workspaceId?: string;
  period: ReportPeriod;
  /** The modifiers learn from the layout that the budget is hidden. */
  modifiers: ReportModifiers;
  layout?: AnalyticsLayout;
}

export async function selectStatementRows(warehouse: ReportWarehouse, scope: StatementScope): Promise<StatementRows> {
  const { workspaceId, period, modifiers, layout } = scope;
  const arrange = (assets: ReportAsset[]) => {
    const whole = { ...warehouse, assets, hideBudget: modifiers.hideBudget };
    return layout ? arrangeStock(whole, layout) : whole;
  };
  const { assets, sections, hideBudget } = arrange(itemsOfDay(warehouse, period.to));
  modifiers.hideBudget = hideBudget;
  // What a deleted item did in the period still happened. Also of what is left out one must know whether it is money.
  const known = itemsEverHad(warehouse);
  const index = new AssetIndex(assetsInBookCurrency(known, workspaceId), warehouse.sections);
  const eventTypes = commonTypes(layout?.eventTypes, modifiers.eventTypes);
  const isOfThisType = eventTypes ? isOfTypes(eventTypes) : () => true;
  const isInPeriod = periodTest(period);
  const shownItems = new Set<ReportAsset>(arrange(known).assets);
  const isWholeStock = known.every((asset) => shownItems.has(asset) || isMoneyAccount(asset));
  const isOfThese = isWholeStock ? () => true : ownerTest(shownItems, index);
  const passes = wishTest(index, modifiers, warehouse.events);
  const ofSomeMovements = (modifiers.eventTypes || modifiers.onlySection) && !modifiers.section && !modifiers.parties;
  const shown = await pacedFilter(
    ofSomeMovements ? ofWholeSpace(warehouse.events) : warehouse.events,
    (event) =>
      isInPeriod(event.created_at) &&
      (!layout?.eventIds || layout.eventIds.includes(event.id)) &&
      isOfThisType(event) &&
      isOfThese(event) &&
      passes(event),
  );
  const movements = eventsInBookCurrency(shown, index, workspaceId);
  const directions = await pacedMap(movements, (event) =>
    Math.sign(reportSignedQuantity(event.event_type, event.quantity_change)),
  );
  const left = assetsInBookCurrency(stockAsOf(assets, warehouse.events, period.to), workspaceId);
  return {
    sections,
    index,
    eventTypes,
    arrivals: movements.filter((_, at) => directions[at] > 0),
    departures: movements.filter((_, at) => directions[at] < 0),
    left,
    listed: listedStockItems(filterReportAssets(left, sections, modifiers)),
  };
}

function commonTypes(a: string[] | null | undefined, b: string[] | null): string[] | null {
  return a && b ? a.filter((type) => b.includes(type)) : (a ?? b);
}

type EventTest = (event: ReportEvent) => boolean;

/** Whether a movement belongs to a choice of items; one that has lost its item does by name. */
function ownerTest(items: Iterable<ReportAsset>, index: AssetIndex): EventTest {
  const ids = new Set(Array.from(items, ({ id }) => id));
  return (event) => ids.has(index.assetOf(event)?.id ?? '');
}

const NO_IDS = new Set<string>();

function wishTest(index: AssetIndex, modifiers: ReportModifiers, events: readonly ReportEvent[]): EventTest {
  const { shelfFilter, includeTokens, excludeTokens, hideBudget } = modifiers;
  const narrowed = Boolean(shelfFilter) || includeTokens.length + excludeTokens.length > 0;
  const { parties } = modifiers;
  const isOfParty = parties ? isWithAny(parties, events) : () => true;
  // «Касса» is one of the accounts, and what all of them are, too.
  const namesAccount = index.assets.some(
    (item) => isMoneyAccount(item) && passesReportFilter('', item.name, modifiers),
  );
  const sectionOf = (event: ReportEvent) =>
    namesAccount && !index.assetOf(event)?.section_id ? '' : index.sectionNameOf(event);
  // A movement keeps the name that its item had then, and people ask by the one it has.
  const calledNow = (event: ReportEvent) => index.assetOf(event)?.name ?? index.nameOf(event);
  return (event) => {
    if (!isOfParty(event) && !parties?.includes(index.nameOf(event))) return false;
    if (narrowed && !passesReportFilter(sectionOf(event), calledNow(event), modifiers)) return false;
    if (!hideBudget) return true;
    if (!event.asset_id && !event.deleted_item && isCashFlowEvent(event, NO_IDS, NO_IDS)) return false;
    return !isMoneyAccount(index.itemOf(event));
  };
}
