/*
 * Draws a person's avatar with a small round mark in its upper corner. Glyph, colour and wording
 * all derive from the same `row`, so the mark, its tooltip and its spoken label agree.
 */
import { tx } from '../../core/i18n/translate.ts';
import {
  type AssigneeState,
  assignmentStatusGlyph,
  assignmentStatusWord,
} from '../../core/tasks/assignees/assigneeStates.ts';
import { Avatar, type AvatarProps } from '../avatar/Avatar.tsx';

interface AssigneeFaceProps extends AvatarProps {
  row: AssigneeState;
}

/** One of a task's people, with a mark for what they answered or reported. */
export function AssigneeFace({ row, ...avatar }: AssigneeFaceProps) {
  // The name may be empty, as `AssigneeStatusRow` starts from an empty one, hence the trim of the
  // label.
  return (
    <span className="relative flex" title={statusText(row)}>
      <Avatar {...avatar} />
      <span
        role="img"
        aria-label={`${avatar.name} ${statusText(row)}`.trim()}
        className={`absolute -top-1.75 -right-2 grid size-3.5 place-items-center rounded-full text-[9px] font-bold leading-none text-card ring-2 ring-card ${markColour(row)}`}
      >
        {assignmentStatusGlyph(row.status, row.outcome)}
      </span>
    </span>
  );
}

/**
 * Without a word for the state the person counts as still waiting. A note is added after a colon.
 */
function statusText({ status, outcome, outcomeNote }: AssigneeState): string {
  const word = tx(assignmentStatusWord(status, outcome) || 'ждёт');
  return outcomeNote ? `${word}: ${outcomeNote}` : word;
}

/**
 * The outcome is looked at before the answer: somebody who accepted and then failed is marked as
 * failed, not as accepted. What matches nothing gets the waiting colour.
 */
function markColour({ status, outcome }: AssigneeState): string {
  if (outcome === 'done') return 'bg-success';
  if (outcome === 'failed' || status === 'declined') return 'bg-danger';
  return status === 'accepted' ? 'bg-accent' : 'bg-warning';
}
