/*
 * Sorts tasks into columns, by stage or by the days of a week. Both builders give the same filling
 * step a list of columns and a function that names a task's column, and get back new columns in
 * the given order.
 */
import { formatDate } from '../../../core/i18n/formats.ts';
import type { Task } from '../../../core/tasks/taskTypes.ts';
import { toMoscowDate, weekDatesOf } from '../../../core/time/moscowDays.ts';

export interface BoardColumn {
  key: string;
  /** A Russian name, or a day in the user's language. */
  label: string;
  tasks: Task[];
}

const STAGES = [
  { key: 'planned', label: 'Запланировано' },
  { key: 'in_progress', label: 'В работе' },
  { key: 'review', label: 'Проверка' },
  { key: 'done', label: 'Завершено' },
];
/** Older records ended in other ways too. */
const STAGE_OF: Record<string, string> = {
  in_progress: 'in_progress',
  review: 'review',
  done: 'done',
  failed: 'done',
  cancelled: 'done',
};

export function stageColumns(tasks: readonly Task[]): BoardColumn[] {
  return fillColumns(STAGES, tasks, ({ status }) => STAGE_OF[status] ?? 'planned');
}

/**
 * The key must equal what the week's key function yields for a task without a date, or such tasks
 * would vanish.
 */
const NO_DATE = { key: '', label: 'Без срока' };
const DAY_LABEL: Intl.DateTimeFormatOptions = { timeZone: 'UTC', weekday: 'short', day: 'numeric', month: 'short' };

/** Monday to Sunday of the week that holds the day, then what has no date. */
export function weekColumns(tasks: readonly Task[], day: string, locale?: string): BoardColumn[] {
  // Noon UTC formatted in UTC keeps the label on the key's own date in every device zone.
  const days = weekDatesOf(day).map((key) => ({
    key,
    label: formatDate(new Date(`${key}T12:00:00Z`), DAY_LABEL, locale),
  }));
  return fillColumns([...days, NO_DATE], tasks, ({ due_date }) => toMoscowDate(due_date ?? ''));
}

function fillColumns(
  columns: readonly Omit<BoardColumn, 'tasks'>[],
  tasks: readonly Task[],
  keyOf: (task: Task) => string,
): BoardColumn[] {
  const filled = new Map(columns.map((column) => [column.key, { ...column, tasks: [] as Task[] }]));
  // A task whose key matches no column is skipped silently; that is how other weeks are left out.
  for (const task of tasks) filled.get(keyOf(task))?.tasks.push(task);
  for (const column of filled.values()) column.tasks.sort(byDueText);
  return [...filled.values()];
}

/** Tasks without a date first. */
function byDueText(a: Task, b: Task): number {
  // Compared as text, which is time order as long as the dates share one format and offset. Equal
  // dates keep their incoming order.
  const [first, second] = [a.due_date ?? '', b.due_date ?? ''];
  return first < second ? -1 : Number(first > second);
}
