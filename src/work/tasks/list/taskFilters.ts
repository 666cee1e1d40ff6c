/*
 * Narrows, orders and searches a list of tasks in three separate steps that leave the given array
 * as it was. For filtering, each part of the filter becomes a condition or `null`, and a task must
 * meet all the conditions that remain. Questions about people go through `legacyAssigneeIds`,
 * which gets both the assignment map and the task's own `assignee_id`.
 */
import { type AssigneeIdMap, legacyAssigneeIds } from '../../../core/tasks/assignees/assigneeStates.ts';
import { compareByDueDate, isTaskOverdue, needsAttention } from '../../../core/tasks/taskFocus.ts';
import type { Task } from '../../../core/tasks/taskTypes.ts';
import type { TaskStatus } from '../../../core/tasks/taskVocabulary.ts';
import { searchWords } from '../../../core/text/matchesSearch.ts';
import { filterByPeriod, type ReportPeriod } from '../../../core/time/moscowDays.ts';
import type { TaskSort } from '../taskOptions.ts';
import { taskSearchText } from './taskSearchText.ts';

export interface TaskFilter {
  preset: 'all' | 'today' | 'attention' | 'mine';
  status: 'all' | TaskStatus | 'overdue';
  /** A person's id, or one of these. */
  assignee: 'all' | 'unassigned' | (string & {});
}

export const NO_FILTER: TaskFilter = { preset: 'all', status: 'all', assignee: 'all' };

/**
 * The period and the search text are kept outside the filter, so a caller has to check them
 * separately.
 */
export const isFiltering = ({ preset, status, assignee }: TaskFilter): boolean =>
  preset !== 'all' || status !== 'all' || assignee !== 'all';

export interface FilterContext {
  assigneeIds: AssigneeIdMap;
  userId: string | undefined;
  /** Days on which the tasks were created. */
  period: ReportPeriod;
  now?: Date;
}

type Condition = (task: Task) => boolean;

export function filterTasks(tasks: readonly Task[], filter: TaskFilter, context: FilterContext): Task[] {
  const conditions = [
    presetCondition(filter, context),
    statusCondition(filter, context),
    personCondition(filter, context),
  ];
  // `null` means that this part of the filter asks for nothing.
  const wanted = conditions.filter((condition) => condition !== null);
  const created = filterByPeriod([...tasks], context.period);
  return wanted.length > 0 ? created.filter((task) => wanted.every((condition) => condition(task))) : created;
}

function presetCondition({ preset }: TaskFilter, { assigneeIds, userId, now }: FilterContext): Condition | null {
  switch (preset) {
    case 'all':
      return null;
    case 'mine':
      return userId ? isOf(userId, assigneeIds) : null;
    case 'today':
      return (task) => needsAttention(task, now);
    case 'attention':
      // Work waiting for a review or a confirmation counts whatever its due date; other tasks
      // count only when overdue.
      return ({ due_date, status }) =>
        status === 'review' || status === 'awaiting_confirm' || isTaskOverdue(due_date, status, now);
  }
}

function statusCondition({ status }: TaskFilter, { now }: FilterContext): Condition | null {
  if (status === 'all') return null;
  // Overdue is worked out from the due date and the status at `now`; it is not compared with the
  // stored status.
  if (status === 'overdue') return (task) => isTaskOverdue(task.due_date, task.status, now);
  return (task) => task.status === status;
}

function personCondition({ assignee }: TaskFilter, { assigneeIds }: FilterContext): Condition | null {
  if (assignee === 'all') return null;
  // A task is unassigned only when the map and its own field together yield nobody.
  if (assignee === 'unassigned')
    return (task) => legacyAssigneeIds(task.id, assigneeIds, task.assignee_id).length === 0;
  return isOf(assignee, assigneeIds);
}

const isOf =
  (userId: string, assigneeIds: AssigneeIdMap): Condition =>
  (task) =>
    legacyAssigneeIds(task.id, assigneeIds, task.assignee_id).includes(userId);

/** A preset is a list of what comes next: it stands by due date, whatever order is chosen for all tasks. */
export function sortTasks(tasks: readonly Task[], preset: TaskFilter['preset'], sort: TaskSort): Task[] {
  // The preset wins over the chosen order: "today" with `created_desc` still sorts by due date.
  if (preset !== 'all' || sort === 'due_asc') return [...tasks].sort(compareByDueDate);
  // Each date is parsed once here, not again in every comparison of the sort.
  const oldestFirst = tasks.map((task) => ({ task, time: Date.parse(task.created_at) }));
  // Anything but `created_asc` puts the newest first; tasks with equal times keep their order.
  oldestFirst.sort((a, b) => (sort === 'created_asc' ? a.time - b.time : b.time - a.time));
  return oldestFirst.map(({ task }) => task);
}

export function searchTasks(tasks: Task[], query: string): Task[] {
  const words = searchWords(query);
  // Without words the same array comes back, so a memo that depends on it stays valid.
  if (words.length === 0) return tasks;
  // Every word must occur somewhere in the text, in any order, and a part of a word is enough.
  return tasks.filter((task) => words.every((word) => taskSearchText(task).includes(word)));
}
