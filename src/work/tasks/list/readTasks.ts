import { supabase } from '../../../core/backend/client.ts';
import { type CardTable, readCardRows } from '../../../core/records/readCardRows.ts';
import { loadAssignmentMap } from '../../../core/tasks/assignees/assignmentMap.ts';
import type { ReadTasks } from '../../../core/tasks/tasksOnDevice.ts';
import type { Task } from '../../../core/tasks/taskTypes.ts';

const TASKS: CardTable<Task> = {
  table: 'tasks',
  // An answer of a task's people moves only the last two.
  version: ['updated_at', 'status', 'assignee_id'],
  order: ['id'],
  pageSize: 500,
};

export const readTasks = (workspaceId: string, isArchived: boolean, known: readonly Task[]) =>
  readCardRows(TASKS, workspaceId, isArchived, known);

/** They fill a screen several times, and arrive in one short answer. */
export const NEWEST_TASKS = 40;

/** The newest of the open tasks, with their people. */
export async function readNewestTasks(workspaceId: string): Promise<ReadTasks> {
  const { data, error } = await supabase
    .from('tasks')
    .select('*')
    .eq('workspace_id', workspaceId)
    .eq('is_archived', false)
    .not('status', 'in', '(done,blocked)')
    .order('created_at', { ascending: false })
    .limit(NEWEST_TASKS)
    .returns<Task[]>();
  if (error) throw new Error(error.message);
  const ids = data.map(({ id }) => id);
  return { tasks: data, assignments: ids.length > 0 ? await loadAssignmentMap(workspaceId, 'task', ids) : new Map() };
}
