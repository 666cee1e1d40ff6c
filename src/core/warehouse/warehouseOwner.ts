/*
 * Keeps one owner for each workspace id, made on first demand. Its refresh and its device copy
 * work on the same holder, so whatever either brings in reaches the subscribers of that holder.
 * Changes to the cache, from this tab or another, are passed to the owner's follow.
 */
import { onSignOut } from '../auth/signOutSteps.ts';
import type { WindowEvents } from '../events/windowEvents.ts';
import { createWarehouseHolder } from './heldWarehouse.ts';
import { createWarehouseRefresh, listsOf, type WarehouseScope } from './refreshWarehouse.ts';
import { readWritten, watchWarehouseCache } from './warehouseCache.ts';
import { createWarehouseCopy } from './warehouseCopy.ts';

const owners = new Map<string, WarehouseOwner>();

type WarehouseOwner = ReturnType<typeof createOwner>;

/** The one holder of a space's warehouse in this tab, with the device's copy and the server behind it. */
export function warehouseOf(workspaceId: string): WarehouseOwner {
  const owner = owners.get(workspaceId) ?? createOwner(workspaceId);
  owners.set(workspaceId, owner);
  return owner;
}

function createOwner(workspaceId: string) {
  const held = createWarehouseHolder();
  const copy = createWarehouseCopy(workspaceId, held);
  return {
    open: (scope: WarehouseScope) => copy.open(listsOf(scope)),
    refresh: createWarehouseRefresh(workspaceId, held, copy),
    follow: copy.follow,
    current: held.current,
    subscribe: held.subscribe,
  };
}

// Empties the map only: the next call of warehouseOf builds a new owner with a new holder.
onSignOut(() => owners.clear());
// A change to a space without an owner is passed over, and no owner is made for it.
watchWarehouseCache((workspaceId, change) => owners.get(workspaceId)?.follow(change));

/** Shows what another tab of this device has written. */
export async function followOtherTab({ workspaceId, written }: WindowEvents['doroz-warehouse-cache']): Promise<void> {
  if (written) await owners.get(workspaceId)?.follow(readWritten(workspaceId, written));
}
