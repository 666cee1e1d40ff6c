import { useState } from 'react';
import { tx } from '../../../core/i18n/translate.ts';
import { hasActiveAssignee, isAggregateReady, liveAssignees } from '../../../core/tasks/assignees/assigneeStates.ts';
import { useMyAssignmentStatus } from '../../../core/tasks/assignees/useMyAssignmentStatus.ts';
import { pickTaskMainAction } from '../../../core/tasks/taskMainAction.ts';
import { isClosedTaskStatus } from '../../../core/tasks/workItems/workflow.ts';
import { useToast } from '../../../ui/toast/useToast.ts';
import { assigneeCue } from '../assignees/assignmentCue.ts';
import { useMaterialPickerData } from '../materials/useMaterialPickerData.ts';
import type { TaskDrawerProps } from './taskDrawerProps.ts';
import { useTaskAnswers } from './useTaskAnswers.ts';
import { useTaskForm } from './useTaskForm.ts';
import { useTaskSave } from './useTaskSave.ts';

export type TaskCard = ReturnType<typeof useTaskCard>;

/** An open task: how it stands, also for the signed-in person, and what they can do there. */
export function useTaskCard(props: TaskDrawerProps) {
  const { task, isTrashed, handshakeRows, currentUserId, canEdit, handshakeOnly, onClose, onComplete } = props;
  const toast = useToast();
  const [isTalking, setTalking] = useState(false);
  const edit = useTaskForm(props);
  // People who only read the task need the stock for its own materials alone.
  const stock = useMaterialPickerData(task.workspace_id, canEdit || edit.stored.resLines.length > 0);
  const { isSaving, save } = useTaskSave(props, edit, stock.assets);
  const mine = handshakeRows.find(({ userId }) => userId === currentUserId);
  const { myStatus, canDiscuss, vudoAccepted } = useMyAssignmentStatus({
    entityType: 'task',
    entityId: task.id,
    currentUserId,
    handshakeRows,
    canEdit,
    handshakeOnly,
  });
  const answers = useTaskAnswers(props, vudoAccepted);

  /** False when the form could not be saved, which has been told. */
  const saveCard = async (): Promise<boolean> => {
    const isSaved = await answers.run(tx('Не удалось сохранить задачу'), async () => {
      const { form, baseline } = edit;
      const isFinished = form.status === 'done' && form.assigneeIds.length === 0 && baseline.status !== 'done';
      const row = await save();
      if (!row) return false;
      if (!isFinished) toast.success(tx('Задача обновлена'));
      else if (!(await onComplete(row))) {
        // The saved row is still open, and «Сохранить» tries again.
        edit.change({ status: 'done' });
        return false;
      }
      return true;
    });
    return isSaved === true;
  };

  const { status } = task;
  const live = liveAssignees(handshakeRows);
  const aggregateReady = isAggregateReady(status, handshakeRows);
  const myOutcome = mine?.outcome ?? null;

  return {
    ...props,
    ...answers,
    /** The conversation with the assistant about the task. */
    talk: { isOpen: isTalking, setOpen: setTalking },
    edit,
    stock,
    isSaving,
    saveCard,
    saveAndClose: async () => {
      if (await saveCard()) onClose();
    },
    myStatus,
    myOutcome,
    canDiscuss,
    live,
    aggregateReady,
    mode: chooseMode({ isInvitation: handshakeOnly && myStatus !== 'accepted', status, canEdit }),
    mainAction: isTrashed
      ? null
      : pickTaskMainAction({
          status,
          aggregateReady,
          canEdit,
          myOutcome,
          // A task from before there were several assignees has no answer of its own, and counts as accepted.
          myStatus: myStatus ?? mine?.status ?? null,
          hasLiveAssignee: hasActiveAssignee(handshakeRows),
        }),
    cue: assigneeCue({
      myStatus,
      myOutcome,
      total: live.length,
      reported: live.filter(({ outcome }) => outcome).length,
      status,
      canEdit,
    }),
    /** What was typed but not saved is part of what is completed. */
    complete: () =>
      answers.run(tx('Не закрылось'), async () => {
        const row = edit.isChanged && canEdit ? await save() : task;
        if (row) await onComplete(row);
      }),
    close: () => {
      if (!isSaving) onClose();
    },
  };
}

type CardMode = 'invite' | 'closed' | 'editor' | 'viewer';

function chooseMode(card: { isInvitation: boolean; status: string; canEdit: boolean }): CardMode {
  if (card.isInvitation) return 'invite';
  if (isClosedTaskStatus(card.status)) return 'closed';
  return card.canEdit ? 'editor' : 'viewer';
}
