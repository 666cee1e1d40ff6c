import { logActivity } from '../../../core/activity/logActivity.ts';
import { supabase } from '../../../core/backend/client.ts';
import { guardedCardUpdate } from '../../../core/records/guardedCard.ts';
import type { Task } from '../../../core/tasks/taskTypes.ts';
import { taskChanges } from './taskChanges.ts';
import { formOfTask } from './taskForm.ts';

/** Stores what an edit has changed, if the task is still as it was when the edit began. */
export async function saveTaskPatch(baseline: Task, patch: Partial<Task>, tasks: readonly Task[]): Promise<Task> {
  const now = new Date().toISOString();
  const row = await guardedCardUpdate(supabase, 'tasks', baseline, { ...patch, updated_at: now });
  void logChanges(baseline, row, tasks);
  return row;
}

async function logChanges(baseline: Task, saved: Task, tasks: readonly Task[]): Promise<void> {
  for (const change of taskChanges(formOfTask(baseline, []), formOfTask(saved, []), tasks)) {
    await logActivity('task', 'updated', baseline.id, baseline.title, { ...change });
  }
}
