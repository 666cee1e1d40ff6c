import type { Asset, InventoryEvent, ItemIdentity } from './warehouseTypes.ts';

type Movement = Partial<Pick<InventoryEvent, 'asset_id' | 'asset_name' | 'deleted_item'>>;

/** What a movement keeps of its item when that is deleted. */
export const keptOfItem = ({ unit, category, description }: Asset): InventoryEvent['deleted_item'] => ({
  unit,
  category,
  description,
});

/** The item that a movement had, when it is gone. */
export const deletedItemOf = ({ asset_id, asset_name, deleted_item }: Movement): ItemIdentity | undefined =>
  !asset_id && deleted_item ? { ...deleted_item, name: asset_name ?? '', section_id: null } : undefined;
