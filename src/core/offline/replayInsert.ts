import { answerOf, FinalRefusal } from '../backend/answerOf.ts';
import { supabase } from '../backend/client.ts';
import { isNetworkFailure } from '../errors/networkFailure.ts';
import { isDebt } from '../money/ledger.ts';
import { normalizeText } from '../text/normalizeText.ts';
import { negativeStockMessage } from '../warehouse/stockVocabulary.ts';
import { editedPart, type MovedItem, noteItemStampAfter, readItem } from './itemStamps.ts';
import { orderQueuedMutations } from './queueOrder.ts';
import { type OfflineMutation, readLiveMutations, updateQueuedMutation } from './queueStore.ts';

/** Writes a row made offline, once: one that an earlier, interrupted try brought there is `merged`. */
export async function replayQueuedInsert(queued: OfflineMutation): Promise<'ok' | 'merged'> {
  if (await rowExists(queued)) return finish(queued, 'merged');

  const named = queued.table === 'asset_sections' ? await withFreeName(queued) : queued;
  const entry = named.table === 'inventory_events' ? await withItemStamps(named) : named;
  try {
    await answerOf(supabase.from(entry.table).insert({ ...entry.payload, workspace_id: entry.workspaceId }));
  } catch (error) {
    const isDuplicate = (error as { code?: string }).code === '23505';
    if (isDuplicate && (await rowExists(entry))) return finish(entry, 'merged');
    throw error;
  }
  return finish(entry, 'ok');
}

async function finish<Result>(entry: OfflineMutation, result: Result): Promise<Result> {
  if (entry.table === 'tasks' && entry.taskAssigneeIds?.length) await setAssignees(entry, entry.taskAssigneeIds);
  if (entry.itemBefore) await noteItemStampAfter(entry, entry.itemBefore);
  return result;
}

export async function rowExists({ table, payload, workspaceId }: OfflineMutation): Promise<boolean> {
  const query = supabase.from(table).select('id').eq('id', payload.id).eq('workspace_id', workspaceId);
  return (await answerOf(query)).length > 0;
}

/** Two sections of one name are refused. One that was renamed since goes there under its new name. */
async function withFreeName(entry: OfflineMutation): Promise<OfflineMutation> {
  const { workspaceId, rowId, payload } = entry;
  const renames = orderQueuedMutations(await readLiveMutations(workspaceId)).filter(
    (other) => other.op === 'update' && other.rowId === rowId && other.payload.name,
  );
  const name = renames.at(-1)?.payload.name ?? payload.name;

  const query = supabase.from('asset_sections').select('id,name').eq('workspace_id', workspaceId).limit(80);
  const sections = await answerOf(query);
  const wanted = normalizeText(name);
  if (wanted && sections.some((section) => normalizeText(section.name) === wanted)) {
    throw new Error('Раздел с таким именем уже существует. Переименуйте локальный раздел перед повторной отправкой.');
  }
  return { ...entry, payload: { ...payload, name } };
}

/** The item that a movement changes; refuses what the stock does not hold. */
async function readMovedItem({ payload, workspaceId }: OfflineMutation): Promise<MovedItem | null> {
  if (!payload.asset_id || !(Number(payload.quantity_change) > 0)) return null;
  const item = await readItem(payload.asset_id, workspaceId);
  if (!item) throw new FinalRefusal('Позиция недоступна или удалена.');
  const event = String(payload.event_type ?? '');
  const shortage = negativeStockMessage(item.quantity, event, payload.quantity_change, item.name);
  // Sent again later, it would pay what the person is owed by then.
  if (shortage && isDebt(item)) throw new FinalRefusal('Долг уже погашен. Обновите данные перед оплатой.');
  if (shortage) throw new Error(shortage);
  return item;
}

/**
 * The server gives the item the movement's own time when that is later than the item's stamp; an older movement gets a
 * stamp of the server's clock. Noted before sending, so that a lost answer does not make the next edit of the item look
 * like somebody else's change.
 */
async function withItemStamps(entry: OfflineMutation): Promise<OfflineMutation> {
  const item = await readMovedItem(entry);
  if (!item) return entry;
  const isLater = Date.parse(String(entry.payload.created_at)) > Date.parse(item.updated_at);
  const stamps = {
    stampBefore: item.updated_at,
    stampAfter: isLater ? String(entry.payload.created_at) : undefined,
    itemBefore: isLater ? undefined : editedPart(item),
  };
  await updateQueuedMutation(entry.id, stamps);
  return { ...entry, ...stamps };
}

/**
 * A task made offline gets its assignees once; a choice made meanwhile is not overwritten. The task is there by now, so a
 * refusal is final: the later edits of the task must not wait for it.
 */
async function setAssignees({ payload, workspaceId }: OfflineMutation, assigneeIds: string[]): Promise<void> {
  const taskId = String(payload.id);
  const wanted = [...new Set(assigneeIds)].sort();
  const rows = await answerOf(
    supabase
      .from('entity_assignees')
      .select('user_id')
      .eq('workspace_id', workspaceId)
      .eq('entity_type', 'task')
      .eq('entity_id', taskId),
  );
  if (!rows) throw new Error('Не удалось проверить исполнителей задачи.');

  const current = [...new Set(rows.map((row) => String(row.user_id)))].sort();
  if (current.join() === wanted.join()) return;
  if (current.length > 0) {
    throw new FinalRefusal('Исполнители уже изменены. Проверьте назначение в карточке задачи.');
  }
  const assignment = { p_entity_type: 'task', p_entity_id: taskId, p_user_ids: wanted };
  await answerOf(supabase.rpc('set_entity_assignees', assignment)).catch((failure) => {
    throw isNetworkFailure(failure) ? failure : new FinalRefusal(failure.message);
  });
}
