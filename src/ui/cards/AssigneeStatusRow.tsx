import type { AssigneeState } from '../../core/tasks/assignees/assigneeStates.ts';
import { AssigneeFace } from './AssigneeFace.tsx';

interface AssigneeStatusRowProps {
  rows: readonly AssigneeState[];
  names: ReadonlyMap<string, string>;
  avatars: ReadonlyMap<string, string | null>;
}

/** The faces of a task's people, each with a mark for what they answered or reported. */
export function AssigneeStatusRow({ rows, names, avatars }: AssigneeStatusRowProps) {
  if (rows.length === 0) return null;
  return (
    <ul className="flex flex-wrap gap-3 pt-1.75">
      {rows.map((row) => (
        <li key={row.userId}>
          <AssigneeFace row={row} name={names.get(row.userId) ?? ''} url={avatars.get(row.userId)} size={22} />
        </li>
      ))}
    </ul>
  );
}
