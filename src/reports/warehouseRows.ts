import { getBookCurrency } from '../core/money/bookCurrency.ts';
import { isMoneyUnit, moneyUnitFor } from '../core/money/currencies.ts';
import { isMoneyAccount } from '../core/money/ledger.ts';
import { roundQuantity } from '../core/text/formatQuantity.ts';
import { moscowDayEnd } from '../core/time/moscowDays.ts';
import { deletedItemOf } from '../core/warehouse/deletedItem.ts';
import { absQuantity, signedQuantity, stockChange } from '../core/warehouse/stockVocabulary.ts';
import type { Asset, AssetSection, InventoryEvent } from '../core/warehouse/warehouseTypes.ts';

/** The columns that reports read. */
export type ReportAsset = Pick<
  Asset,
  | 'id'
  | 'name'
  | 'kind'
  | 'quantity'
  | 'unit'
  | 'category'
  | 'status'
  | 'section_id'
  | 'description'
  | 'corrections'
  | 'created_at'
  | 'is_archived'
>;
export type ReportSection = Pick<AssetSection, 'id' | 'name' | 'sort_order'>;
export type ReportEvent = Pick<
  InventoryEvent,
  | 'id'
  | 'asset_id'
  | 'asset_name'
  | 'deleted_item'
  | 'event_type'
  | 'quantity_change'
  | 'created_at'
  | 'note'
  | 'target_location'
  | 'source_location'
  | 'half_of'
>;

export interface ReportWarehouse {
  assets: ReportAsset[];
  deletedItems?: (ReportAsset & { deleted_at: string })[];
  sections: ReportSection[];
  /** Newest first. */
  events: ReportEvent[];
  /** The newest UTC day whose movements may be missing on this device. */
  missingDay?: string;
}

/** The items that a space had at the end of a Moscow day: also those that are deleted since. */
export function itemsOfDay<Item>(
  { assets, deletedItems = [] }: { assets: Item[]; deletedItems?: (Item & { deleted_at: string })[] },
  day?: string,
): Item[] {
  const cutOff = day ? moscowDayEnd(day).getTime() : Number.NaN;
  const deletedSince = deletedItems.filter(({ deleted_at }) => Date.parse(deleted_at) > cutOff);
  return deletedSince.length > 0 ? [...assets, ...deletedSince] : assets;
}

/** Items with their quantities at the end of a past Moscow day; items made later are left out. */
export function stockAsOf<Item extends ReportAsset>(assets: Item[], events: ReportEvent[], day?: string): Item[] {
  const cutOff = day ? moscowDayEnd(day).getTime() : Number.NaN;
  if (Number.isNaN(cutOff)) return assets;
  const since = new Map<string, number>();
  for (const { asset_id, deleted_item, event_type, quantity_change, created_at } of events) {
    const itemId = asset_id ?? deleted_item?.id;
    if (!itemId || !(Date.parse(created_at) > cutOff)) continue;
    since.set(itemId, (since.get(itemId) ?? 0) + stockChange(event_type, quantity_change));
  }
  return assets
    .filter((asset) => !(Date.parse(asset.created_at) > cutOff))
    .map((asset) => ({
      ...asset,
      quantity: roundQuantity(
        (Number(asset.quantity) || 0) - (since.get(asset.id) ?? 0) - correctedSince(asset, cutOff),
      ),
    }));
}

const correctedSince = ({ corrections = [] }: ReportAsset, moment: number): number =>
  corrections.reduce((sum, { at, change }) => (Date.parse(at) > moment ? sum + change : sum), 0);

/** Whether an item's amounts are money of the books. Reports list the pieces of very old accounts as such. */
export const countsMoney = (item?: Pick<Asset, 'kind' | 'unit'>): boolean =>
  isMoneyAccount(item) && isMoneyUnit(item?.unit?.trim() || '₽');

/** What a report lists: items in stock, and money always. */
export const listedStockItems = <Item extends ReportAsset>(assets: Item[]): Item[] =>
  assets.filter((asset) => isMoneyAccount(asset) || Boolean(Number(asset.quantity)));

/** Positive for an arrival, negative for a departure. In reports a transfer departs, although it moves no stock. */
export function reportSignedQuantity(eventType: string, quantityChange: unknown): number {
  return eventType === 'transferred' ? -absQuantity(quantityChange) : signedQuantity(eventType, quantityChange);
}

/** The items of a space and those that are deleted, of which what they did still tells. */
export const itemsEverHad = <Item>({ assets, deletedItems = [] }: { assets: Item[]; deletedItems?: Item[] }): Item[] =>
  deletedItems.length > 0 ? [...deletedItems, ...assets] : assets;

/** Finds the item of a movement: by its id, else by the name that the movement kept. Of one name the last item counts. */
export class AssetIndex {
  /** Made for the first movement: a question is read anew without each of its words, and without movements. */
  private known?: Record<'byId' | 'byName', Map<string, ReportAsset>>;
  private readonly sectionNames: Map<string, string>;

  constructor(
    readonly assets: ReportAsset[],
    sections: ReportSection[],
  ) {
    this.sectionNames = new Map(sections.map((section) => [section.id, section.name]));
  }

  assetOf(event: ReportEvent): ReportAsset | undefined {
    this.known ??= {
      byId: new Map(this.assets.map((asset) => [asset.id, asset])),
      byName: new Map(this.assets.filter(({ name }) => nameKey(name)).map((asset) => [nameKey(asset.name), asset])),
    };
    const id = event.asset_id ?? event.deleted_item?.id;
    return this.known.byId.get(id ?? '') ?? this.known.byName.get(nameKey(event.asset_name));
  }

  /** As the movement kept it; one that only points to its item has that one's. */
  nameOf(event: ReportEvent): string {
    return event.asset_name || (this.assetOf(event)?.name ?? '');
  }

  /** The movement's item, also a deleted one. */
  itemOf(event: ReportEvent) {
    return deletedItemOf(event) ?? this.assetOf(event);
  }

  unitOf(event: ReportEvent): string {
    const item = this.itemOf(event);
    return countsMoney(item) ? moneyUnitFor(getBookCurrency()) : item?.unit?.trim() || 'шт';
  }

  /** The section of the movement's item, else the item's category. */
  sectionNameOf(event: ReportEvent): string {
    const asset = this.assetOf(event);
    return this.sectionNames.get(asset?.section_id ?? '') ?? asset?.category?.trim() ?? '';
  }
}

export const nameKey = (name: string | null | undefined): string => (name ?? '').trim().toLowerCase();
