import { supabase } from '../backend/client.ts';
import { isBrowserOffline } from '../offline/connectivity.ts';
import { resendQueuedRow } from '../offline/unsentRows.ts';
import { guardedCardUpdate } from '../records/guardedCard.ts';
import { type ListName, WAREHOUSE_TABLES, type WarehouseRows } from './portions.ts';
import { beforeUnsent, type Counted } from './unsentWrites.ts';
import { patchWarehouseCache } from './warehouseCache.ts';

/** Saves a card of the warehouse if nobody else has changed it. One that the server does not have yet goes there so. */
export async function saveWarehouseCard<List extends ListName>(
  list: List,
  baseline: WarehouseRows[List],
  patch: Partial<WarehouseRows[List]>,
): Promise<WarehouseRows[List]> {
  const isNew = !isBrowserOffline() && (await resendQueuedRow(baseline.id, patch));
  const { quantity } = patch as Counted;
  const counted = quantity === undefined ? {} : { quantity };
  const stored = isNew ? {} : await beforeUnsent(baseline, counted);
  const saved = isNew
    ? { ...baseline, ...patch }
    : { ...(await guardedCardUpdate(supabase, WAREHOUSE_TABLES[list], baseline, { ...patch, ...stored })), ...counted };
  await patchWarehouseCache(baseline.workspace_id, (cache) => cache.put(list, [saved]));
  return saved;
}
