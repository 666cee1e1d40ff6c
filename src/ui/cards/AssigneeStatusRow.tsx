import type { Face } from '../../core/people/names.ts';
import type { AssigneeState } from '../../core/tasks/assignees/assigneeStates.ts';
import { AssigneeFace } from './AssigneeFace.tsx';

interface AssigneeStatusRowProps {
  rows: readonly AssigneeState[];
  faces: ReadonlyMap<string, Face>;
}

/** The faces of a task's people, each with a mark for what they answered or reported. */
export function AssigneeStatusRow({ rows, faces }: AssigneeStatusRowProps) {
  if (rows.length === 0) return null;
  return (
    <ul className="flex flex-wrap gap-3 pt-1.75">
      {rows.map((row) => (
        <li key={row.userId}>
          <AssigneeFace row={row} name="" {...faces.get(row.userId)} size={22} />
        </li>
      ))}
    </ul>
  );
}
