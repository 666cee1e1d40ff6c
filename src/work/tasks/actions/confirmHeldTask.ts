/*
 * Sends to the team the offline edit that a task stands for, then marks that task done. The edit
 * is found through a marker in the task's description. Sending comes first, so if it fails the
 * task stays open and can be confirmed again.
 */
import { supabase } from '../../../core/backend/client.ts';
import { hasCyrillic } from '../../../core/errors/errorCodes.ts';
import { isBrowserOffline } from '../../../core/offline/connectivity.ts';
import { findHoldMarker, sendQueuedToTeam } from '../../../core/offline/heldEdits.ts';
import type { Task } from '../../../core/tasks/taskTypes.ts';
import { patchOverlayRow } from '../../../core/tasks/workItems/overlay.ts';
import { currentTime } from '../../../core/time/currentTime.ts';
import { ActionStop } from './actionStop.ts';

/** Sends the offline edit for which the task stands to its team, and closes the task. */
export async function confirmHeldTask(task: Task, personalWorkspaceId: string | null): Promise<void> {
  const entryId = findHoldMarker(task.description);
  if (!entryId) throw new ActionStop('error', 'Нет очереди', 'Эта задача уже не привязана к правке.');
  // Checked before sending, so that without a connection the user gets a plain warning and the
  // edit isn't touched.
  if (isBrowserOffline()) {
    throw new ActionStop('warning', 'Нужна сеть', 'Подтвердить в команду можно, когда появится связь.');
  }
  // A message in Cyrillic is taken as words for the user and shown as it is; any other failure is
  // passed on unchanged.
  await sendQueuedToTeam(entryId).catch((failure: Error) => {
    // `describeError` takes the word «офлайн» for a lost connection.
    throw hasCyrillic(failure.message) ? new ActionStop('error', 'Не подтвердилось', failure.message) : failure;
  });

  // The server and the local overlay get this same patch, so both hold one status and one
  // `updated_at`.
  const patch = { status: 'done', updated_at: currentTime().toISOString() };
  const { error } = await supabase.from('tasks').update(patch).eq('id', task.id);
  // A task without a workspace of its own is patched in the overlay of the personal one.
  const workspaceId = task.workspace_id || personalWorkspaceId;
  if (workspaceId) await patchOverlayRow('tasks', workspaceId, task.id, patch);
  else if (error) throw new ActionStop('error', 'Не удалось закрыть задачу', error.message);
}
