/*
 * Shows the result of a closed task: outcome, proof files, place, answers and materials, followed
 * by the actions still possible. The outcome is worked out from the assignees' answers first, and
 * from the task's status, closing comment and recorded failure only when no answer is done or
 * failed. Editing rights and the status then decide which actions appear.
 */
import { tx } from '../../../core/i18n/translate.ts';
import { readResourceFailure } from '../../../core/tasks/description/resourceLines.ts';
import { movedLines } from '../../../core/tasks/materials/resourceLine.ts';
import { Button } from '../../../ui/controls/Button.tsx';
import { TaskActButton } from '../act/TaskActButton.tsx';
import { closedOutcomeLabel } from '../assignees/assignmentCue.ts';
import { TaskOutcomeCard } from '../assignees/TaskOutcomeCard.tsx';
import { MaterialLinesSummary } from '../materials/MaterialLinesSummary.tsx';
import { useMovedMaterials } from '../materials/movedMaterials.ts';
import { AssigneeOutcomeList } from '../row/AssigneeOutcomeList.tsx';
import { TaskPlaceContact } from '../row/TaskPlaceContact.tsx';
import { ProofFiles } from './ProofFiles.tsx';
import { SendAgainButtons } from './SendAgainButtons.tsx';
import { UnsavedEdit } from './UnsavedEdit.tsx';
import { useClosingComment } from './useClosingComment.ts';
import type { TaskCard } from './useTaskCard.ts';

/** How a closed task ended, with its act. */
export function ClosedMode({ card }: { card: TaskCard }) {
  const { task, live, handshakeRows, memberNames, canEdit, myOutcome, edit, stock } = card;
  const comment = useClosingComment(task.id, task.status, live.length > 0);
  // Without stored lines the hook gets null in place of a task id. For a done task even an empty
  // result counts as what was moved; a blocked one with an empty result falls back to the planned
  // lines.
  const moved = useMovedMaterials(edit.stored.resLines.length > 0 ? task.id : null);
  // One that was put off may have moved nothing yet.
  const hasMoved = moved && (moved.length > 0 || task.status === 'done');
  const failure = readResourceFailure(task.description);
  const done = live.filter(({ outcome }) => outcome === 'done').length;
  const failed = live.filter(({ outcome }) => outcome === 'failed').length;

  // One done answer is enough for a plain done. With 0 done and 2 failed the label is the
  // unresolved one, whatever the task's own status. With neither, the status decides, and a
  // recorded failure outranks the kind of the closing comment.
  const chooseOutcome = () => {
    if (done > 0) return closedOutcomeLabel('done', null);
    if (failed > 0) return closedOutcomeLabel('done', 'unresolved');
    return closedOutcomeLabel(task.status, failure ? 'unresolved' : comment?.kind);
  };
  // The counts are given only for a mixed result, such as 2 done and 1 failed. Otherwise the
  // closing comment is used, and an empty or absent one gives way to the recorded failure.
  const outcomeText =
    done > 0 && failed > 0
      ? tx('Выполнили: {done}. Не получилось: {failed}.', { done, failed })
      : comment?.content || failure;

  // The act button needs a done task, and reopening needs a blocked one, so the two don't appear
  // together. Someone without editing rights may still create the act if their own outcome is
  // done. Unsaved edits are shown first, so that they aren't overlooked on a closed task.
  return (
    <>
      {canEdit && edit.isChanged && <UnsavedEdit card={card} />}
      <TaskOutcomeCard
        title={task.title}
        description={edit.stored.description}
        outcome={chooseOutcome()}
        outcomeText={outcomeText}
      />
      <ProofFiles taskId={task.id} />
      <TaskPlaceContact description={task.description} />
      <AssigneeOutcomeList rows={handshakeRows} names={memberNames} avatars={card.memberAvatars} />
      <MaterialLinesSummary lines={hasMoved ? moved : movedLines(edit.stored.resLines)} {...stock} />
      {task.status === 'done' && <TaskActButton task={task} canCreate={canEdit || myOutcome === 'done'} />}
      {canEdit && task.status === 'blocked' && (
        <Button variant="secondary" disabled={card.isBusy} onClick={card.reopen}>
          {tx('Вернуть в работу')}
        </Button>
      )}
      {canEdit && <SendAgainButtons card={card} rows={live.filter(({ outcome }) => outcome === 'failed')} />}
    </>
  );
}
