import { isBrowserOffline } from '../offline/connectivity.ts';
import type { HeldWarehouse } from './heldWarehouse.ts';
import type { WarehouseScope } from './refreshWarehouse.ts';
import { warehouseOf } from './warehouseOwner.ts';

/**
 * The warehouse of a space, complete and fresh, with what this device has not sent yet; without a network, the device's
 * copy, which may lack older movements. Throws when the server fails. Items come by name (archived ones too), sections in
 * their order, movements newest first. All readers share these arrays and rows: never change them.
 */
export async function readWarehouse(workspaceId: string, scope: WarehouseScope = {}): Promise<HeldWarehouse> {
  const owner = warehouseOf(workspaceId);
  await (isBrowserOffline() ? owner.open(scope) : owner.refresh(scope));
  return owner.current();
}
