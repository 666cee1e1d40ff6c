import { useMemo } from 'react';
import { cardDraftKey } from '../../../core/records/cardDraft.ts';
import { useCardForm } from '../../../core/records/useCardForm.ts';
import { sameIdSet } from '../../../core/tasks/assignees/assigneeStates.ts';
import type { Task } from '../../../core/tasks/taskTypes.ts';
import { type AssignedTask, followTicks } from './followTicks.ts';
import type { TaskDrawerProps } from './taskDrawerProps.ts';
import { formOfTask, type TaskForm, taskPatch } from './taskForm.ts';

export type TaskFormState = ReturnType<typeof useTaskForm>;

/** The editor's fields. While nothing is changed they follow the task; what is typed survives a reload. */
export function useTaskForm(props: TaskDrawerProps) {
  const { task, initialAssigneeIds, currentUserId, canEdit } = props;
  const card = useMemo(() => ({ task, assigneeIds: initialAssigneeIds }), [task, initialAssigneeIds]);
  const draftKey = cardDraftKey(currentUserId, task.workspace_id, 'task', task.id);
  const edit = useCardForm<AssignedTask, TaskForm>({
    card,
    draftKey,
    formOf,
    isChanged,
    canEdit,
    follow: followTicks,
  });
  const stored = useMemo(() => formOf(card), [card]);

  return {
    ...edit,
    /** The task as it is now, read like a form. */
    stored,
    baseline: edit.baseline.task,
    assignmentBase: edit.baseline.assigneeIds,
    /** The edit goes on from a saved row; people whom the server did not take yet stay chosen. */
    continueFrom: (row: Task, savedIds: readonly string[], chosenIds?: readonly string[]) =>
      edit.continueFrom({ task: row, assigneeIds: savedIds }, chosenIds && formOfTask(row, chosenIds)),
  };
}

const formOf = ({ task, assigneeIds }: AssignedTask): TaskForm => formOfTask(task, assigneeIds);

const isChanged = (form: TaskForm, { task, assigneeIds }: AssignedTask): boolean =>
  !sameIdSet(form.assigneeIds, assigneeIds) ||
  form.status !== task.status ||
  Object.keys(taskPatch(form, task)).length > 0;
