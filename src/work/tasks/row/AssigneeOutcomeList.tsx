/*
 * Lists the people on a task with their face, the state of their assignment and the note they left
 * with their outcome. Names and faces are looked up by user id in maps from the parent.
 */
import { tx } from '../../../core/i18n/translate.ts';
import { type Face, formatDisplayName } from '../../../core/people/names.ts';
import { type AssigneeState, assignmentStatusWord } from '../../../core/tasks/assignees/assigneeStates.ts';
import { AssigneeFace } from '../../../ui/cards/AssigneeFace.tsx';

interface AssigneeOutcomeListProps {
  rows: readonly AssigneeState[];
  names: ReadonlyMap<string, string>;
  avatars: ReadonlyMap<string, Face>;
}

/**
 * Either map may lack a user. Without a face the spread of undefined adds no props, and without a
 * name the row says «Участник». An empty status word falls back to «назначен».
 */
export function AssigneeOutcomeList({ rows, names, avatars }: AssigneeOutcomeListProps) {
  if (rows.length === 0) return null;
  return (
    <ul className="flex flex-col gap-3">
      {rows.map((row) => (
        <li key={row.userId} className="flex items-center gap-3.5">
          <AssigneeFace row={row} name="" {...avatars.get(row.userId)} size={32} />
          <div className="min-w-0 wrap-anywhere">
            {formatDisplayName(names.get(row.userId)) || tx('Участник')}
            <span className="text-muted"> · {tx(assignmentStatusWord(row.status, row.outcome) || 'назначен')}</span>
            {row.outcomeNote && <p className="whitespace-pre-line text-muted text-small">{row.outcomeNote}</p>}
          </div>
        </li>
      ))}
    </ul>
  );
}
