import { useMemo, useState } from 'react';
import { cardDraftKey, readCardDraft, useCardDraft } from '../../../core/records/cardDraft.ts';
import { isSameValue } from '../../../core/records/sameValue.ts';
import { sameIdSet } from '../../../core/tasks/assignees/assigneeStates.ts';
import type { Task } from '../../../core/tasks/taskTypes.ts';
import type { TaskDrawerProps } from './taskDrawerProps.ts';
import { formOfTask, type TaskForm, taskPatch } from './taskForm.ts';

interface TaskCardDraft {
  form: TaskForm;
  /** What the edit began from. Saving is guarded by both, also after a reload. */
  baseline: Task;
  assignmentBase: readonly string[];
}

export type TaskFormState = ReturnType<typeof useTaskForm>;

/** The editor's fields. While nothing is changed they follow the task; what is typed survives a reload. */
export function useTaskForm(props: TaskDrawerProps) {
  const { task, initialAssigneeIds, currentUserId, canEdit } = props;
  const draftKey = cardDraftKey(currentUserId, task.workspace_id, 'task', task.id);
  const [restored] = useState(() => (canEdit ? readCardDraft<TaskCardDraft>(draftKey) : undefined));
  const [edit, setEdit] = useState<TaskCardDraft>(() => restored ?? editOf(task, initialAssigneeIds));
  const [version, setVersion] = useState(0);
  const { form, baseline, assignmentBase } = edit;

  const isChanged =
    !sameIdSet(form.assigneeIds, assignmentBase) ||
    form.status !== baseline.status ||
    Object.keys(taskPatch(form, baseline)).length > 0;

  const [seen, setSeen] = useState({ task, initialAssigneeIds });
  const startAnew = (start: TaskCardDraft) => {
    setEdit(start);
    setVersion(version + 1);
  };
  if (seen.task !== task || seen.initialAssigneeIds !== initialAssigneeIds) {
    setSeen({ task, initialAssigneeIds });
    // The list hands over new rows with every load, mostly of the same content.
    const isNews = !isSameValue(task, seen.task) || !sameIdSet(seen.initialAssigneeIds, initialAssigneeIds);
    if (isNews && !isChanged) startAnew(editOf(task, initialAssigneeIds));
  }

  const discardDraft = useCardDraft(draftKey, edit, canEdit && isChanged);

  const stored = useMemo(() => formOfTask(task, initialAssigneeIds), [task, initialAssigneeIds]);
  return {
    form,
    /** The task as it is now, read like a form. */
    stored,
    baseline,
    assignmentBase,
    isChanged,
    wasRestored: restored !== undefined && isChanged,
    /** Moves on whenever the fields start anew. */
    version,
    change: (fields: Partial<TaskForm>) => setEdit((present) => ({ ...present, form: { ...present.form, ...fields } })),
    /** The edit goes on from a saved row; people whom the server did not take yet stay chosen. */
    continueFrom: (row: Task, savedIds: readonly string[], chosenIds = savedIds) =>
      startAnew({ baseline: row, assignmentBase: savedIds, form: formOfTask(row, chosenIds) }),
    discardDraft,
  };
}

const editOf = (task: Task, assigneeIds: readonly string[]): TaskCardDraft => ({
  baseline: task,
  assignmentBase: assigneeIds,
  form: formOfTask(task, assigneeIds),
});
