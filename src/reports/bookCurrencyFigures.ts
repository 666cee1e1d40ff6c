import { getBookCurrency, shownAmount } from '../core/money/bookCurrency.ts';
import { moneyUnitFor } from '../core/money/currencies.ts';
import { type AssetIndex, countsMoney, type ReportAsset, type ReportEvent } from './warehouseRows.ts';

/**
 * Money is stored in roubles and shown in the currency of the workspace's books. Reports convert the rows before they
 * add or print anything, to the cent, so that the printed lines add up to the printed totals.
 */
function bookAmount(roubles: unknown, workspaceId?: string): number {
  return shownAmount(roubles, getBookCurrency(workspaceId));
}

export function assetsInBookCurrency<Item extends ReportAsset>(assets: Item[], workspaceId?: string): Item[] {
  const unit = moneyUnitFor(getBookCurrency(workspaceId));
  return assets.map((asset) =>
    countsMoney(asset) ? { ...asset, unit, quantity: bookAmount(asset.quantity, workspaceId) } : asset,
  );
}

export function eventsInBookCurrency(events: ReportEvent[], index: AssetIndex, workspaceId?: string): ReportEvent[] {
  return events.map((event) =>
    countsMoney(index.itemOf(event))
      ? { ...event, quantity_change: bookAmount(event.quantity_change, workspaceId) }
      : event,
  );
}
