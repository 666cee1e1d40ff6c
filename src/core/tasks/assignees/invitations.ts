import { supabase } from '../../backend/client.ts';
import { inSlices } from '../../records/idSlices.ts';
import { fetchAllPages } from '../../records/pagedReads.ts';
import type { Task } from '../taskTypes.ts';

export interface PendingAssignment {
  entity_id: string;
  user_id: string;
}

/** The assignments of a space that nobody has answered yet; with `userId`, those of one person. */
export function loadPendingAssignments(workspaceId: string, userId?: string): Promise<PendingAssignment[]> {
  return fetchAllPages<PendingAssignment>((first, last) => {
    const query = supabase
      .from('entity_assignees')
      .select('entity_id,user_id')
      .eq('workspace_id', workspaceId)
      .eq('entity_type', 'task')
      .eq('status', 'pending');
    return (userId ? query.eq('user_id', userId) : query).order('entity_id').order('user_id').range(first, last);
  });
}

/** The open tasks that wait for a person's answer, as many as one request can name. */
export async function loadInvitedTasks(workspaceId: string, userId: string, most: number): Promise<Task[]> {
  const [asked] = inSlices(await loadPendingAssignments(workspaceId, userId));
  if (!asked) return [];
  const { data, error } = await supabase
    .from('tasks')
    .select('*')
    .in(
      'id',
      asked.map(({ entity_id }) => entity_id),
    )
    .eq('is_archived', false)
    .not('status', 'in', '(done,blocked)')
    .order('id')
    .limit(most)
    .overrideTypes<Task[], { merge: false }>();
  if (error) throw error;
  return data;
}
