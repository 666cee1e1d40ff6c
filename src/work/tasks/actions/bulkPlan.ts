/*
 * Sends one due date and priority for many tasks to the server in a single call, along with the
 * version of each task that the user saw.
 */
import { supabase } from '../../../core/backend/client.ts';
import type { Task } from '../../../core/tasks/taskTypes.ts';
import type { TaskPriority } from '../../../core/tasks/taskVocabulary.ts';

export const BULK_SELECTION_MAX = 100;

export interface BulkPlan {
  /** Empty for no due date. */
  due: string;
  priority: TaskPriority;
}

/** One due date and priority for many tasks: all of them change, or none. */
export async function applyBulkPlan(
  workspaceId: string,
  selectedIds: readonly string[],
  rows: readonly Task[],
  { due, priority }: BulkPlan,
): Promise<void> {
  // A selected id without a row has no version to send, so the whole call stops here, before any
  // request.
  const versions = selectedIds.map((id) => {
    const row = rows.find((task) => task.id === id);
    if (!row) throw new Error('Обновите выбор задач');
    return { id, updated_at: row.updated_at };
  });
  const { data, error } = await supabase.rpc('bulk_plan_tasks', {
    p_workspace_id: workspaceId,
    p_tasks: versions,
    p_due: due || null,
    p_priority: priority,
  });
  if (error) throw error;
  // The answer must equal the number of ids: 3 selected and 2 confirmed is an error.
  if (data !== selectedIds.length) throw new Error('Сервер не подтвердил все изменения');
}
