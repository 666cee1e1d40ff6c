import { isSameValue } from '../../../core/records/sameValue.ts';
import type { CardEdit } from '../../../core/records/useCardForm.ts';
import type { ChecklistItem, Task } from '../../../core/tasks/taskTypes.ts';
import type { TaskForm } from './taskForm.ts';

/** What an edit is saved against. */
export interface AssignedTask {
  task: Task;
  assigneeIds: readonly string[];
}

/**
 * People tick the steps of a task while its host edits it. A tick is no edit of the card and must not end the host's:
 * the form takes it over and is saved against the newer row. Null when anything else has changed, which stays a
 * conflict.
 */
export function followTicks(
  { form, baseline }: CardEdit<AssignedTask, TaskForm>,
  { task }: AssignedTask,
): CardEdit<AssignedTask, TaskForm> | null {
  const before = baseline.task;
  const hasPeople = baseline.assigneeIds.length > 0;
  if (!isSameValue(withoutTicks(before, hasPeople), withoutTicks(task, hasPeople))) return null;

  const isTicked = (items: ChecklistItem[] | null, id: string) => items?.find((item) => item.id === id)?.done;
  const checklist = form.checklist.map((item) => {
    const done = isTicked(task.checklist, item.id);
    return done === undefined || done === isTicked(before.checklist, item.id) ? item : { ...item, done };
  });
  const status = form.status === before.status ? task.status : form.status;
  return { form: { ...form, checklist, status }, baseline: { ...baseline, task } };
}

/** The answers of a task's people move its status and its first person, but not its version. */
function withoutTicks({ updated_at: _, checklist, status, assignee_id, ...task }: Task, hasPeople: boolean) {
  const steps = (checklist ?? []).map(({ id, text }) => ({ id, text }));
  return { ...task, steps, answers: hasPeople ? null : { status, assignee_id } };
}
