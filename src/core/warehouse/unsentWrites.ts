import { supabase } from '../backend/client.ts';
import { applyPendingMutations } from '../offline/applyMutations.ts';
import { rowKeyOf } from '../offline/queueOrder.ts';
import type { OfflineMutation } from '../offline/queueStore.ts';
import { dedupeById } from '../records/dedupeById.ts';
import { inSlices } from '../records/idSlices.ts';
import { distinctIds } from '../records/ids.ts';
import { type ListName, WAREHOUSE_TABLES } from './portions.ts';
import type { InventoryEvent, WarehouseSnapshot } from './warehouseTypes.ts';

/**
 * Adds to rows that the server gave what this device has written and not yet sent. Gives the ids of those that differ from
 * the server's by now.
 */
export async function applyUnsent(
  workspaceId: string,
  list: ListName,
  document: WarehouseSnapshot,
  unsent: OfflineMutation[],
): Promise<ReadonlySet<unknown>> {
  const touched = new Set<unknown>(unsent.flatMap((entry) => [rowKeyOf(entry), entry.payload.asset_id]));
  if (unsent.length === 0) return touched;
  if (list === 'assets') {
    const ofMovements = unsent.filter(({ table }) => table === WAREHOUSE_TABLES.events);
    const arrived = await readArrived(ofMovements.map(rowKeyOf));
    const halves = await readArrived(arrived.map(({ other_half_id }) => other_half_id));
    document.events = dedupeById([...arrived, ...halves]);
    for (const { asset_id } of document.events) touched.add(asset_id);
  }
  await applyPendingMutations(workspaceId, document);
  return touched;
}

/** A movement whose answer was lost still waits on the device, but has moved its item already, as has one that is corrected. */
async function readArrived(ids: readonly (string | null | undefined)[]): Promise<InventoryEvent[]> {
  const arrived: InventoryEvent[] = [];
  for (const some of inSlices(distinctIds(ids))) {
    const { data, error } = await supabase
      .from(WAREHOUSE_TABLES.events)
      .select('*')
      .in('id', some)
      .returns<InventoryEvent[]>();
    if (error) throw new Error(error.message);
    arrived.push(...data);
  }
  return arrived;
}
