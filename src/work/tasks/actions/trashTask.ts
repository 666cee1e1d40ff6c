/*
 * Moves a task to the trash, brings it back, or drops it when it exists only on this device.
 * moveTaskToTrash first finds out which of these copies it deals with, then archives the server's
 * row, and only after that clears what hangs on it: overlay, held entry, notifications.
 * restoreTask needs just the guarded update.
 */
import { logActivity } from '../../../core/activity/logActivity.ts';
import { answerOf } from '../../../core/backend/answerOf.ts';
import { supabase } from '../../../core/backend/client.ts';
import { isBrowserOffline } from '../../../core/offline/connectivity.ts';
import { cancelQueuedMutation, findHoldMarker } from '../../../core/offline/heldEdits.ts';
import { withdrawQueuedRow } from '../../../core/offline/unsentRows.ts';
import { guardedCardUpdate } from '../../../core/records/guardedCard.ts';
import { vudoEntityNotificationsRead } from '../../../core/tasks/assignees/assigneeProcedures.ts';
import type { Task } from '../../../core/tasks/taskTypes.ts';
import { discardOverlayRow, mergeWithWorkOverlay, removeOverlayRows } from '../../../core/tasks/workItems/overlay.ts';

export async function moveTaskToTrash(task: Task): Promise<void> {
  // The withdrawal comes first, as it settles whether the row can still be sent. If it fails,
  // asStored gives the version to guard with, or undefined when the server has no such row.
  const stored = (await withdrawQueuedRow(task.id)) ? undefined : await asStored(task);
  // A task that never reached the server has no trash: it is taken back.
  if (!stored) return discardOverlayRow('tasks', task.workspace_id, task.id);
  await guardedCardUpdate(supabase, 'tasks', stored, { is_archived: true });
  // Follows the update, so that a failed update leaves the local copy standing.
  await removeOverlayRows('tasks', task.workspace_id, [task.id]);
  const heldEntry = findHoldMarker(task.description);
  if (heldEntry) await cancelQueuedMutation(heldEntry);
  await vudoEntityNotificationsRead(task.id);
  await logActivity('task', 'deleted', task.id, task.title);
}

export async function restoreTask(task: Task): Promise<void> {
  await guardedCardUpdate(supabase, 'tasks', task, { is_archived: false });
}

/** What this device has written itself may be there by now, in a version that it has not read yet. */
async function asStored(task: Task): Promise<Task | undefined> {
  const own = await mergeWithWorkOverlay<Task>('tasks', task.workspace_id, []);
  // Offline, or without a row of its own in the overlay, the given version is used.
  if (isBrowserOffline() || !own.some(({ id }) => id === task.id)) return task;
  const [stored] = await answerOf(supabase.from('tasks').select('*').eq('id', task.id).returns<Task[]>());
  return stored;
}
