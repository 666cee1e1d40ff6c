import { supabase } from '../backend/client.ts';
import { applyPendingMutations } from '../offline/applyMutations.ts';
import { rowKeyOf } from '../offline/queueOrder.ts';
import { type OfflineMutation, readLiveMutations } from '../offline/queueStore.ts';
import { dedupeById } from '../records/dedupeById.ts';
import { inSlices } from '../records/idSlices.ts';
import { distinctIds } from '../records/ids.ts';
import { roundQuantity } from '../text/formatQuantity.ts';
import { type ListName, WAREHOUSE_TABLES } from './portions.ts';
import { stockChange } from './stockVocabulary.ts';
import type { Asset, InventoryEvent, WarehouseSnapshot } from './warehouseTypes.ts';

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

export type Counted = Partial<Pick<Asset, 'quantity'>>;

/**
 * What the server has to store when somebody has counted an item. They saw movements in its quantity that still wait here,
 * and that will move the balance once they arrive.
 */
export async function beforeUnsent(
  { id, workspace_id }: Pick<Asset, 'id' | 'workspace_id'>,
  { quantity }: Counted,
): Promise<Counted> {
  if (quantity === undefined) return {};
  return { quantity: roundQuantity(quantity - (await unsentChange(workspace_id, id))) };
}

async function unsentChange(workspaceId: string, itemId: string): Promise<number> {
  const waiting = (await readLiveMutations(workspaceId)).filter(
    ({ table, op, payload }) => table === WAREHOUSE_TABLES.events && op === 'insert' && payload.asset_id === itemId,
  );
  const arrived = new Set((await readArrived(waiting.map(rowKeyOf))).map(({ id }) => id));
  return waiting
    .filter((entry) => !arrived.has(rowKeyOf(entry)))
    .reduce((sum, { payload }) => sum + stockChange(String(payload.event_type), payload.quantity_change), 0);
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
