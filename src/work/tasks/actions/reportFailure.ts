import { tx } from '../../../core/i18n/translate.ts';
import type { Task } from '../../../core/tasks/taskTypes.ts';
import { postUnresolvedReason } from '../../../core/tasks/workItems/cardNotes.ts';
import { type OutcomeProgress, reportAssigneeOutcome } from '../../../core/tasks/workItems/workflow.ts';
import { passEvidenceGate } from './closingGates.ts';
import { finalizeWithMaterials } from './finalizeTask.ts';
import { readTaskNow } from './readTaskNow.ts';
import type { TaskActor } from './taskActor.ts';
import { announce, type TaskNews } from './taskNews.ts';

export const FAIL_REASON_MAX = 200;

/** The person could not do his part of the task. */
export async function reportTaskFailure(taskId: string, reason: string, actor: TaskActor): Promise<TaskNews> {
  const { task, assignees } = await readTaskNow(taskId);
  const mine = assignees.find(({ userId }) => userId === actor.userId);
  // A report without an answer is repeated; the server knows it already.
  if (mine?.status !== 'accepted' || mine.outcome === 'done') {
    throw new Error('Отчитаться может только принявший исполнитель');
  }
  let progress = await reportAssigneeOutcome(task.id, 'failed', reason);
  await postUnresolvedReason({
    workspaceId: actor.workspaceId,
    taskId: task.id,
    userId: actor.userId,
    authorName: actor.name,
    title: task.title,
    reason,
  });
  if (progress.needsFinalize) {
    await passEvidenceGate(task, null);
    progress = await finalizeWithMaterials(task);
  }
  return announceFailure(task, reason, progress, actor);
}

export async function announceFailure(
  { title, ...task }: Task,
  reason: string,
  { remaining, done }: Pick<OutcomeProgress, 'remaining' | 'done'>,
  actor: TaskActor,
): Promise<TaskNews> {
  const isWaiting = remaining > 0;
  const { line, noticeTitle } = isWaiting
    ? {
        line: tx('Не получилось выполнить «{title}»: {reason}. Ждём ещё {n}.', { title, reason, n: remaining }),
        noticeTitle: 'Исполнитель не справился',
      }
    : done > 0
      ? {
          line: tx('По «{title}» все отчитались; задача завершена. Причина: {reason}', { title, reason }),
          noticeTitle: 'Все отчитались по задаче',
        }
      : { line: tx('«{title}» не выполнена: {reason}', { title, reason }), noticeTitle: 'Задача не выполнена' };
  const log = { action: 'unresolved', details: { reason, remaining } };
  await announce({ title, ...task }, actor, { line, noticeTitle, log });
  return isWaiting
    ? { title: tx('Причина сохранена'), message: tx('Ждём ещё {n}', { n: remaining }), sound: 'save' }
    : { title: tx('Все отчитались'), message: reason, sound: 'save' };
}
