import { supabase } from '../backend/client.ts';
import { applyPendingMutations } from '../offline/applyMutations.ts';
import { isBrowserOffline } from '../offline/connectivity.ts';
import { queueOwner } from '../offline/queueStore.ts';
import { dedupeById } from '../records/dedupeById.ts';
import { newestFirst } from './portions.ts';
import { readWarehouse } from './readWarehouse.ts';
import { loadCachedList, seedCanonicalWarehouse } from './warehouseCache.ts';
import { warehouseOf } from './warehouseOwner.ts';
import type { InventoryEvent, WarehouseSnapshot } from './warehouseTypes.ts';

const EVENTS_MAX = 40;

/** Items and sections as the assistant reads them; what the network does not answer comes from the device's copy. */
export async function readLiveStock(workspaceId: string): Promise<Omit<WarehouseSnapshot, 'events'>> {
  const { assets, sections } = await readWarehouse(workspaceId).catch(async (failure) => {
    await warehouseOf(workspaceId).open({});
    const copy = warehouseOf(workspaceId).current();
    // «Не вижу раздел» of a device that has never read them would be wrong.
    if (!copy.hasStock) throw failure;
    return copy;
  });
  return { assets: assets.filter((asset) => !asset.is_archived), sections: [...sections] };
}

export async function loadAssistantWarehouse(workspaceId: string): Promise<WarehouseSnapshot> {
  const [stock, events] = await Promise.all([readLiveStock(workspaceId), loadRecentInventoryEvents(workspaceId)]);
  return { ...stock, events };
}

const EVENT_COLUMNS =
  'id,event_type,quantity_change,asset_name,source_location,target_location,note,created_at,asset_id,user_id,half_of,other_half_id';

/**
 * The newest movements and the user's own last ones, with those that still wait here. The newest join the device's copy on
 * the way.
 */
export async function loadRecentInventoryEvents(workspaceId: string): Promise<InventoryEvent[]> {
  if (!isBrowserOffline()) {
    const reader = await queueOwner();
    const newest = () =>
      supabase
        .from('inventory_events')
        .select(EVENT_COLUMNS)
        .eq('workspace_id', workspaceId)
        .order('created_at', { ascending: false })
        .limit(EVENTS_MAX);
    const [{ data }, own] = await Promise.all([
      newest().returns<InventoryEvent[]>(),
      newest().eq('user_id', String(reader)).returns<InventoryEvent[]>(),
    ]);
    // An answer that comes after the sign-out must not bring the rows back to the device.
    if (data?.length && reader === (await queueOwner())) void seedCanonicalWarehouse(workspaceId, { events: data });
    if (data) {
      const recent: WarehouseSnapshot = {
        assets: [],
        sections: [],
        events: dedupeById([...data, ...(own.data ?? [])]),
      };
      await applyPendingMutations(workspaceId, recent);
      return recent.events.sort(newestFirst);
    }
  }
  return loadCachedList(workspaceId, 'events');
}
