/** A stock item; a money account and a debt are items too, with a money unit and their balance as quantity. */
export interface Asset {
  id: string;
  name: string;
  asset_type: string;
  description: string;
  status: string;
  serial_number: string | null;
  serial_numbers: string[];
  category: string;
  quantity: number;
  min_quantity: number | null;
  photo_url: string;
  is_archived: boolean;
  workspace_id: string;
  user_id?: string;
  section_id: string | null;
  sort_order: number;
  unit: string;
  /** What was added to the quantity by hand, without a movement. The server writes them down. */
  corrections?: { at: string; change: number }[];
  created_at: string;
  /** Guards edits made offline: a row that moved on meanwhile is not overwritten. */
  updated_at: string;
}

/** By this an item is told to be goods, an account or a debt. */
export type ItemIdentity = Pick<Asset, 'name' | 'unit' | 'category' | 'description' | 'section_id'>;

/** A shelf: the place where items stand. */
export interface AssetSection {
  id: string;
  name: string;
  sort_order: number;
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
  deleted_item?: Pick<Asset, 'unit' | 'category' | 'description'> | null;
  event_type: string;
  /** A positive magnitude; the direction comes from the type (see signedQuantity). */
  quantity_change: number;
  source_location: string;
  target_location: string;
  /** Carries the tags of money operations and the marks of tasks. */
  note: string;
  silent: boolean;
  created_at: string;
  user_id?: string;
}

/** What the device knows of one workspace's stock and money. */
export interface WarehouseSnapshot {
  assets: Asset[];
  sections: AssetSection[];
  /** Newest first. */
  events: InventoryEvent[];
}
