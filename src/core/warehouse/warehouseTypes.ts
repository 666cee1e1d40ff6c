import type { Tables } from '../backend/databaseTypes.ts';

/** Said when an item is made, and kept whatever it is called later. Only an account may become a debt, and back. */
export type ItemKind = 'goods' | 'account' | 'debt';

/** Columns of items about which more is known than the table says. */
interface ItemColumns {
  kind: ItemKind;
  asset_type: string;
  description: string;
  category: string;
  serial_numbers: string[];
  photo_url: string;
  user_id?: string;
  /** What was added to the quantity by hand, without a movement. The server writes them down. */
  corrections?: { at: string; change: number }[];
  /** When somebody has told its balance last; null where nobody has since the server writes it down. */
  told_at?: string | null;
}

/**
 * A stock item; money accounts and debts are items too, with their balance as quantity. Its `updated_at` guards edits made
 * offline: a row that moved on meanwhile is not overwritten.
 */
export type Asset = Omit<Tables['assets']['Row'], keyof ItemColumns> & ItemColumns;

/** It counts in the balances of past days. */
export type DeletedItem = Asset & { deleted_at: string };

/** A shelf: the place where items stand. */
export interface AssetSection {
  id: string;
  name: string;
  sort_order: number;
  /** Made for accounts and debts; an older copy on the device does not say. */
  is_money?: boolean;
  workspace_id: string;
  created_at: string;
  updated_at?: string;
}

/** A movement of goods or money. */
export interface InventoryEvent {
  id: string;
  workspace_id: string;
  asset_id: string | null;
  asset_name: string | null;
  /** Kept by the server when the item is deleted. */
  deleted_item?: (Pick<Asset, 'kind' | 'unit' | 'category'> & { id?: string }) | null;
  event_type: string;
  /** A positive magnitude; the direction comes from the type (see signedQuantity). */
  quantity_change: number;
  source_location: string;
  target_location: string;
  /** Carries the tags of money operations and the marks of tasks. */
  note: string;
  silent: boolean;
  created_at: string;
  user_id?: string | null;
  /** Of an operation of two movements. */
  other_half_id?: string | null;
  half_of?: 'transfer' | 'relocation' | 'payment' | 'reduction' | null;
}

/** What the device knows of one workspace's stock and money. */
export interface WarehouseSnapshot {
  assets: Asset[];
  sections: AssetSection[];
  /** They come with the movements. */
  deletedItems?: DeletedItem[];
  /** Newest first. */
  events: InventoryEvent[];
}

export interface WarehouseWriteResult {
  /** The write waits on the device. */
  offline: boolean;
}

export interface WarehouseCreation extends WarehouseWriteResult {
  id: string;
}
