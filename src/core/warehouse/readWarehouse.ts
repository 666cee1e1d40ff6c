import { supabase } from '../backend/client.ts';
import { isBrowserOffline } from '../offline/connectivity.ts';
import { queueOwner } from '../offline/queueStore.ts';
import { loadCachedList, loadLocalWarehouse, seedCanonicalWarehouse } from './warehouseCache.ts';
import type { Asset, AssetSection, InventoryEvent, WarehouseSnapshot } from './warehouseTypes.ts';

const ASSETS_MAX = 400;
const SECTIONS_MAX = 80;
const EVENTS_MAX = 40;

/** The stock as the assistant reads it; what the network does not answer comes from the device's copy. */
export async function loadDorozWarehouse(workspaceId: string): Promise<WarehouseSnapshot> {
  const cached = await loadLocalWarehouse(workspaceId);
  if (isBrowserOffline()) return cached;
  const [assets, sections, events] = await Promise.all([
    supabase
      .from('assets')
      .select('id,name,quantity,unit,category,section_id,status,description,serial_number,serial_numbers')
      .eq('workspace_id', workspaceId)
      .eq('is_archived', false)
      .limit(ASSETS_MAX)
      .returns<Asset[]>(),
    supabase
      .from('asset_sections')
      .select('id,name,sort_order')
      .eq('workspace_id', workspaceId)
      .limit(SECTIONS_MAX)
      .returns<AssetSection[]>(),
    loadRecentInventoryEvents(workspaceId),
  ]);
  return { assets: assets.data ?? cached.assets, sections: sections.data ?? cached.sections, events };
}

/** The newest movements; they join the device's copy on the way. */
export async function loadRecentInventoryEvents(workspaceId: string): Promise<InventoryEvent[]> {
  if (!isBrowserOffline()) {
    const reader = await queueOwner();
    const { data } = await supabase
      .from('inventory_events')
      .select('id,event_type,quantity_change,asset_name,source_location,target_location,note,created_at,asset_id')
      .eq('workspace_id', workspaceId)
      .order('created_at', { ascending: false })
      .limit(EVENTS_MAX)
      .returns<InventoryEvent[]>();
    // An answer that comes after the sign-out must not bring the rows back to the device.
    if (data?.length && reader === (await queueOwner())) void seedCanonicalWarehouse(workspaceId, { events: data });
    if (data) return data;
  }
  return loadCachedList(workspaceId, 'events');
}
