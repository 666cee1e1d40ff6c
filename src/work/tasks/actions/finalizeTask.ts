import { describeError } from '../../../core/errors/describeError.ts';
import { completionSummaryText } from '../../../core/tasks/materials/completionSummary.ts';
import type { ResourceLine } from '../../../core/tasks/materials/resourceLine.ts';
import { writeTaskMaterials } from '../../../core/tasks/materials/writeMaterials.ts';
import type { Task } from '../../../core/tasks/taskTypes.ts';
import { finalizeTaskOutcome, type OutcomeProgress } from '../../../core/tasks/workItems/workflow.ts';
import { saveCompletedWorkAct } from '../act/saveCompletedWorkAct.ts';
import { ActionStop } from './actionStop.ts';

/** Goods move before the task is closed: a task that is closed has changed the stock. */
export async function writeMaterials(task: Task, refusalTitle: string): Promise<void> {
  const refusal = await writeTaskMaterials({ workspaceId: task.workspace_id, task });
  if (refusal) throw new ActionStop('error', refusalTitle, refusal);
}

/** Closes a task on which everybody has reported. */
export async function finalizeWithMaterials(task: Task): Promise<OutcomeProgress> {
  await writeMaterials(task, 'Ресурсы не обновлены');
  const progress = await finalizeTaskOutcome(task.id);
  if (!progress.closed) throw new Error('Результат задачи не получен');
  return progress;
}

/** The closed task gets its act; without one it is closed all the same, and the warning says why. */
export async function saveActAndSummarize(
  task: Task,
  lines: readonly ResourceLine[],
): Promise<{ summary: string; warning?: string }> {
  try {
    const isCreated = await saveCompletedWorkAct({ workspaceId: task.workspace_id, task });
    return { summary: completionSummaryText(lines, isCreated) };
  } catch (failure) {
    return { summary: completionSummaryText(lines, false), warning: describeError(failure) };
  }
}
