import { roundQuantity } from '../text/formatQuantity.ts';
import { negativeStockMessage, stockChange } from './stockVocabulary.ts';
import type { Asset, InventoryEvent } from './warehouseTypes.ts';

type Moved = Pick<InventoryEvent, 'event_type' | 'quantity_change'>;

/** What there is of an item for a movement: what the corrected one had taken is there again. */
export const availableFor = (item: Asset, stored?: InventoryEvent): number =>
  roundQuantity(item.quantity - changeBy(item, stored));

const changeBy = (item: Asset, stored?: InventoryEvent): number =>
  stored?.asset_id === item.id ? stockChange(stored.event_type, stored.quantity_change) : 0;

/** Whether it takes more than the movement that it corrects; one that doesn't may pass, also where an item is in the red. */
export const takesMore = ({ event_type, quantity_change }: Moved, item: Asset, stored?: InventoryEvent): boolean =>
  stockChange(event_type, quantity_change) < changeBy(item, stored);

/** Why there is not enough for a movement, or null. */
export const findShortage = (movement: Moved, item: Asset, stored?: InventoryEvent): string | null =>
  takesMore(movement, item, stored)
    ? negativeStockMessage(availableFor(item, stored), movement.event_type, movement.quantity_change, item.name)
    : null;
