import { useEffect, useState } from 'react';
import { supabase } from '../../../core/backend/client.ts';
import { isBrowserOffline } from '../../../core/offline/connectivity.ts';
import { getSnapshot, putSnapshot, snapshotKey } from '../../../core/offline/snapshots.ts';
import { fetchAllPages } from '../../../core/records/pagedReads.ts';
import {
  type PickerItem,
  type SortedSection,
  sortSections,
  toPickerItems,
} from '../../../core/warehouse/pickerItems.ts';
import { loadCachedList } from '../../../core/warehouse/warehouseCache.ts';
import type { Asset } from '../../../core/warehouse/warehouseTypes.ts';

export interface MaterialPickerData {
  assets: readonly PickerItem[];
  sections: readonly SortedSection[];
}

const NOTHING: MaterialPickerData = { assets: [], sections: [] };

/** What a space has in stock: the device's copy at once, then what the server has now. */
export function useMaterialPickerData(workspaceId: string | null | undefined, enabled: boolean): MaterialPickerData {
  const [data, setData] = useState(NOTHING);

  useEffect(() => {
    setData(NOTHING);
    if (!enabled || !workspaceId) return;
    let isCurrent = true;
    let isFresh = false;
    void readCached(workspaceId).then((cached) => isCurrent && !isFresh && setData(cached));
    if (!isBrowserOffline()) {
      readStock(workspaceId).then(
        (stock) => {
          if (!isCurrent) return;
          isFresh = true;
          setData(stock);
          void putSnapshot(keyOf(workspaceId), stock);
        },
        (failure) => console.error('Warehouse picker refresh failed:', failure),
      );
    }
    return () => {
      isCurrent = false;
    };
  }, [workspaceId, enabled]);

  return data;
}

const keyOf = (workspaceId: string): string => snapshotKey(['material-picker', workspaceId]);

/** The device's own stock, which also knows what was moved without a network; else what was offered here last. */
async function readCached(workspaceId: string): Promise<MaterialPickerData> {
  const [assets, sections] = await Promise.all([
    loadCachedList(workspaceId, 'assets'),
    loadCachedList(workspaceId, 'sections'),
  ]);
  if (assets.length === 0) return (await getSnapshot<MaterialPickerData>(keyOf(workspaceId)))?.data ?? NOTHING;
  return { assets: toPickerItems(assets.filter((asset) => !asset.is_archived)), sections: sortSections(sections) };
}

async function readStock(workspaceId: string): Promise<MaterialPickerData> {
  const [assets, sections] = await Promise.all([
    fetchAllPages<Asset>((first, last) =>
      supabase
        .from('assets')
        .select('id,name,quantity,min_quantity,unit,section_id')
        .eq('workspace_id', workspaceId)
        .eq('is_archived', false)
        .order('id')
        .range(first, last)
        .returns<Asset[]>(),
    ),
    fetchAllPages<SortedSection>((first, last) =>
      supabase
        .from('asset_sections')
        .select('id,name,sort_order')
        .eq('workspace_id', workspaceId)
        .order('id')
        .range(first, last)
        .returns<SortedSection[]>(),
    ),
  ]);
  return { assets: toPickerItems(assets), sections: sortSections(sections) };
}
