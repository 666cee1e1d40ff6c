import { supabase } from '../core/backend/client.ts';
import { applyPendingMutations } from '../core/offline/applyMutations.ts';
import { isBrowserOffline } from '../core/offline/connectivity.ts';
import { getSnapshot, putSnapshot, snapshotKey } from '../core/offline/snapshots.ts';
import { fetchAllPages } from '../core/records/pagedReads.ts';
import { loadLocalWarehouse } from '../core/warehouse/warehouseCache.ts';
import type { WarehouseSnapshot } from '../core/warehouse/warehouseTypes.ts';
import type { ReportAsset, ReportEvent, ReportSection, ReportWarehouse } from './warehouseRows.ts';

const ASSET_COLUMNS = 'id,name,quantity,unit,category,status,section_id,description,created_at,is_archived';
const EVENT_COLUMNS =
  'id,asset_id,asset_name,event_type,quantity_change,created_at,note,target_location,source_location';
const SECTION_COLUMNS = 'id,name,sort_order';

/** The whole warehouse of a workspace, with what the user did offline already in it; null with nothing at hand. */
export async function loadReportWarehouse(workspaceId: string): Promise<ReportWarehouse | null> {
  const key = snapshotKey(['warehouse-doc', workspaceId]);
  if (isBrowserOffline()) {
    const cached = await loadLocalWarehouse(workspaceId);
    const hasRows = cached.assets.length + cached.sections.length + cached.events.length > 0;
    return hasRows ? cached : ((await getSnapshot<ReportWarehouse>(key))?.data ?? null);
  }
  const warehouse = await readWarehouse(workspaceId);
  // Rows added from the queue are whole; the read ones have the columns that reports need.
  await applyPendingMutations(workspaceId, warehouse as WarehouseSnapshot);
  await putSnapshot(key, warehouse);
  return warehouse;
}

async function readWarehouse(workspaceId: string): Promise<ReportWarehouse> {
  const [assets, events, sections] = await Promise.all([
    fetchAllPages<ReportAsset>((from, to) =>
      supabase
        .from('assets')
        .select(ASSET_COLUMNS)
        .eq('workspace_id', workspaceId)
        .order('name')
        .order('id')
        .range(from, to),
    ),
    fetchAllPages<ReportEvent>((from, to) =>
      supabase
        .from('inventory_events')
        .select(EVENT_COLUMNS)
        .eq('workspace_id', workspaceId)
        .order('created_at', { ascending: false })
        .order('id')
        .range(from, to),
    ),
    fetchAllPages<ReportSection>((from, to) =>
      supabase
        .from('asset_sections')
        .select(SECTION_COLUMNS)
        .eq('workspace_id', workspaceId)
        .order('sort_order')
        .order('id')
        .range(from, to),
    ),
  ]);
  return { assets, sections, events };
}
