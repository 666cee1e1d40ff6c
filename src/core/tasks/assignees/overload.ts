import { supabase } from '../../backend/client.ts';
import { legacyAssigneeIds } from './assigneeStates.ts';
import { loadAssigneeIdsByEntity } from './assignmentMap.ts';

/** How many open urgent tasks are too many for one person. */
const OVERLOAD_THRESHOLD = 3;
const TASKS_MAX = 60;

/** The people of a space who should not be given another urgent task. */
export async function loadOverloadedAssignees(workspaceId: string): Promise<string[]> {
  const { data } = await supabase
    .from('tasks')
    .select('id,assignee_id')
    .eq('workspace_id', workspaceId)
    .eq('is_archived', false)
    .neq('status', 'done')
    .in('priority', ['critical', 'high'])
    .limit(TASKS_MAX);
  if (!data?.length) return [];

  const assignees = await loadAssigneeIdsByEntity(workspaceId, 'task');
  const counts = new Map<string, number>();
  for (const task of data) {
    for (const id of legacyAssigneeIds(task.id, assignees, task.assignee_id)) counts.set(id, (counts.get(id) ?? 0) + 1);
  }
  return [...counts].filter(([, count]) => count >= OVERLOAD_THRESHOLD).map(([id]) => id);
}
