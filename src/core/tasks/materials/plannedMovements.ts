import { supabase } from '../../backend/client.ts';
import { fetchAllPages } from '../../records/pagedReads.ts';
import { uuidOfName } from '../../records/uuidOfName.ts';
import type { Asset } from '../../warehouse/warehouseTypes.ts';
import { readTaskResourceLines } from '../description/resourceLines.ts';
import type { Task } from '../taskTypes.ts';
import { planCompletionStockWrites } from './completionPlan.ts';
import { isResourceOp, type ResourceLine, stockLines } from './resourceLine.ts';
import { taskAssetNoteVudo } from './taskNote.ts';

type StockItem = Pick<Asset, 'id' | 'name'>;

/** The materials of a task as `finish_task` takes them, and the question that one of them leaves open. */
export interface PlannedMaterials {
  movements: Record<string, unknown>[];
  question: string | null;
}

export async function planTaskMaterials(
  task: Pick<Task, 'id' | 'title' | 'workspace_id'> & { description: string | null },
): Promise<PlannedMaterials> {
  const lines = readTaskResourceLines(task.title, task.description);
  if (lines.length === 0) return { movements: [], question: null };

  const { assets, moved } = await readItems(task, lines);
  const writes = planCompletionStockWrites(stockLines(lines, [...assets, ...moved]), assets, moved);
  const movements = writes.map(
    async ({ place, assetId, assetName, op, qty, source, target, reason, question }, index) => ({
      // Devices of before may hold the same movement in their queue: under one id it is written once.
      id: await uuidOfName(`${taskAssetNoteVudo(task.id, assetId ?? '')}:${place}`),
      place: index,
      asset_id: assetId,
      asset_name: assetName,
      event_type: op,
      quantity: qty,
      source_location: source,
      target_location: target,
      reason,
      lacks_route: question !== null,
    }),
  );
  return {
    movements: await Promise.all(movements),
    question: writes.find(({ question }) => question)?.question ?? null,
  };
}

/**
 * The items of the lines. When a line names its item only in words, or one that is gone: all items, and those that the
 * task has moved.
 */
async function readItems(
  { id: taskId, workspace_id: workspaceId }: Pick<Task, 'id' | 'workspace_id'>,
  lines: readonly ResourceLine[],
): Promise<{ assets: StockItem[]; moved: StockItem[] }> {
  const readPage = (ids?: string[]) => (first: number, last: number) => {
    const items = supabase
      .from('assets')
      .select('id,name')
      .match({ workspace_id: workspaceId, kind: 'goods', is_archived: false });
    return (ids ? items.in('id', ids) : items).order('id').range(first, last).returns<StockItem[]>();
  };
  const ids = [...new Set(lines.map(({ assetId }) => assetId ?? ''))];
  const named = ids.includes('') ? [] : await fetchAllPages(readPage(ids));
  if (named.length === ids.length) return { assets: named, moved: [] };
  const [assets, moved] = await Promise.all([fetchAllPages(readPage()), loadMovedMaterials(taskId)]);
  return { assets, moved: moved.flatMap(({ assetId: id, assetName: name }) => (id ? { id, name } : [])) };
}

/** What a task has moved, without what was taken back. */
export async function loadMovedMaterials(taskId: string): Promise<ResourceLine[]> {
  const { data, error } = await supabase.rpc('moved_materials', { p_task_id: taskId });
  if (error) throw error;
  return data.map((row) => ({
    qty: row.quantity,
    assetName: row.asset_name ?? '',
    assetId: row.asset_id,
    op: isResourceOp(row.event_type) ? row.event_type : 'issued',
    source: row.source_location,
    target: row.target_location,
    reason: '',
  }));
}
