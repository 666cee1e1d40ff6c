/*
 * Renders the task card in editor mode, with every part reading the same `card`. Title and due
 * date go into the edit through `change` as partial forms, and the sections further down get the
 * whole card instead. When the main action is 'done' or 'finalize', it stands near the top in one
 * panel with the cue's text; otherwise the cue gets its own note. The buttons for a held task and
 * for a host's review come after that, each under its own condition.
 */
import { tx } from '../../../core/i18n/translate.ts';
import { stripHoldMarker } from '../../../core/offline/heldEdits.ts';
import { isHeldTask } from '../../../core/tasks/heldTask.ts';
import { RestoredDraftNotice } from '../../../ui/cards/RestoredDraftNotice.tsx';
import { Button } from '../../../ui/controls/Button.tsx';
import { CompactDueDatePicker } from '../../../ui/controls/DueDatePicker.tsx';
import { InlineEdit } from '../../../ui/controls/InlineEdit.tsx';
import { ListSurface } from '../../../ui/layout/ListSurface.tsx';
import { SURFACE_CLASS } from '../../../ui/layout/surfaceClasses.ts';
import { DescriptionText } from '../../../ui/text/DescriptionText.tsx';
import { AssignmentCueNote } from '../AssignmentCueNote.tsx';
import { closeReviewedTask } from '../actions/completeTask.ts';
import { AssigneesSection } from './AssigneesSection.tsx';
import { AssistantButton } from './AssistantButton.tsx';
import { DetailsSection } from './DetailsSection.tsx';
import { HostReviewButtons } from './HostReviewButtons.tsx';
import { MainActions } from './MainActions.tsx';
import { TaskDiscussion } from './TaskDiscussion.tsx';
import type { TaskCard } from './useTaskCard.ts';

/** The whole task as a form; nothing is stored before «Сохранить». */
export function EditorMode({ card }: { card: TaskCard }) {
  const { task, edit, canEdit } = card;
  const { form, change } = edit;
  // This text is for display alone: `form.description` stays as it is in the edit. When nothing is
  // left after stripping, no description block is drawn.
  const description = stripHoldMarker(form.description);
  const setTitle = (title: string) => change({ title });
  // Drops the edit first and then closes the card through `onClose`, not through `close`, which
  // TaskDrawer gives to the drawer's own closing.
  const discardDraft = () => {
    edit.discard();
    card.onClose();
  };
  // HostReviewButtons hands back a plain string, hence the cast to the task's status type. The row
  // passed on is the card's `task` with just its status replaced, so the card shows the answer at
  // once; `onChanged` then makes the list read anew.
  const showStatus = (status: string) => {
    card.onUpdate({ ...task, status: status as typeof task.status });
    card.onChanged();
  };

  return (
    <>
      {edit.wasRestored && <RestoredDraftNotice replacesOthers={edit.replacesOthers} onDiscard={discardDraft} />}
      <div>
        <InlineEdit prominent label={tx('Название')} value={form.title} onType={setTitle} onSave={card.saveCard} />
        {description && <DescriptionText value={description} className="mt-1" />}
      </div>
      {card.mainAction === 'done' || card.mainAction === 'finalize' ? (
        <div className={`${SURFACE_CLASS} flex flex-col gap-2 p-3`}>
          {card.cue && <p className="text-muted text-small">{card.cue.text}</p>}
          <MainActions card={card} />
        </div>
      ) : (
        <AssignmentCueNote cue={card.cue} />
      )}
      {isHeldTask(task) && (
        <Button disabled={card.isBusy} onClick={card.onConfirmHold}>
          {tx('Подтвердить и отправить в команду')}
        </Button>
      )}
      {!card.aggregateReady && (
        <HostReviewButtons
          entityType="task"
          entityId={task.id}
          status={task.status}
          canEdit={canEdit}
          isSecondary={card.mainAction !== null}
          close={() => closeReviewedTask(task.id)}
          onChanged={showStatus}
        />
      )}
      <ListSurface>
        <CompactDueDatePicker label={tx('Срок')} value={form.dueDate} onChange={(dueDate) => change({ dueDate })} />
        <AssigneesSection card={card} />
      </ListSurface>
      <ListSurface>
        <DetailsSection card={card} />
        <AssistantButton card={card} />
        <TaskDiscussion card={card} />
      </ListSurface>
    </>
  );
}
