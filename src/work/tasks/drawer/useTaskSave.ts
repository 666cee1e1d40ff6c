/*
 * Turns the edited form into server writes, first the changed fields, then the list of assignees.
 * A check runs ahead of both and stops the save with a toast if the form can't go through. Once
 * something is stored, the editor moves on to the new row through edit.continueFrom, the parent
 * gets the row by onUpdate, and onChanged follows. The caller receives the saved row, or null if
 * the save did not complete.
 */
import { describeError } from '../../../core/errors/describeError.ts';
import { tx } from '../../../core/i18n/translate.ts';
import { isBrowserOffline } from '../../../core/offline/connectivity.ts';
import { CardConflictError } from '../../../core/records/cardConflict.ts';
import { NOT_SENT_OFFLINE } from '../../../core/records/guardedCard.ts';
import { setEntityAssignees } from '../../../core/tasks/assignees/assigneeProcedures.ts';
import { sameIdSet } from '../../../core/tasks/assignees/assigneeStates.ts';
import { firstRouteError } from '../../../core/tasks/materials/materialRows.ts';
import { stockLines } from '../../../core/tasks/materials/resourceLine.ts';
import type { Task } from '../../../core/tasks/taskTypes.ts';
import type { NamedAsset } from '../../../core/warehouse/findAssets.ts';
import { useAction } from '../../../ui/controls/useAction.ts';
import { useToast } from '../../../ui/toast/useToast.ts';
import { checkTaskForm } from './checkTaskForm.ts';
import { saveTaskPatch } from './saveTask.ts';
import type { TaskDrawerProps } from './taskDrawerProps.ts';
import { formOfTask, taskPatch } from './taskForm.ts';
import type { TaskFormState } from './useTaskForm.ts';

/** Saves the editor. Whatever keeps a part from being saved is told, and the form stays as it is. */
export function useTaskSave(props: TaskDrawerProps, edit: TaskFormState, assets: readonly NamedAsset[]) {
  const { task, tasks, peopleOptions, canAssign, initialAssigneeIds, onChanged, onUpdate } = props;
  const toast = useToast();
  const { isBusy: isSaving, run } = useAction();

  /** Why the form can't be saved as it stands. */
  const findProblem = (): [title: string, detail?: string] | null => {
    const { form, baseline, assignmentBase } = edit;
    if (!form.title.trim()) return [tx('Укажите название задачи')];
    // Being offline matters for a changed form; an untouched one has nothing to send and goes on.
    if (edit.isChanged && isBrowserOffline()) return [tx('Не удалось сохранить задачу'), tx(NOT_SENT_OFFLINE)];
    const question = firstRouteError(stockLines(form.resLines, assets));
    if (question) return [tx('Уточните маршрут ресурса'), question];

    const around = { workspaceId: task.workspace_id, tasks, assets, peopleOptions, canAssign };
    // The baseline read as a form, so that the check has the state before editing beside what was
    // typed.
    const known = formOfTask(baseline, assignmentBase);
    const fault = checkTaskForm(task.id, form, around, known);
    if (fault) return [tx('Не удалось сохранить задачу'), tx(fault)];
    // With a base of [a], a form of [a, b] and a task that now has [c], both sides have moved and
    // the save is refused. If the task still has [a], the new choice goes through.
    const isReassigned = !sameIdSet(form.assigneeIds, assignmentBase);
    // Somebody else has chosen other people since.
    if (isReassigned && !sameIdSet(initialAssigneeIds, assignmentBase)) {
      return [tx('Не удалось сохранить задачу'), describeError(new CardConflictError())];
    }
    return null;
  };

  /** The stored row, or null when something was refused. */
  const store = async (): Promise<Task | null> => {
    const { form, baseline, assignmentBase } = edit;
    const patch = taskPatch(form, baseline);
    const isPatched = Object.keys(patch).length > 0;
    // The live task may have been saved elsewhere since the baseline was taken. When no field is
    // patched, the later of the two rows goes on, so a change of people alone doesn't bring back
    // an older row.
    const newest = task.updated_at > baseline.updated_at ? task : baseline;
    const row = isPatched ? await saveTaskPatch(baseline, patch, tasks) : newest;

    if (!sameIdSet(form.assigneeIds, assignmentBase)) {
      const { error } = await setEntityAssignees('task', task.id, form.assigneeIds);
      if (error) {
        // Changed fields are stored by now, so the baseline moves to the new row while the
        // assignee base stays at the old people. The chosen ones remain in the form, still differ
        // from that base, and are sent again by the next save.
        edit.continueFrom(row, assignmentBase, form.assigneeIds);
        onUpdate(row);
        onChanged();
        toast.error(tx('Не удалось назначить исполнителей'), describeError(error));
        return null;
      }
    }
    // The row dates from before the people were written, so its assignee_id is set by hand to the
    // first one chosen: [a, b] gives a, an empty list gives null.
    const saved = { ...row, assignee_id: form.assigneeIds[0] ?? null };
    edit.continueFrom(saved, form.assigneeIds);
    onUpdate(saved);
    onChanged();
    return saved;
  };

  const save = async (): Promise<Task | null> => {
    const problem = findProblem();
    if (problem) {
      toast.error(...problem);
      return null;
    }
    // An undefined result of run becomes null, which leaves callers a single value for a save that
    // didn't happen.
    return (await run(tx('Не удалось сохранить задачу'), store)) ?? null;
  };
  return { isSaving, save };
}
