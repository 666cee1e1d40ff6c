import { supabase } from '../../../core/backend/client.ts';
import { getLanguage } from '../../../core/i18n/language.ts';
import { tx } from '../../../core/i18n/translate.ts';
import { loadMovedMaterials } from '../../../core/tasks/materials/plannedMovements.ts';
import type { Task } from '../../../core/tasks/taskTypes.ts';
import { loadFormerColleagues } from '../../../core/workspace/members.ts';
import { type ActAssignee, generateCompletedWorkActPdf } from './completedWorkAct.ts';

/** Under which source the documents keep a task's completed-work act. */
export const taskSourceMessage = (taskId: string): string => `task:${taskId}`;

/** Also the database's words, when a task is reopened while its act is written. */
export const NOT_FINISHED = 'Задача ещё не завершена';

/** One that stands from an earlier end of the task doesn't count: it tells another result. */
export async function hasCompletedWorkAct(workspaceId: string, taskId: string): Promise<boolean> {
  const [stored, awaited] = await Promise.all([
    supabase
      .from('documents')
      .select('id')
      .eq('workspace_id', workspaceId)
      .eq('source_message', taskSourceMessage(taskId))
      .eq('is_archived', false)
      .limit(1),
    supabase.from('awaited_acts').select('task_id').eq('task_id', taskId),
  ]);
  if (stored.error) throw stored.error;
  if (awaited.error) throw awaited.error;
  return stored.data.length > 0 && awaited.data.length === 0;
}

/** Puts the act of a finished task into the documents, once for each time it was finished. Says whether this call did. */
export async function saveCompletedWorkAct({
  workspaceId,
  task,
}: {
  workspaceId: string;
  task: Pick<Task, 'id'>;
}): Promise<boolean> {
  if (!workspaceId.trim()) return false;

  // The act tells of the task as it stands on the server, not as a list showed it.
  const { data: finished, error } = await supabase
    .from('tasks')
    .select('id,title,description,status,updated_at')
    .eq('id', task.id)
    .eq('workspace_id', workspaceId)
    .single<Pick<Task, 'id' | 'title' | 'description' | 'status' | 'updated_at'>>();
  if (error) throw error;
  if (finished.status !== 'done') throw new Error(NOT_FINISHED);

  const [assignees, resources] = await Promise.all([
    loadActAssignees(workspaceId, task.id),
    loadMovedMaterials(task.id),
  ]);
  const act = { ...finished, completedAt: finished.updated_at, assignees, resources };
  const file = await generateCompletedWorkActPdf(act);
  const { data: saved, error: refusal } = await supabase.rpc('save_completed_task_act', {
    p_task_id: task.id,
    p_expected_updated_at: finished.updated_at,
    p_content: file.storedContent,
    p_file_size: file.blob.size,
    p_language: getLanguage(),
  });
  if (refusal) throw refusal;
  if (!saved?.id || typeof saved.created !== 'boolean') throw new Error('Сервер не подтвердил сохранение акта');
  return saved.created;
}

async function loadActAssignees(workspaceId: string, taskId: string): Promise<ActAssignee[]> {
  const { data, error } = await supabase
    .from('entity_assignees')
    .select('user_id,outcome,outcome_note')
    .eq('entity_type', 'task')
    .eq('entity_id', taskId)
    .eq('workspace_id', workspaceId)
    // Who declined the task has no part in the work.
    .neq('status', 'declined');
  if (error) throw error;
  const ids = data.map(({ user_id }) => user_id);
  const [people, former] = await Promise.all([
    supabase.from('profiles').select('id,full_name,nickname').in('id', ids),
    loadFormerColleagues(workspaceId),
  ]);
  // The act is made once: it must not forget who did the work.
  if (people.error) throw people.error;
  const names = new Map([
    ...former.map(({ id, full_name }) => [id, full_name] as const),
    ...people.data.map(({ id, full_name, nickname }) => [id, full_name || nickname] as const),
  ]);
  return data.map(({ user_id, outcome, outcome_note }) => ({
    name: names.get(user_id) || tx('Участник'),
    outcome,
    note: outcome_note,
  }));
}
