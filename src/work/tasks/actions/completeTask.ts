/*
 * Closes a task by what the server holds now: it reads the task, passes the gates, sends the
 * report with the materials and turns the result into news for the user. The gates come before the
 * write, so a task they stop is left unchanged.
 */
import { tx } from '../../../core/i18n/translate.ts';
import { isAggregateReady, liveAssignees } from '../../../core/tasks/assignees/assigneeStates.ts';
import { ActionStop } from './actionStop.ts';
import { passEvidenceGate, passPlanGates } from './closingGates.ts';
import { finishWithMaterials } from './finishWithMaterials.ts';
import { readTaskNow } from './readTaskNow.ts';
import type { TaskActor } from './taskActor.ts';
import { newsOfClosing, newsOfFailure, newsOfReport, type TaskNews } from './taskNews.ts';

/** Closes the task, or keeps the person's own result while others still work on it. */
export async function completeTask(taskId: string, actor: TaskActor): Promise<TaskNews> {
  const { task, assignees } = await readTaskNow(taskId);
  await passPlanGates(task);
  // Once the task is ready to close as a whole, proof from anybody will do; until then it must be
  // the actor's own.
  await passEvidenceGate(task, isAggregateReady(task.status, assignees) ? null : actor.userId);

  const mine = assignees.find(({ userId }) => userId === actor.userId);
  // The actor counts here too until they answer. With two live assignees and no answers it is 2,
  // and the actor's «done» is sent; if the actor has answered and the other hasn't, it is 1 and
  // the call stops below.
  const waitingFor = liveAssignees(assignees).filter(({ outcome }) => !outcome).length;
  if (mine?.outcome && waitingFor > 0) {
    throw new ActionStop('warning', 'Ваш ответ принят', tx('Ждём ещё {n}', { n: waitingFor }));
  }
  // The outcome is null when the actor isn't an assignee or nobody is left to answer: there is no
  // personal result to add, only the task to close.
  const finished = await finishWithMaterials(task, { outcome: mine && waitingFor > 0 ? 'done' : null });
  if (!finished.closed) return newsOfReport(finished.remaining);
  return finished.state === 'failed'
    ? newsOfFailure(mine?.outcomeNote || task.title, finished)
    : newsOfClosing(task, finished);
}

/** The host closes what was handed in. */
export async function closeReviewedTask(taskId: string): Promise<string | null> {
  const { task } = await readTaskNow(taskId);
  return (await finishWithMaterials(task, { outcome: null })).status;
}
