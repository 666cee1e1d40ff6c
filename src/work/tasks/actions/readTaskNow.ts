import { supabase } from '../../../core/backend/client.ts';
import { isBrowserOffline } from '../../../core/offline/connectivity.ts';
import type { AssigneeState } from '../../../core/tasks/assignees/assigneeStates.ts';
import { loadTaskAssignees } from '../../../core/tasks/assignees/assignmentMap.ts';
import type { Task } from '../../../core/tasks/taskTypes.ts';
import { isClosedTaskStatus } from '../../../core/tasks/workItems/workflow.ts';

/**
 * The task and its people as they are on the server. A task is closed by what holds there, not by what the list showed;
 * and without a connection nothing of its closing may begin.
 */
export async function readTaskNow(taskId: string): Promise<{ task: Task; assignees: readonly AssigneeState[] }> {
  if (isBrowserOffline()) throw new Error('Закрыть задачу можно, когда появится интернет. Она остаётся открытой.');
  const { data: task, error } = await supabase
    .from('tasks')
    .select('*')
    .eq('id', taskId)
    .maybeSingle()
    .overrideTypes<Task, { merge: false }>();
  if (error) throw error;
  if (!task) throw new Error('Задача ещё не отправлена или уже удалена. Обновите список.');
  if (task.is_archived) throw new Error('Задача в корзине.');
  if (isClosedTaskStatus(task.status)) throw new Error('Задача уже закрыта.');
  return { task, assignees: await loadTaskAssignees(task) };
}
