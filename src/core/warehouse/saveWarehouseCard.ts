import { supabase } from '../backend/client.ts';
import { isBrowserOffline } from '../offline/connectivity.ts';
import { sendEditsOf } from '../offline/flushQueue.ts';
import { queueOwner } from '../offline/queueStore.ts';
import { versionAfterOwnWrites } from '../offline/rowStamps.ts';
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
  const save = async () => {
    const seen = await afterOwnEdits(baseline, counted);
    const stored = await beforeUnsent(baseline, counted);
    return {
      ...(await guardedCardUpdate(supabase, WAREHOUSE_TABLES[list], seen, { ...patch, ...stored })),
      ...counted,
    };
  };
  const saved = isNew ? { ...baseline, ...patch } : await save();
  await patchWarehouseCache(baseline.workspace_id, (cache) => cache.put(list, [saved]));
  return saved;
}

/** What this device has sent since the card was opened is no conflict. Whoever counts has to see every movement. */
async function afterOwnEdits<Card extends { id: string; workspace_id: string; updated_at?: string }>(
  card: Card,
  { quantity }: Counted,
): Promise<Card> {
  if (isBrowserOffline()) return card;
  await sendEditsOf(card.id, card.workspace_id);
  const owner = await queueOwner();
  if (!owner || !card.updated_at || quantity !== undefined) return card;
  return { ...card, updated_at: await versionAfterOwnWrites(card.id, card.updated_at, owner) };
}
