import type { Asset, AssetSection, DeletedItem, InventoryEvent } from './warehouseTypes.ts';

/**
 * A warehouse can hold 100,000 movements, and copying all of them for one change would freeze the page. So each list
 * is kept, stored and read from the server in portions, and a change touches only the portion it is in.
 */
export interface WarehouseRows {
  assets: Asset;
  sections: AssetSection;
  deletedItems: DeletedItem;
  events: InventoryEvent;
}
export type ListName = keyof WarehouseRows;

export const WAREHOUSE_TABLES = {
  assets: 'assets',
  sections: 'asset_sections',
  deletedItems: 'deleted_items',
  events: 'inventory_events',
} as const;

/** A value for each list. */
export const forEachList = <Value>(valueFor: (list: ListName) => Value): Record<ListName, Value> => ({
  assets: valueFor('assets'),
  sections: valueFor('sections'),
  deletedItems: valueFor('deletedItems'),
  events: valueFor('events'),
});

export interface Portion<Row = WarehouseRows[ListName]> {
  rows: Row[];
  /** As the server gave it; none once this device has changed the rows. */
  version?: string;
}

/** By their names. One without rows is gone. */
export type Portions<Row = WarehouseRows[ListName]> = Map<string, Portion<Row>>;

/** The server cuts the lists the same way (`warehouse_versions`). */
export function portionOf(list: ListName, row: { id: string; created_at?: string }): string {
  if (list === 'sections') return 'all';
  return list === 'events' ? String(row.created_at ?? '').slice(0, 10) : row.id.slice(0, 2);
}

type Dated = { id: string; created_at: string };

/** Movements of one instant, such as the sides of a transfer, stand in the same order on every device. */
export const newestFirst = (a: Dated, b: Dated): number =>
  a.created_at === b.created_at ? (a.id < b.id ? -1 : 1) : a.created_at < b.created_at ? 1 : -1;
