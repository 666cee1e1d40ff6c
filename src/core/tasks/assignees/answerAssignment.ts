import { logActivity } from '../../activity/logActivity.ts';
import { tx } from '../../i18n/translate.ts';
import { postTaskAssistantLine } from '../assistantLines.ts';
import type { Task } from '../taskTypes.ts';
import { respondToAssignment, vudoEntityNotificationsRead } from './assigneeProcedures.ts';

/** The signed-in person takes a task or declines it, and those who gave it hear of it. */
export async function answerAssignment(
  task: Pick<Task, 'id' | 'title' | 'workspace_id'>,
  accept: boolean,
  people: { userId: string; hostId: string | null | undefined },
): Promise<void> {
  const { error } = await respondToAssignment('task', task.id, accept);
  if (error) throw error;
  await vudoEntityNotificationsRead(task.id);
  if (!accept) return;
  postTaskAssistantLine({
    workspaceId: task.workspace_id,
    actorId: people.userId,
    hostId: people.hostId,
    taskId: task.id,
    line: tx('Принял «{title}». Склад не трогала.', { title: task.title }),
  });
  void logActivity('task', 'accepted', task.id, task.title);
}
