/*
 * Shows a task named in a reply, with its title, due date, repetition and assignees as they are
 * now. The parsed card serves until the record has been read, then the record takes over. Reading
 * goes through one shared reader for lists of ids, with one way to the backend and one to the
 * device, and both ways attach the assignees in the same form. A window event about tasks makes
 * the card read again.
 */
import { supabase } from '../../../core/backend/client.ts';
import { useWindowEvents } from '../../../core/events/useWindowEvents.ts';
import { useLanguage } from '../../../core/i18n/useLanguage.ts';
import type { EntityCard } from '../../../core/records/cardText.ts';
import { type AssignmentMap, resolveEntityAssignees } from '../../../core/tasks/assignees/assigneeStates.ts';
import { loadAssignmentMap } from '../../../core/tasks/assignees/assignmentMap.ts';
import { repeatText } from '../../../core/tasks/repeatText.ts';
import { findTasksOnDevice } from '../../../core/tasks/tasksOnDevice.ts';
import type { Task } from '../../../core/tasks/taskTypes.ts';
import { formatSpokenDue } from '../../../core/time/dueDates.ts';
import type { WorkspacePeople } from '../../../core/workspace/useWorkspacePeople.ts';
import { AssigneeStatusRow } from '../../../ui/cards/AssigneeStatusRow.tsx';
import { CARD_TONES } from '../../../ui/cards/cardTones.ts';
import { dueOfCard } from '../../engine/actions/actionCard.ts';
import { readTogether } from './cardRecords.ts';
import { ResultCard } from './ResultCard.tsx';
import { useCardRecord } from './useCardRecord.ts';

interface TaskResultCardProps {
  card: EntityCard;
  workspaceId?: string;
  people?: WorkspacePeople;
}

export function TaskResultCard({ card, workspaceId, people }: TaskResultCardProps) {
  const { tx } = useLanguage();
  // The row is undefined until something has been read, and the lines below rely on that to tell
  // "not yet" from "no value".
  const { row: task, isQueued, reload } = useCardRecord(card.id, readTask, workspaceId);
  useWindowEvents({ 'doroz-tasks-taken-in': () => void reload() });
  // The card's own date counts only before the read. Once there is an answer, a record without a
  // due date shows none, even if the card text still names one. The title works differently and
  // falls back to the card whenever the record has none.
  const due = task === undefined ? dueOfCard(card) : task?.due_date;
  // Either source is enough: the card text may say so itself, or the record may still be in the
  // queue.
  const isPending = card.pending || isQueued;
  // An error on the card wins over pending, both for the sign and for the words. The repetition is
  // shown only beside a due date, joined by a dot; without a rule the date stands alone, because
  // the empty part is filtered out.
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
      {due && (
        <p className="text-muted">
          {tx('Срок')}:{' '}
          {[formatSpokenDue(due), task?.repeat_rule && repeatText(task.repeat_rule)].filter(Boolean).join(' · ')}
        </p>
      )}
      {people && task && task.assignees.length > 0 && <AssigneeStatusRow rows={task.assignees} faces={people.faces} />}
    </ResultCard>
  );
}

/**
 * The fields that both ways of reading must supply. The assignees are added afterwards and are not
 * part of it.
 */
type CardTask = Pick<Task, 'id' | 'title' | 'due_date' | 'repeat_rule' | 'assignee_id' | 'created_at'>;

/**
 * Created once for the module, not for each card, so the task cards share it and the hook gets the
 * same function on each render.
 */
const readTask = readTogether({
  async readRows(ids) {
    // The workspace id is selected for the assignment lookup below, not for display. The type
    // override changes only what TypeScript believes about the repeat rule, not the data.
    const { data, error } = await supabase
      .from('tasks')
      .select('id, title, due_date, repeat_rule, assignee_id, created_at, workspace_id')
      .in('id', ids)
      .overrideTypes<Pick<Task, 'repeat_rule'>[]>();
    // The error is thrown, since an empty list would look as if the tasks did not exist.
    if (error) throw error;
    // A conversation is about one space.
    const assignments = data[0] && (await loadAssignmentMap(data[0].workspace_id, 'task', ids));
    // With no rows there is no first row to take the workspace from, so the assignments are
    // undefined and the helper's empty map steps in.
    return withPeople(data, assignments);
  },
  // The same result from what the device holds. The workspace has to be passed in here, while the
  // backend way takes it from the first row.
  async readOnDevice(workspaceId, ids) {
    const { tasks, assignments } = await findTasksOnDevice(workspaceId, ids);
    return withPeople(tasks, assignments);
  },
});

/**
 * Defined below the reader that uses it, which works because the reader's methods run only after
 * the module has loaded. The default map replaces undefined only. The task's own assignee_id goes
 * along too, so a task without an entry in the map can still be resolved.
 */
const withPeople = (tasks: readonly CardTask[], assignments: AssignmentMap = new Map()) =>
  tasks.map((task) => ({
    ...task,
    assignees: resolveEntityAssignees(task.id, assignments, new Map(), task.assignee_id),
  }));
