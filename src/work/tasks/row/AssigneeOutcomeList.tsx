import { tx } from '../../../core/i18n/translate.ts';
import { formatDisplayName } from '../../../core/people/names.ts';
import { type AssigneeState, assignmentStatusWord } from '../../../core/tasks/assignees/assigneeStates.ts';

interface AssigneeOutcomeListProps {
  rows: readonly AssigneeState[];
  names: ReadonlyMap<string, string>;
}

export function AssigneeOutcomeList({ rows, names }: AssigneeOutcomeListProps) {
  if (rows.length === 0) return null;
  return (
    <ul className="flex flex-col gap-1 text-small">
      {rows.map(({ userId, status, outcome, outcomeNote }) => (
        <li key={userId} className="wrap-anywhere">
          <span className="font-medium">{formatDisplayName(names.get(userId)) || tx('Участник')}</span>
          <span className="text-muted"> · {tx(assignmentStatusWord(status, outcome) || 'назначен')}</span>
          {outcomeNote && <p className="whitespace-pre-line pl-3 text-muted">{outcomeNote}</p>}
        </li>
      ))}
    </ul>
  );
}
