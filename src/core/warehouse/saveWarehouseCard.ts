import { supabase } from '../backend/client.ts';
import { isBrowserOffline } from '../offline/connectivity.ts';
import { resendQueuedRow } from '../offline/unsentRows.ts';
import { guardedCardUpdate } from '../records/guardedCard.ts';
import { patchWarehouseCache } from './warehouseCache.ts';
import type { Asset, AssetSection, InventoryEvent } from './warehouseTypes.ts';

const TABLES = { assets: 'assets', sections: 'asset_sections', events: 'inventory_events' } as const;

interface WarehouseCards {
  assets: Asset;
  sections: AssetSection;
  events: InventoryEvent;
}

/** Saves a card of the warehouse if nobody else has changed it. One that the server does not have yet goes there so. */
export async function saveWarehouseCard<List extends keyof WarehouseCards>(
  list: List,
  baseline: WarehouseCards[List],
  patch: Partial<WarehouseCards[List]>,
): Promise<WarehouseCards[List]> {
  const isNew = !isBrowserOffline() && (await resendQueuedRow(baseline.id, patch));
  const saved = isNew ? { ...baseline, ...patch } : await guardedCardUpdate(supabase, TABLES[list], baseline, patch);
  await patchWarehouseCache(baseline.workspace_id, (cache) => cache.put(list, [saved]));
  return saved;
}
