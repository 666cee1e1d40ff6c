import { tx } from '../../core/i18n/translate.ts';
import {
  type AssigneeState,
  assignmentStatusGlyph,
  assignmentStatusWord,
} from '../../core/tasks/assignees/assigneeStates.ts';
import { Avatar } from '../avatar/Avatar.tsx';

interface AssigneeStatusRowProps {
  rows: readonly AssigneeState[];
  names: ReadonlyMap<string, string>;
  avatars: ReadonlyMap<string, string | null>;
}

/** The faces of a task's people, each with a mark for what he answered or reported. */
export function AssigneeStatusRow({ rows, names, avatars }: AssigneeStatusRowProps) {
  if (rows.length === 0) return null;
  return (
    <ul className="flex flex-wrap gap-2 pt-1.5">
      {rows.map((row) => (
        <li key={row.userId} className="relative" title={statusText(row)}>
          <Avatar name={names.get(row.userId) ?? ''} url={avatars.get(row.userId)} size={22} />
          <span
            role="img"
            aria-label={`${names.get(row.userId) ?? ''} ${statusText(row)}`.trim()}
            className={`absolute -top-2 -right-1.5 grid size-3.5 place-items-center rounded-full text-[9px] font-bold leading-none text-card ring-2 ring-card ${markColour(row)}`}
          >
            {assignmentStatusGlyph(row.status, row.outcome)}
          </span>
        </li>
      ))}
    </ul>
  );
}

function statusText({ status, outcome, outcomeNote }: AssigneeState): string {
  const word = tx(assignmentStatusWord(status, outcome) || 'ждёт');
  return outcomeNote ? `${word}: ${outcomeNote}` : word;
}

function markColour({ status, outcome }: AssigneeState): string {
  if (outcome === 'done') return 'bg-success';
  if (outcome === 'failed' || status === 'declined') return 'bg-danger';
  return status === 'accepted' ? 'bg-accent' : 'bg-warning';
}
