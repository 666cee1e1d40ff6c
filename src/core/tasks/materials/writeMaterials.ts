import { supabase } from '../../backend/client.ts';
import { isBrowserOffline } from '../../offline/connectivity.ts';
import { uuidOfName } from '../../records/ids.ts';
import { fetchAllPages } from '../../records/pagedReads.ts';
import { offlineCreateInventoryEvent } from '../../warehouse/movements.ts';
import { loadLocalWarehouse } from '../../warehouse/warehouseCache.ts';
import type { Asset, InventoryEvent } from '../../warehouse/warehouseTypes.ts';
import { readTaskResourceLines } from '../description/resourceLines.ts';
import type { Task } from '../taskTypes.ts';
import { planCompletionStockWrites, type TaskStockWrite } from './completionPlan.ts';
import type { ResourceLine } from './resourceLine.ts';
import { taskAssetNoteVudo } from './taskNote.ts';

type StockItem = Pick<Asset, 'id' | 'name' | 'quantity'>;
type MaterialTask = Pick<Task, 'id' | 'title'> & { description: string | null };

/**
 * Writes the planned materials of a task to stock, each line once, however often and by whomever it is called. Gives
 * the reason when nothing can be written; a write that fails throws, and the next call goes on from there.
 */
export async function writeTaskMaterials({
  workspaceId,
  task,
}: {
  workspaceId: string;
  task: MaterialTask;
}): Promise<string | null> {
  const lines = readTaskResourceLines(task.title, task.description);
  if (lines.length === 0) return null;

  const cached = await loadLocalWarehouse(workspaceId);
  const isOffline = isBrowserOffline();
  const [writtenNotes, items] = isOffline
    ? [[], []]
    : await Promise.all([readNotes(workspaceId, task.id), readItems(workspaceId, lines)]);
  const assets = items.length > 0 ? items : cached.assets.filter((asset) => !asset.is_archived);

  const plan = planCompletionStockWrites({
    taskId: task.id,
    lines,
    existingNotes: uniteNotes(cached.events, writtenNotes),
    assets,
  });
  if (!plan.ok) return plan.error;
  if (plan.skip) return null;
  for (const write of plan.writes) {
    await writeMovement(workspaceId, task, write, assets.find(({ id }) => id === write.assetId)?.quantity);
  }
  return null;
}

type MarkedEvent = Pick<InventoryEvent, 'id' | 'note'>;

/** A movement that both the device and the server know counts once. */
const uniteNotes = (cached: readonly MarkedEvent[], written: readonly MarkedEvent[]): string[] => [
  ...new Map([...cached, ...written].map(({ id, note }) => [id, note])).values(),
];

/** What can't be read is left to the ids of the movements: none is written twice. */
async function readNotes(workspaceId: string, taskId: string): Promise<MarkedEvent[]> {
  const { data } = await supabase
    .from('inventory_events')
    .select('id,note')
    .eq('workspace_id', workspaceId)
    .eq('task_id', taskId)
    .returns<MarkedEvent[]>();
  return data ?? [];
}

/** The items of the lines; all items when a line names its item only in words, or one that is gone. */
async function readItems(workspaceId: string, lines: readonly ResourceLine[]): Promise<StockItem[]> {
  const readPage = (ids?: string[]) => (first: number, last: number) => {
    const items = supabase
      .from('assets')
      .select('id,name,quantity')
      .eq('workspace_id', workspaceId)
      .eq('is_archived', false);
    return (ids ? items.in('id', ids) : items).order('id').range(first, last).returns<StockItem[]>();
  };
  const ids = [...new Set(lines.map(({ assetId }) => assetId ?? ''))];
  try {
    const named = ids.includes('') ? [] : await fetchAllPages(readPage(ids));
    return named.length === ids.length ? named : await fetchAllPages(readPage());
  } catch {
    return [];
  }
}

const DUPLICATE_KEY = '23505';

async function writeMovement(
  workspaceId: string,
  task: MaterialTask,
  { place, assetId, assetName, op, qty, source, target, reason }: TaskStockWrite,
  knownQuantity: number | undefined,
): Promise<void> {
  const mark = taskAssetNoteVudo(task.id, assetId);
  const movement = {
    id: await uuidOfName(`${mark}:${place}`),
    asset_id: assetId,
    asset_name: assetName,
    event_type: op,
    quantity_change: qty,
    source_location: source,
    target_location: target,
    note: `${mark}\nПо задаче «${task.title}»${reason && `: ${reason}`}`,
  };
  try {
    await offlineCreateInventoryEvent(workspaceId, movement, knownQuantity);
  } catch (error) {
    // Somebody else closes the same task at this moment and was faster.
    if ((error as { code?: string }).code !== DUPLICATE_KEY) throw error;
  }
}
