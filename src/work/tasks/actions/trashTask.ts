import { logActivity } from '../../../core/activity/logActivity.ts';
import { supabase } from '../../../core/backend/client.ts';
import { cancelQueuedMutation, findHoldMarker } from '../../../core/offline/heldEdits.ts';
import { guardedCardUpdate } from '../../../core/records/guardedCard.ts';
import { vudoEntityNotificationsRead } from '../../../core/tasks/assignees/assigneeProcedures.ts';
import type { Task } from '../../../core/tasks/taskTypes.ts';
import { discardOverlayRow, mergeWithWorkOverlay, removeOverlayRows } from '../../../core/tasks/workItems/overlay.ts';

export async function moveTaskToTrash(task: Task): Promise<void> {
  try {
    await guardedCardUpdate(supabase, 'tasks', task, { is_archived: true });
  } catch (failure) {
    // A task that never reached the server has no trash: it is taken back.
    if (!(await isOnlyHere(task))) throw failure;
    return discardOverlayRow('tasks', task.workspace_id, task.id);
  }
  await removeOverlayRows('tasks', task.workspace_id, [task.id]);
  const heldEntry = findHoldMarker(task.description);
  if (heldEntry) await cancelQueuedMutation(heldEntry);
  await vudoEntityNotificationsRead(task.id);
  await logActivity('task', 'deleted', task.id, task.title);
}

export async function restoreTask(task: Task): Promise<void> {
  await guardedCardUpdate(supabase, 'tasks', task, { is_archived: false });
}

async function isOnlyHere({ id, workspace_id }: Task): Promise<boolean> {
  const own = await mergeWithWorkOverlay<Task>('tasks', workspace_id, []);
  return own.some((task) => task.id === id);
}
