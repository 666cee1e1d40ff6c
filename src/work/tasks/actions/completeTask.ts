import { isNetworkFailure } from '../../../core/errors/networkFailure.ts';
import { tx } from '../../../core/i18n/translate.ts';
import { type AssigneeState, isAggregateReady, liveAssignees } from '../../../core/tasks/assignees/assigneeStates.ts';
import { readTaskResourceLines } from '../../../core/tasks/description/resourceLines.ts';
import { movedLines } from '../../../core/tasks/materials/resourceLine.ts';
import type { Task } from '../../../core/tasks/taskTypes.ts';
import { advanceCardStatus, REVIEW_STATUS, reportAssigneeOutcome } from '../../../core/tasks/workItems/workflow.ts';
import { ActionStop } from './actionStop.ts';
import { passEvidenceGate, passPlanGates } from './closingGates.ts';
import { finalizeWithMaterials, saveActAndSummarize, writeMaterials } from './finalizeTask.ts';
import { readTaskNow } from './readTaskNow.ts';
import { announceFailure } from './reportFailure.ts';
import type { TaskActor } from './taskActor.ts';
import { announce, type TaskNews } from './taskNews.ts';

/** Closes the task, or keeps the person's own result while others still work on it. */
export async function completeTask(taskId: string, actor: TaskActor): Promise<TaskNews> {
  const { task, assignees } = await readTaskNow(taskId);
  await passPlanGates(task);
  const isReady = isAggregateReady(task.status, assignees);
  await passEvidenceGate(task, isReady ? null : actor.userId);

  const mine = assignees.find(({ userId }) => userId === actor.userId);
  return mine || isReady ? finishWithOthers(task, assignees, mine, actor) : closeAlone(task, actor);
}

/** Everybody on the task reports for himself; whoever is the last one closes it. */
async function finishWithOthers(
  task: Task,
  assignees: readonly AssigneeState[],
  mine: AssigneeState | undefined,
  actor: TaskActor,
): Promise<TaskNews> {
  const waitingFor = liveAssignees(assignees).filter(({ outcome }) => !outcome).length;
  if (waitingFor > 0) {
    if (mine?.outcome) throw new ActionStop('warning', 'Ваш ответ принят', tx('Ждём ещё {n}', { n: waitingFor }));
    const { remaining, needsFinalize } = await reportAssigneeOutcome(task.id, 'done');
    if (remaining > 0) return announceOwnResult(task, remaining, actor);
    if (!needsFinalize) throw new Error('Результат задачи не получен');
  }
  const { done, remaining } = await finalizeWithMaterials(task);
  if (done === 0) return announceFailure(task, mine?.outcomeNote ?? '', { done, remaining }, actor);
  const log = { action: 'completed', details: { outcome: 'done', remaining } };
  return announceClosing(task, actor, { noticeTitle: 'Задача завершена', log });
}

async function announceOwnResult(task: Task, remaining: number, actor: TaskActor): Promise<TaskNews> {
  await announce(task, actor, {
    line: tx('Результат по «{title}» сохранён. Ждём ещё {n}.', { title: task.title, n: remaining }),
    noticeTitle: 'Исполнитель отчитался',
    log: { action: 'reported', details: { outcome: 'done', remaining } },
  });
  return { title: tx('Ваш результат сохранён'), message: tx('Ждём ещё {n}', { n: remaining }), sound: 'save' };
}

/** A task that nobody was given, or that its host closes. */
async function closeAlone(task: Task, actor: TaskActor): Promise<TaskNews> {
  await writeMaterials(task, 'Склад');
  if ((await closeCard(task.id, actor.canEdit)) !== 'done') throw new Error('Результат задачи не получен');
  return announceClosing(task, actor, { noticeTitle: 'Задача выполнена' });
}

async function closeCard(taskId: string, canEdit: boolean): Promise<string | null> {
  try {
    const status = await advanceCardStatus('task', taskId, 'assignee_done');
    return status === REVIEW_STATUS ? await advanceCardStatus('task', taskId, 'host_done') : status;
  } catch (failure) {
    if (isNetworkFailure(failure)) throw failure;
    // There are backends that close a card only after its review.
    const status = await advanceCardStatus('task', taskId, 'solution');
    return canEdit ? advanceCardStatus('task', taskId, 'host_done') : status;
  }
}

async function announceClosing(
  task: Task,
  actor: TaskActor,
  announcement: Pick<Parameters<typeof announce>[2], 'noticeTitle' | 'log'>,
): Promise<TaskNews> {
  const lines = movedLines(readTaskResourceLines(task.title, task.description));
  const { summary, warning } = await saveActAndSummarize(task, lines);
  await announce(task, actor, { ...announcement, line: summary });
  return {
    title: tx(lines.length > 0 ? 'Завершено · ресурсы обновлены' : 'Задача завершена'),
    message: task.title,
    sound: 'complete',
    actWarning: warning,
  };
}
