import { supabase } from '../core/backend/client.ts';
import { applyPendingMutations } from '../core/offline/applyMutations.ts';
import { isBrowserOffline } from '../core/offline/connectivity.ts';
import { queueOwner } from '../core/offline/queueStore.ts';
import { fetchAllPages } from '../core/records/pagedReads.ts';
import { keepWarehouse, loadLocalWarehouse } from '../core/warehouse/warehouseCache.ts';
import type { Asset, AssetSection, InventoryEvent, WarehouseSnapshot } from '../core/warehouse/warehouseTypes.ts';
import type { ReportWarehouse } from './warehouseRows.ts';

/** The whole warehouse of a workspace, with what the user did offline already in it; null with nothing at hand. */
export async function loadReportWarehouse(workspaceId: string): Promise<ReportWarehouse | null> {
  if (isBrowserOffline()) {
    const cached = await loadLocalWarehouse(workspaceId);
    const hasRows = cached.assets.length + cached.sections.length + cached.events.length > 0;
    return hasRows ? cached : null;
  }
  const reader = await queueOwner();
  const warehouse = await readWarehouse(workspaceId);
  await applyPendingMutations(workspaceId, warehouse);
  // What arrives after the sign-out is not kept on the device.
  if (reader === (await queueOwner())) void keepWarehouse(workspaceId, warehouse);
  return warehouse;
}

/** Whole rows: the device works with them when the network is gone. */
async function readWarehouse(workspaceId: string): Promise<WarehouseSnapshot> {
  const [assets, events, sections] = await Promise.all([
    fetchAllPages<Asset>((from, to) =>
      supabase
        .from('assets')
        .select('*')
        .eq('workspace_id', workspaceId)
        .order('name')
        .order('id')
        .range(from, to)
        .returns<Asset[]>(),
    ),
    fetchAllPages<InventoryEvent>((from, to) =>
      supabase
        .from('inventory_events')
        .select('*')
        .eq('workspace_id', workspaceId)
        .order('created_at', { ascending: false })
        .order('id')
        .range(from, to)
        .returns<InventoryEvent[]>(),
    ),
    fetchAllPages<AssetSection>((from, to) =>
      supabase
        .from('asset_sections')
        .select('*')
        .eq('workspace_id', workspaceId)
        .order('sort_order')
        .order('id')
        .range(from, to),
    ),
  ]);
  return { assets, sections, events };
}
