import { liveAssignees } from '../../../core/tasks/assignees/assigneeStates.ts';
import { finishTask } from '../../../core/tasks/workItems/workflow.ts';
import { passEvidenceGate } from './closingGates.ts';
import { finishWithMaterials } from './finishWithMaterials.ts';
import { readTaskNow } from './readTaskNow.ts';
import type { TaskActor } from './taskActor.ts';
import { newsOfFailure, type TaskNews } from './taskNews.ts';

export const FAIL_REASON_MAX = 200;

/** The person could not do their part of the task. */
export async function reportTaskFailure(taskId: string, reason: string, actor: TaskActor): Promise<TaskNews> {
  const { task, assignees } = await readTaskNow(taskId);
  const mine = assignees.find(({ userId }) => userId === actor.userId);
  // A report without an answer is repeated; the server knows it already.
  if (mine?.status !== 'accepted' || mine.outcome === 'done') {
    throw new Error('Отчитаться может только принявший исполнитель');
  }
  const report = { outcome: 'failed', reason } as const;
  const isLast = liveAssignees(assignees).every(({ userId, outcome }) => outcome || userId === actor.userId);
  if (isLast) {
    try {
      await passEvidenceGate(task, null);
    } catch (proofMissing) {
      // The reason counts all the same; the task stays open for its proof.
      await finishTask(task.id, { ...report, materials: null });
      throw proofMissing;
    }
  }
  return newsOfFailure(reason, await finishWithMaterials(task, report));
}
