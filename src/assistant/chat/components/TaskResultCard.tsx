import { supabase } from '../../../core/backend/client.ts';
import { useLanguage } from '../../../core/i18n/useLanguage.ts';
import type { EntityCard } from '../../../core/records/cardText.ts';
import { loadTaskAssignees } from '../../../core/tasks/assignees/assignmentMap.ts';
import { formatDueDate } from '../../../core/time/dueDates.ts';
import type { WorkspacePeople } from '../../../core/workspace/useWorkspacePeople.ts';
import { AssigneeStatusRow } from '../../../ui/cards/AssigneeStatusRow.tsx';
import { CARD_TONES } from '../../../ui/cards/cardTones.ts';
import { readTogether } from './cardRecords.ts';
import { ResultCard } from './ResultCard.tsx';
import { useCardRecord } from './useCardRecord.ts';

export function TaskResultCard({ card, people }: { card: EntityCard; people?: WorkspacePeople }) {
  const { tx } = useLanguage();
  const { row: task, isQueued } = useCardRecord(card.id, readTask);
  const isPending = card.pending || isQueued;
  return (
    <ResultCard
      state={card.error ? 'failed' : isPending ? 'pending' : 'done'}
      foot={card.error ?? tx(isPending ? 'Создание задачи...' : 'Создано Dudedu')}
      time={task?.created_at}
    >
      <div className="flex items-start justify-between gap-3">
        <p className="font-semibold text-body">{task?.title || card.title || tx('Задача без названия')}</p>
        <span className={`shrink-0 rounded-chip px-2 py-0.5 font-semibold ${CARD_TONES.accent.chip}`}>
          {tx('Задача')}
        </span>
      </div>
      {task?.due_date && <p className="text-muted">{`${tx('Срок')}: ${formatDueDate(task.due_date)}`}</p>}
      {people && task && task.assignees.length > 0 && <AssigneeStatusRow rows={task.assignees} faces={people.faces} />}
    </ResultCard>
  );
}

const readTask = readTogether(async (ids) => {
  const { data, error } = await supabase
    .from('tasks')
    .select('id, title, due_date, assignee_id, created_at')
    .in('id', ids);
  if (error) throw error;
  return Promise.all(data.map(async (task) => ({ ...task, assignees: await loadTaskAssignees(task) })));
});
