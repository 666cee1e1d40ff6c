/*
 * Reads the activity log of a task from the backend and hands it out through a keyed loader. The
 * loader is also told of the task's own row and its assignee rows, filtered to this task, as
 * places where a change matters to the history.
 */
import type { ActivityLogEntry } from '../../../core/activity/describeActivity.ts';
import { supabase } from '../../../core/backend/client.ts';
import { useLoader } from '../../../core/live/useLoader.ts';

const ENTRIES_MAX = 50;

/** What was done to a task, the newest first; null until it was read once. */
export function useTaskHistory(taskId: string): readonly ActivityLogEntry[] | null {
  const { data = [], isLoading } = useLoader({
    key: `task-card-${taskId}`,
    read: () => readHistory(taskId),
    tables: [
      { table: 'activity_log', filter: `entity_id=eq.${taskId}` },
      { table: 'tasks', filter: `id=eq.${taskId}` },
      { table: 'entity_assignees', filter: `entity_id=eq.${taskId}` },
    ],
  });
  // A task without entries gives an empty list here, so null stands for loading alone.
  return isLoading ? null : data;
}

async function readHistory(taskId: string): Promise<ActivityLogEntry[]> {
  const { data, error } = await supabase
    .from('activity_log')
    .select('*')
    .eq('entity_type', 'task')
    .eq('entity_id', taskId)
    .order('created_at', { ascending: false })
    .limit(ENTRIES_MAX)
    .returns<ActivityLogEntry[]>();
  // The client returns a refusal as a value; thrown here, it makes the loader's read fail instead
  // of passing for data.
  if (error) throw new Error(error.message);
  return data;
}
