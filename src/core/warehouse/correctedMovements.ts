import { otherHalfId } from '../records/ids.ts';
import type { InventoryEvent } from './warehouseTypes.ts';

export interface Correction {
  before: InventoryEvent;
  after: InventoryEvent;
}

/**
 * What a correction changes, as the server will do it: of an operation of two movements the other half follows the amount.
 */
export function correctedMovements(
  before: InventoryEvent,
  fields: Partial<InventoryEvent>,
  events: Iterable<InventoryEvent>,
): Correction[] {
  const after = { ...before, ...fields };
  const { quantity_change } = after;
  if (quantity_change === before.quantity_change) return [{ before, after }];
  // Halves that wait on this device are joined once the server has them.
  const otherId = before.other_half_id ?? otherHalfId(before.id);
  const halves = [...events].filter(({ id }) => id === otherId);
  return [{ before, after }, ...halves.map((half) => ({ before: half, after: { ...half, quantity_change } }))];
}
