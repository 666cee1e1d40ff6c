/*
 * Turns a task, its assignees and the person looking into the texts, the badge and the permissions
 * of a row. The viewer's own assignment is found first, since the badge, the main action and the
 * right to give up depend on it. The failure text is also settled early, because the badge needs
 * to know whether there is one. Nothing here renders or changes the task; the result depends on
 * its input, the language and the current day.
 */
import { tx } from '../../../core/i18n/translate.ts';
import { findHoldMarker } from '../../../core/offline/heldEdits.ts';
import { formatDisplayName } from '../../../core/people/names.ts';
import {
  type AssigneeState,
  formatAssigneeStatuses,
  hasActiveAssignee,
  isAggregateReady,
} from '../../../core/tasks/assignees/assigneeStates.ts';
import {
  formatResourceLines,
  readResourceFailure,
  readTaskResourceLines,
} from '../../../core/tasks/description/resourceLines.ts';
import { isHeldTask } from '../../../core/tasks/heldTask.ts';
import { materialOpLabel } from '../../../core/tasks/materials/materialRows.ts';
import { type StatusBadge, taskStatusBadge } from '../../../core/tasks/statusBadge.ts';
import { isTaskDueToday, isTaskOverdue } from '../../../core/tasks/taskFocus.ts';
import { pickTaskMainAction } from '../../../core/tasks/taskMainAction.ts';
import type { Task } from '../../../core/tasks/taskTypes.ts';
import { formatDueDate } from '../../../core/time/dueDates.ts';

export interface RowViewer {
  userId: string;
  canEdit: boolean;
  names: ReadonlyMap<string, string>;
}

/**
 * `resources` and `failure` may hold several lines, and `failure` is an empty string when nobody
 * has failed.
 */
export interface TaskRowView {
  urgency: 'overdue' | 'today' | 'calm';
  resources: string;
  failure: string;
  badge: StatusBadge;
  /** «Иван П. (в работе) · сегодня · 05.03.2026 18:00» */
  people: string;
  due: string;
  /** The one thing that this person can do with the task now. */
  action: 'confirm' | 'accept' | 'finish' | null;
  mayFail: boolean;
  mayDelete: boolean;
}

/** What a row says of a task, and what it offers to the person who looks at it. */
export function describeTaskRow(task: Task, rows: readonly AssigneeState[], viewer: RowViewer): TaskRowView {
  const { title, description, status, due_date: dueDate } = task;
  // Undefined for someone who isn't assigned; their status and outcome are then passed on as
  // undefined.
  const mine = rows.find(({ userId }) => userId === viewer.userId);
  const isHeld = isHeldTask(task);
  // What the assignees reported comes before the reason kept in the description, which is read
  // only if no assignee has failed.
  const failure = failureText(rows, viewer.names) || readResourceFailure(description);
  const mainAction = pickTaskMainAction({
    status,
    myStatus: mine?.status,
    myOutcome: mine?.outcome,
    canEdit: viewer.canEdit,
    hasLiveAssignee: hasActiveAssignee(rows),
    aggregateReady: isAggregateReady(status, rows),
  });
  // Overdue is asked first, so a task that passes both checks counts as overdue and not as due
  // today.
  const urgency = isTaskOverdue(dueDate, status) ? 'overdue' : isTaskDueToday(dueDate, status) ? 'today' : 'calm';
  // The row has one way to finish, so any main action other than `accept` becomes `finish`, and no
  // action stays null. A held task overrides this with `confirm` in the result. `mainAction` is
  // kept as it was, because `mayFail` must tell `done` from the other actions that finish a task.
  const action = mainAction === 'accept' ? 'accept' : mainAction && 'finish';

  return {
    urgency,
    resources: formatResourceLines(readTaskResourceLines(title, description), materialOpLabel),
    failure,
    badge: taskStatusBadge({
      status,
      myStatus: mine?.status,
      myOutcome: mine?.outcome,
      assigneeStatuses: rows.map((row) => row.status),
      assigneeOutcomes: rows.map((row) => row.outcome),
      hold: isHeld,
      failed: failure !== '',
    }),
    people: formatAssigneeStatuses(rows, viewer.names),
    due: dueText(dueDate, urgency),
    action: isHeld ? 'confirm' : action,
    mayFail: mainAction === 'done' && mine?.status === 'accepted' && !mine.outcome,
    mayDelete: mayEditTask(task, viewer.canEdit),
  };
}

/** An edit held back on this device is its writer's own, whatever their rights. */
export const mayEditTask = ({ description }: Task, canEdit: boolean): boolean =>
  canEdit || findHoldMarker(description) !== undefined;

/**
 * Gives one line for each failed assignee, in the order of the rows. With none it is an empty
 * string, which lets the caller fall back to the description.
 */
const failureText = (rows: readonly AssigneeState[], names: ReadonlyMap<string, string>): string =>
  rows
    .filter(({ outcome }) => outcome === 'failed')
    .map(({ userId, outcomeNote }) => {
      // An unknown user or a missing note still leaves a readable line, «Исполнитель: не
      // получилось». With both known it reads like «Соколов П.: Нет кабеля».
      const name = formatDisplayName(names.get(userId)) || tx('Исполнитель');
      return `${name}: ${outcomeNote || tx('не получилось')}`;
    })
    .join('\n');

/**
 * Puts the urgency before the date, as in «просрочено · » and then the date. A calm task gets the
 * date alone, and without a date there is no word of urgency either.
 */
function dueText(dueDate: string | null, urgency: TaskRowView['urgency']): string {
  const date = formatDueDate(dueDate);
  if (!date || urgency === 'calm') return date;
  return `${tx(urgency === 'overdue' ? 'просрочено' : 'сегодня')} · ${date}`;
}
