import { supabase } from '../../backend/client.ts';
import { isNetworkFailure } from '../../errors/networkFailure.ts';
import { translateSentence } from '../../i18n/sentences.ts';
import { isBrowserOffline } from '../../offline/connectivity.ts';
import { readLiveMutations } from '../../offline/queueStore.ts';
import { fetchAllPages } from '../../records/pagedReads.ts';
import { uuidOfName } from '../../records/uuidOfName.ts';
import { offlineCreateInventoryEvent } from '../../warehouse/movements.ts';
import { loadLocalWarehouse } from '../../warehouse/warehouseCache.ts';
import type { Asset } from '../../warehouse/warehouseTypes.ts';
import { readTaskResourceLines } from '../description/resourceLines.ts';
import type { Task } from '../taskTypes.ts';
import { planCompletionStockWrites, type TaskStockWrite } from './completionPlan.ts';
import { type ResourceLine, stockLines } from './resourceLine.ts';
import { taskAssetNoteVudo, taskNoteVudo } from './taskNote.ts';

type StockItem = Pick<Asset, 'id' | 'name' | 'quantity'>;
type MaterialTask = Pick<Task, 'id' | 'title'> & { description: string | null };

/**
 * Writes the planned materials of a task to stock, each line once, however often and by whomever it is called. Gives
 * the reason, in the user's language, when nothing can be written. A write that fails throws, and the next call goes on
 * from there.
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

  const { assets, existingNotes } = await readStock(workspaceId, task.id, lines);
  const plan = planCompletionStockWrites({ taskId: task.id, lines: stockLines(lines, assets), existingNotes, assets });
  if (!plan.ok) return translateSentence(plan.error);
  if (plan.skip) return null;
  for (const write of plan.writes) {
    await writeMovement(workspaceId, task, write, assets.find(({ id }) => id === write.assetId)?.quantity);
  }
  return null;
}

interface KnownStock {
  assets: readonly StockItem[];
  /** Of the movements that were written for the task already. */
  existingNotes: string[];
}

async function readStock(workspaceId: string, taskId: string, lines: readonly ResourceLine[]): Promise<KnownStock> {
  if (!isBrowserOffline()) {
    try {
      const [assets, written, queued] = await Promise.all([
        readItems(workspaceId, lines),
        readNotes(workspaceId, taskId),
        readQueuedNotes(workspaceId),
      ]);
      return { assets, existingNotes: [...written, ...queued] };
    } catch (failure) {
      // The device's copy answers in place of a broken connection.
      if (!isNetworkFailure(failure)) throw failure;
    }
  }
  const { assets, events } = await loadLocalWarehouse(workspaceId);
  return { assets: assets.filter((asset) => !asset.is_archived), existingNotes: events.map(({ note }) => note) };
}

async function readNotes(workspaceId: string, taskId: string): Promise<string[]> {
  const { data, error } = await supabase
    .from('inventory_events')
    .select('note')
    .eq('workspace_id', workspaceId)
    .like('note', `${taskNoteVudo(taskId)}%`);
  if (error) throw new Error(error.message);
  return data.map(({ note }) => note ?? '');
}

/** Movements made without a network that the server does not have yet. */
async function readQueuedNotes(workspaceId: string): Promise<string[]> {
  const waiting = await readLiveMutations(workspaceId);
  return waiting
    .filter(({ table, op }) => table === 'inventory_events' && op === 'insert')
    .map(({ payload }) => String(payload.note ?? ''));
}

/** The items of the lines; all items when a line names its item only in words, or one that is gone. */
async function readItems(workspaceId: string, lines: readonly ResourceLine[]): Promise<StockItem[]> {
  const readPage = (ids?: string[]) => (first: number, last: number) => {
    const items = supabase
      .from('assets')
      .select('id,name,quantity')
      .match({ workspace_id: workspaceId, kind: 'goods', is_archived: false });
    return (ids ? items.in('id', ids) : items).order('id').range(first, last).returns<StockItem[]>();
  };
  const ids = [...new Set(lines.map(({ assetId }) => assetId ?? ''))];
  const named = ids.includes('') ? [] : await fetchAllPages(readPage(ids));
  return named.length === ids.length ? named : fetchAllPages(readPage());
}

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
  await offlineCreateInventoryEvent(workspaceId, movement, knownQuantity);
}
