/*
 * Shows the assignees of a task with their answers, and lets the viewer answer, send again or
 * choose others as their rights allow. Choosing changes only the edit form of the card; accepting
 * and declining call the card directly.
 */
import { tx } from '../../../core/i18n/translate.ts';
import { formatAssigneeNames } from '../../../core/tasks/assignees/assigneeStates.ts';
import { AcceptDeclineButtons } from '../assignees/AcceptDeclineButtons.tsx';
import { AssigneePicker } from '../assignees/AssigneePicker.tsx';
import { AssigneeOutcomeList } from '../row/AssigneeOutcomeList.tsx';
import { SendAgainButtons } from './SendAgainButtons.tsx';
import type { TaskCard } from './useTaskCard.ts';

/** Who does the task, what they answered, and the choice of others. */
export function AssigneesSection({ card }: { card: TaskCard }) {
  const { canAssign, peopleOptions, handshakeRows, memberNames, memberAvatars, edit } = card;
  // Someone who may not assign still sees the section as long as there are people to show.
  if (!canAssign && peopleOptions.length === 0) return null;
  // Someone who declined and someone who accepted but failed both count as unfinished, and are
  // offered for sending again.
  const unfinished = handshakeRows.filter(({ status, outcome }) => status === 'declined' || outcome === 'failed');
  return (
    <section className="flex flex-col gap-3 p-3">
      <h3 className="font-medium text-muted text-small">{tx('Исполнители')}</h3>
      <AssigneeOutcomeList rows={handshakeRows} names={memberNames} avatars={memberAvatars} />
      {card.myStatus === 'pending' && (
        <AcceptDeclineButtons busy={card.isBusy} onAccept={card.accept} onDecline={card.decline} />
      )}
      {canAssign && <SendAgainButtons card={card} rows={unfinished} />}
      {canAssign ? (
        <AssigneePicker
          compact
          options={peopleOptions}
          value={edit.form.assigneeIds}
          onChange={(assigneeIds) => edit.change({ assigneeIds })}
        />
      ) : (
        <p>{assignedTo(card)}</p>
      )}
    </section>
  );
}

/**
 * Reads the initial assignees, not the edited ones. A viewer among them sees the names, or "Вы" if
 * no names come out; anyone else learns only that another member has the task.
 */
function assignedTo({ initialAssigneeIds: ids, currentUserId, memberNames }: TaskCard): string {
  if (ids.length === 0) return tx('Не назначен');
  return ids.includes(currentUserId)
    ? formatAssigneeNames(ids, memberNames) || tx('Вы')
    : tx('Назначено другому участнику');
}
