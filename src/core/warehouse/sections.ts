/*
 * Adds and edits the sections of a warehouse. Both functions hand `sendOrQueue` a queue entry
 * together with the request that writes the same change directly. Only after that do they patch
 * the device's cache, so the change shows there even when it was not sent. The `offline` of a
 * result is true when `sendOrQueue` gave nothing back.
 */
import { changedRows } from '../backend/answerOf.ts';
import { supabase } from '../backend/client.ts';
import { nextCreatedAt } from '../offline/enqueueMutation.ts';
import { sendOrQueue } from '../offline/sendOrQueue.ts';
import { newUuid } from '../records/ids.ts';
import { insertRow } from '../records/insertRow.ts';
import { currentTime } from '../time/currentTime.ts';
import { loadCachedList, patchWarehouseCache } from './warehouseCache.ts';
import type { AssetSection, WarehouseCreation, WarehouseWriteResult } from './warehouseTypes.ts';

const TABLE = 'asset_sections';

export async function addSection(
  workspaceId: string,
  name: string,
  sortOrder: number,
  purpose: Pick<AssetSection, 'is_money'> = {},
): Promise<WarehouseCreation> {
  // The id is made on the device, so the queue entry, the inserted row and the cached row are one
  // and the same section.
  const section: AssetSection = {
    id: newUuid(),
    name,
    sort_order: sortOrder,
    ...purpose,
    workspace_id: workspaceId,
    created_at: currentTime().toISOString(),
  };
  const sent = await sendOrQueue(
    { workspaceId, table: TABLE, op: 'insert', rowId: section.id, payload: { ...section } },
    () => insertRow(TABLE, section),
  );
  await patchWarehouseCache(workspaceId, (cache) => cache.put('sections', [section]));
  return { id: section.id, offline: !sent };
}

/**
 * A caller's `updated_at` is taken out of the patch, so it reaches neither the queued payload nor
 * the cached row.
 */
export async function changeSection(
  workspaceId: string,
  sectionId: string,
  { updated_at: _, ...patch }: Partial<AssetSection>,
): Promise<WarehouseWriteResult> {
  // One stamp for both ways: the direct update writes it as `updated_at`, the queue entry carries
  // it as `stampAfter`.
  const now = nextCreatedAt();
  // Read before the cache is patched below; a section that isn't cached leaves `baseUpdatedAt`
  // undefined.
  const known = (await loadCachedList(workspaceId, 'sections')).find(({ id }) => id === sectionId);
  const sent = await sendOrQueue(
    {
      workspaceId,
      table: TABLE,
      op: 'update',
      rowId: sectionId,
      payload: patch,
      baseUpdatedAt: known?.updated_at,
      stampAfter: now,
    },
    () =>
      changedRows<AssetSection>(
        supabase
          .from(TABLE)
          .update({ ...patch, updated_at: now })
          .eq('id', sectionId)
          .eq('workspace_id', workspaceId)
          .select('*'),
        'Раздел не обновился — проверьте имя.',
      ),
  );
  // Like an item, the cached section keeps the `updated_at` that the server gave it.
  await patchWarehouseCache(workspaceId, (cache) =>
    sent ? cache.put('sections', sent) : cache.change('sections', (section) => ({ ...section, ...patch }), sectionId),
  );
  return { offline: !sent };
}
