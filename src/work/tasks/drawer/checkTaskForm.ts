/*
 * Checks a task form before it is saved and returns the first message that applies, or null.
 * People are checked first, then materials and linked tasks, and the plan itself is left to
 * `validateTaskPlan`. References that the stored task already has, given as `known`, pass even if
 * they could not be chosen today.
 */
import type { ResourceLine } from '../../../core/tasks/materials/resourceLine.ts';
import type { Task } from '../../../core/tasks/taskTypes.ts';
import { validateTaskPlan } from '../../../core/tasks/workItems/taskPlan.ts';
import { type TaskForm, typedHours } from './taskForm.ts';

type CheckedFields = Pick<
  TaskForm,
  'dueDate' | 'assigneeIds' | 'resLines' | 'checklist' | 'repeat' | 'dependencies' | 'hours'
>;

/** What a task may refer to. */
export interface TaskSurroundings {
  workspaceId: string;
  tasks: readonly Task[];
  assets: readonly { id: string }[];
  peopleOptions: readonly { id: string }[];
  /**
   * Without this right no new person passes, though the ones in `known` still do.
   */
  canAssign: boolean;
}

/** What a stored task refers to already; nobody is asked to clear up what they did not touch. */
export interface KnownReferences {
  resLines: readonly ResourceLine[];
  dependencies: readonly string[];
  assigneeIds: readonly string[];
}

/** The first thing that keeps a task from being saved; null when there is none. */
export function checkTaskForm(
  taskId: string,
  form: CheckedFields,
  around: TaskSurroundings,
  known?: KnownReferences,
): string | null {
  // Each id needs just one of the two grounds. An empty list passes, since `every` is true for it.
  const isAssignable = (id: string) =>
    known?.assigneeIds.includes(id) || (around.canAssign && around.peopleOptions.some((person) => person.id === id));
  if (!form.assigneeIds.every(isAssignable)) return 'Выберите участников этого пространства';

  // Zero, negative numbers and NaN all fail this comparison.
  if (!form.resLines.every(({ qty }) => qty > 0)) return 'Укажите количество каждого материала';
  // Lines with an asset id are matched by that id. Lines without one are matched by name: if the
  // stored task has such a line called «Кабель», another «Кабель» without an id passes, while
  // «Труба» without an id is refused.
  const isInStock = ({ assetId, assetName }: ResourceLine) =>
    known?.resLines.some((line) => line.assetId === assetId && (assetId || line.assetName === assetName)) ||
    around.assets.some(({ id }) => id === assetId);
  if (!form.resLines.every(isInStock)) {
    return known
      ? 'Выберите позицию этого пространства'
      : 'Выбранная позиция недоступна в этом пространстве. Выберите её заново.';
  }

  // A new link must point to a task of the same workspace that is in the given list.
  const isHere = (id: string) =>
    known?.dependencies.includes(id) ||
    around.tasks.some((task) => task.id === id && task.workspace_id === around.workspaceId);
  if (!form.dependencies.every(isHere)) return 'Связанная задача недоступна в этом пространстве.';

  // An empty due date becomes null here, and the typed hours are parsed, because the plan is
  // checked in the shape of a task row.
  return validateTaskPlan({
    id: taskId,
    due_date: form.dueDate || null,
    checklist: form.checklist,
    repeat_rule: form.repeat,
    depends_on: form.dependencies,
    estimated_hours: typedHours(form.hours),
  });
}
