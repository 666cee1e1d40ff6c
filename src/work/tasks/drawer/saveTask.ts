import { logActivity } from '../../../core/activity/logActivity.ts';
import { supabase } from '../../../core/backend/client.ts';
import { resendQueuedRow } from '../../../core/offline/unsentRows.ts';
import { guardedCardUpdate } from '../../../core/records/guardedCard.ts';
import type { Task } from '../../../core/tasks/taskTypes.ts';
import { currentTime } from '../../../core/time/currentTime.ts';
import { taskChanges } from './taskChanges.ts';
import { formOfTask } from './taskForm.ts';

/**
 * Stores what an edit has changed, if the task is still as it was when the edit began. One that the server does not have
 * yet goes there so.
 */
export async function saveTaskPatch(baseline: Task, patch: Partial<Task>, tasks: readonly Task[]): Promise<Task> {
  const changes = { ...patch, updated_at: currentTime().toISOString() };
  const row = (await resendQueuedRow(baseline.id, changes))
    ? { ...baseline, ...changes }
    : await guardedCardUpdate(supabase, 'tasks', baseline, changes);
  void logChanges(baseline, row, tasks);
  return row;
}

async function logChanges(baseline: Task, saved: Task, tasks: readonly Task[]): Promise<void> {
  for (const change of taskChanges(formOfTask(baseline, []), formOfTask(saved, []), tasks)) {
    await logActivity('task', 'updated', baseline.id, baseline.title, { ...change });
  }
}
