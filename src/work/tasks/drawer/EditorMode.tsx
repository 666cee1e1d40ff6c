import { tx } from '../../../core/i18n/translate.ts';
import { isHeldTask } from '../../../core/tasks/heldTask.ts';
import { Button } from '../../../ui/controls/Button.tsx';
import { CompactDueDatePicker } from '../../../ui/controls/DueDatePicker.tsx';
import { FieldLabel } from '../../../ui/controls/FieldLabel.tsx';
import { InlineEdit } from '../../../ui/controls/InlineEdit.tsx';
import { DescriptionText } from '../../../ui/text/DescriptionText.tsx';
import { AssignmentCueNote } from '../AssignmentCueNote.tsx';
import { writeMaterials } from '../actions/finalizeTask.ts';
import { readTaskNow } from '../actions/readTaskNow.ts';
import { AssigneesSection } from './AssigneesSection.tsx';
import { AssistantButton } from './AssistantButton.tsx';
import { DetailsSection } from './DetailsSection.tsx';
import { HostReviewButtons } from './HostReviewButtons.tsx';
import { MainActions } from './MainActions.tsx';
import { RestoredDraftNotice } from './RestoredDraftNotice.tsx';
import { TaskDiscussion } from './TaskDiscussion.tsx';
import type { TaskCard } from './useTaskCard.ts';

/** Whichever button closes the task: its materials leave the stock first. */
async function takeMaterials(taskId: string): Promise<void> {
  const { task } = await readTaskNow(taskId);
  await writeMaterials(task, 'Ресурсы не обновлены');
}

/** The whole task as a form; nothing is stored before «Сохранить». */
export function EditorMode({ card }: { card: TaskCard }) {
  const { task, edit, canEdit } = card;
  const { form, change } = edit;
  const setTitle = (title: string) => change({ title });
  const discardDraft = () => {
    edit.discard();
    card.onClose();
  };
  const showStatus = (status: string) => {
    card.onUpdate({ ...task, status: status as typeof task.status });
    card.onChanged();
  };

  return (
    <>
      {edit.wasRestored && <RestoredDraftNotice onDiscard={discardDraft} />}
      <div>
        <InlineEdit prominent label={tx('Название')} value={form.title} onType={setTitle} onSave={setTitle} />
        {form.description.trim() && <DescriptionText value={form.description} className="mt-1" />}
      </div>
      <AssignmentCueNote cue={card.cue} />
      <MainActions card={card} />
      {isHeldTask(task) && (
        <Button disabled={card.isBusy} onClick={card.onConfirmHold}>
          {tx('Подтвердить и отправить в команду')}
        </Button>
      )}
      <div>
        <FieldLabel>{tx('Срок')}</FieldLabel>
        <CompactDueDatePicker value={form.dueDate} onChange={(dueDate) => change({ dueDate })} />
      </div>
      <AssigneesSection card={card} />
      <DetailsSection card={card} />
      {!card.aggregateReady && (
        <HostReviewButtons
          entityType="task"
          entityId={task.id}
          status={task.status}
          canEdit={canEdit}
          beforeClosing={() => takeMaterials(task.id)}
          onChanged={showStatus}
        />
      )}
      <AssistantButton card={card} />
      <TaskDiscussion card={card} />
    </>
  );
}
