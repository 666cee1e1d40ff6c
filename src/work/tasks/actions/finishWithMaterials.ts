import { describeError } from '../../../core/errors/describeError.ts';
import { planTaskMaterials } from '../../../core/tasks/materials/plannedMovements.ts';
import type { Task } from '../../../core/tasks/taskTypes.ts';
import { finishTask, type OutcomeProgress, type TaskReport } from '../../../core/tasks/workItems/workflow.ts';
import { saveCompletedWorkAct } from '../act/saveCompletedWorkAct.ts';
import { ActionStop } from './actionStop.ts';

export interface FinishedTask extends OutcomeProgress {
  /** The act of the closed task could not be made. */
  actWarning?: string;
}

/** Keeps the person's report, and closes the task with its materials and its act once nobody else is waited for. */
export async function finishWithMaterials(
  task: Task,
  report: Pick<TaskReport, 'outcome' | 'reason'>,
): Promise<FinishedTask> {
  const { movements, question } = await planTaskMaterials(task);
  const progress = await finishTask(task.id, { ...report, materials: movements });
  if (progress.refusal) throw new ActionStop('error', 'Ресурсы не обновлены', question ?? progress.refusal);
  const actWarning = progress.status === 'done' ? await makeAct(task) : undefined;
  return { ...progress, actWarning };
}

/** A task without its act is closed all the same; the next device that opens makes it. */
const makeAct = (task: Task): Promise<string | undefined> =>
  saveCompletedWorkAct({ workspaceId: task.workspace_id, task }).then(() => undefined, describeError);
