import { currentTime } from '../time/currentTime.ts';
import { formatLocalDate, isWholeDay } from '../time/dueDates.ts';
import { toMoscowDate } from '../time/moscowDays.ts';
import type { Task } from './taskTypes.ts';

/** What needs a person today, by the calendar of their device. */
const CALM_STATUSES = ['done', 'blocked', 'awaiting_confirm'];

export function startOfDay(now: Date): number {
  return new Date(now.getFullYear(), now.getMonth(), now.getDate()).getTime();
}

/** The day of a moment: on the device's calendar, or on whose the caller has. */
type Calendar = (moment: Date) => string;

/** A deadline that means a whole day is the same day everywhere: in New York, too, the 5th is late on the 6th. */
const dueDay = (dueDate: string, calendar: Calendar): string =>
  isWholeDay(dueDate) ? toMoscowDate(dueDate) : calendar(new Date(dueDate));

export function isTaskOverdue(
  dueDate: string | null | undefined,
  status: string,
  now = currentTime(),
  calendar: Calendar = formatLocalDate,
): boolean {
  if (!dueDate || CALM_STATUSES.includes(status)) return false;
  return dueDay(dueDate, calendar) < calendar(now);
}

export function isTaskDueToday(dueDate: string | null | undefined, status: string, now = currentTime()): boolean {
  if (!dueDate || CALM_STATUSES.includes(status)) return false;
  return dueDay(dueDate, formatLocalDate) === formatLocalDate(now);
}

export function needsAttention(task: Pick<Task, 'status' | 'due_date' | 'created_at'>, now = currentTime()): boolean {
  const { status, due_date: dueDate } = task;
  if (status === 'done' || status === 'blocked') return false;
  if (status === 'review' || status === 'awaiting_confirm') return true;
  return dueDate
    ? isTaskOverdue(dueDate, status, now) || isTaskDueToday(dueDate, status, now)
    : formatLocalDate(new Date(task.created_at)) === formatLocalDate(now);
}

/** Tasks without a readable due date stand after all others. */
export function compareByDueDate(a: Pick<Task, 'due_date'>, b: Pick<Task, 'due_date'>): number {
  const [first, second] = [dueTime(a), dueTime(b)];
  return first === second ? 0 : first - second;
}

function dueTime({ due_date }: Pick<Task, 'due_date'>): number {
  const time = Date.parse(due_date ?? '');
  return Number.isNaN(time) ? Number.POSITIVE_INFINITY : time;
}
