import { logActivity } from '../../../core/activity/logActivity.ts';
import { changedRows } from '../../../core/backend/answerOf.ts';
import { supabase } from '../../../core/backend/client.ts';
import { withdrawQueuedRow } from '../../../core/offline/unsentRows.ts';
import { inSortOrder } from '../../../core/records/inSortOrder.ts';
import { removeAsset } from '../../../core/warehouse/assets.ts';
import { reorderAsset } from '../../../core/warehouse/reorderAsset.ts';
import { patchWarehouseCache } from '../../../core/warehouse/warehouseCache.ts';
import type { Asset, AssetSection, WarehouseWriteResult } from '../../../core/warehouse/warehouseTypes.ts';
import type { ItemDropTarget } from './itemDropTarget.ts';

/** One place up or down among the sections that are shown. */
export async function moveSection(sections: readonly AssetSection[], moved: AssetSection, step: -1 | 1): Promise<void> {
  const { data, error } = await supabase.rpc('move_section', {
    p_section_id: moved.id,
    p_shown: sections.map(({ id }) => id),
    p_step: step,
  });
  if (error) throw new Error(error.message);
  await patchWarehouseCache(moved.workspace_id, (cache) => cache.put('sections', data));
}

/** Its items stay: the backend takes them out of the section in the same step. */
export async function deleteSection({ id, workspace_id }: AssetSection): Promise<void> {
  if (!(await withdrawQueuedRow(id))) {
    await changedRows(
      supabase.from('asset_sections').delete().eq('id', id).eq('workspace_id', workspace_id).select('id'),
      'Сервер не подтвердил удаление. Обновите склад и проверьте доступ.',
    );
  }
  await patchWarehouseCache(workspace_id, (cache) => cache.change('sections', () => null, id));
}

export async function deleteItem({ id, workspace_id, name }: Asset): Promise<WarehouseWriteResult> {
  const result = await removeAsset(workspace_id, id);
  void logActivity('asset', 'deleted', id, name);
  return result;
}

/** `assets` are all items of the space: those that a filter hides keep their places among the others. */
export async function saveItemOrder(assets: readonly Asset[], movedId: string, target: ItemDropTarget): Promise<void> {
  const reordered = reorderAsset(assets, movedId, target.sectionKey, target.beforeId);
  const moved = reordered?.find(({ id }) => id === movedId);
  if (!reordered || !moved) return;
  const shelf = inSortOrder(reordered.filter((item) => item.section_id === moved.section_id && !item.is_archived));
  const { error } = await supabase.rpc('place_item', {
    p_asset_id: movedId,
    p_section_id: moved.section_id,
    p_ids: shelf.map(({ id }) => id),
  });
  if (error) throw new Error(error.message);
}

/** The number that puts an item last in a section. */
export const nextSortOrder = (rows: readonly { sort_order: number }[]): number =>
  rows.reduce((next, { sort_order }) => Math.max(next, sort_order + 1), 0);
