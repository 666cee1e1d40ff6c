import { supabase } from '../../backend/client.ts';
import { isBrowserOffline } from '../../offline/connectivity.ts';
import { enqueueMutation } from '../../offline/enqueueMutation.ts';
import { flushOfflineQueue } from '../../offline/flushQueue.ts';
import { getQueuedMutation } from '../../offline/queueStore.ts';
import { sendOrQueue } from '../../offline/sendOrQueue.ts';
import { newUuid } from '../../records/ids.ts';
import { insertRow } from '../../records/insertRow.ts';
import { normalizeTaskRow } from '../../records/taskRow.ts';
import { currentTime } from '../../time/currentTime.ts';
import { addOverlayRow, patchOverlayRow } from './overlay.ts';

export interface CreatedRecord {
  id: string;
  offline: boolean;
  /** The row waits in the queue; `syncError` says why the server has not taken it yet. */
  queued?: boolean;
  syncError?: string;
}

/** Creates a task: on the server, or on the device until the network takes it. */
export async function createWorkRecord(
  table: string,
  workspaceId: string,
  row: object,
  { assigneeIds = [] }: { assigneeIds?: readonly string[] } = {},
): Promise<CreatedRecord> {
  const now = currentTime().toISOString();
  const given = row as { id?: unknown; created_at?: string };
  const id = given.id ? String(given.id) : newUuid();
  const record = {
    ...normalizeTaskRow({
      status: 'todo',
      is_archived: false,
      ...row,
      id,
      workspace_id: workspaceId,
      created_at: given.created_at ?? now,
      updated_at: now,
    }),
    id,
  };
  const insertion = { workspaceId, table, op: 'insert' as const, rowId: id, payload: record };

  if (assigneeIds.length > 0) return createWithAssignees(insertion, [...new Set(assigneeIds)]);
  const sent = await sendOrQueue(insertion, () => insertRow(table, record));
  if (!sent) await addOverlayRow(table, workspaceId, record);
  return { id, offline: !sent };
}

type Insertion = Parameters<typeof enqueueMutation>[0] & { payload: { id: string } };

/** Through the queue also when online, so that the task and its assignees arrive together. */
async function createWithAssignees(insertion: Insertion, assigneeIds: string[]): Promise<CreatedRecord> {
  const { workspaceId, table, payload } = insertion;
  const entry = await enqueueMutation({ ...insertion, taskAssigneeIds: assigneeIds });
  if (!isBrowserOffline()) await flushOfflineQueue(workspaceId);
  const result = await getQueuedMutation(entry.id);
  if (result?.status === 'done') return { id: payload.id, offline: false };

  await addOverlayRow(table, workspaceId, { ...payload, assignee_id: assigneeIds[0], invited_ids: assigneeIds });
  const syncError = result?.error ? { syncError: result.error } : {};
  return { id: payload.id, offline: isBrowserOffline(), queued: true, ...syncError };
}

/** Changes a task. The answer says whether the change waits on the device. */
export async function updateWorkRecord(
  table: string,
  workspaceId: string,
  id: string,
  patch: object,
): Promise<{ offline: boolean }> {
  const payload = { ...patch, updated_at: currentTime().toISOString() };
  const sent = await sendOrQueue({ workspaceId, table, op: 'update', rowId: id, payload }, async () => {
    // It may have gone to the trash while the card that changes it waited.
    const row = { id, workspace_id: workspaceId, is_archived: false };
    const query = supabase.from(table).update(payload).match(row);
    const { data, error } = await query.select('id');
    if (error) throw new Error(error.message);
    if (data.length === 0) throw new Error('Запись не найдена — уточните, что нужно изменить.');
    return true;
  });
  if (!sent) await patchOverlayRow(table, workspaceId, id, patch);
  return { offline: !sent };
}
