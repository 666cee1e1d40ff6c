import type { Asset, InventoryEvent } from './warehouseTypes.ts';

type KeptItem = NonNullable<InventoryEvent['deleted_item']>;
type Movement = Partial<Pick<InventoryEvent, 'asset_id' | 'deleted_item'>>;

/** What a movement keeps of its item when that is deleted. */
export const keptOfItem = ({ id, kind, unit, category }: Asset): KeptItem => ({ id, kind, unit, category });

/** The item that a movement had, when it is gone. */
export const deletedItemOf = ({ asset_id, deleted_item }: Movement): KeptItem | undefined =>
  (!asset_id && deleted_item) || undefined;
