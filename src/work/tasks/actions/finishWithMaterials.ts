import { describeError } from '../../../core/errors/describeError.ts';
import { withTabLock } from '../../../core/offline/tabLock.ts';
import { planTaskMaterials } from '../../../core/tasks/materials/plannedMovements.ts';
import type { Task } from '../../../core/tasks/taskTypes.ts';
import { finishTask, type OutcomeProgress, type TaskReport } from '../../../core/tasks/workItems/workflow.ts';
import { NOT_FINISHED, saveCompletedWorkAct } from '../act/saveCompletedWorkAct.ts';
import { ActionStop } from './actionStop.ts';

export interface FinishedTask extends OutcomeProgress {
  /** The act of a closed task is made after it, which takes seconds. Gives why it could not be made. */
  actTrouble?: Promise<string | undefined>;
}

/** Keeps the person's report, and closes the task with its materials once nobody else is waited for. */
export async function finishWithMaterials(
  task: Task,
  report: Pick<TaskReport, 'outcome' | 'reason'>,
): Promise<FinishedTask> {
  const { movements, question } = await planTaskMaterials(task);
  const progress = await finishTask(task.id, { ...report, materials: movements });
  if (progress.refusal) throw new ActionStop('error', 'Ресурсы не обновлены', question ?? progress.refusal);
  return { ...progress, actTrouble: progress.status === 'done' ? makeAct(task) : undefined };
}

/** A task without its act is closed all the same; the next device that opens makes it. */
const makeAct = (task: Task): Promise<string | undefined> =>
  withTabLock('doroz-acts', () => saveCompletedWorkAct({ workspaceId: task.workspace_id, task })).then(
    () => undefined,
    // Whoever has reopened the task meanwhile misses no act.
    (failure) => (failure?.message === NOT_FINISHED ? undefined : describeError(failure)),
  );
