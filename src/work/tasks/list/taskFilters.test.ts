/*
 * Checks filtering, sorting and search on five small tasks around a fixed noon, so the results
 * don't depend on the day of the run. Titles serve as ids, and the expected lists are compared in
 * order.
 */
import { expect, test } from 'vitest';
import type { Task } from '../../../core/tasks/taskTypes.ts';
import { filterTasks, NO_FILTER, searchTasks, sortTasks, type TaskFilter } from './taskFilters.ts';

/**
 * Months count from zero: this is 5 March 2026, local time.
 */
const now = new Date(2026, 2, 5, 12);
const day = (date: number) => new Date(2026, 2, date, 12).toISOString();
const task = (title: string, fields: Partial<Task>) =>
  ({ id: title, title, description: '', status: 'todo', due_date: null, created_at: day(1), ...fields }) as Task;

/**
 * The first task names its person in `assignee_id`, the third only through the map in `context`,
 * so both sources are covered. The finished one is past its date but must not count as overdue.
 */
const tasks = [
  task('просрочена', { due_date: day(4), assignee_id: 'petr' }),
  task('сегодня', { due_date: day(5) }),
  task('позже', { due_date: day(9), created_at: day(3) }),
  task('на проверке', { status: 'review', due_date: day(8) }),
  task('готова', { status: 'done', due_date: day(4) }),
];
const context = {
  assigneeIds: new Map([['позже', ['anna', 'petr']]]),
  userId: 'anna',
  period: { from: '', to: '' },
  now,
};
const titles = (shown: readonly Task[]) => shown.map(({ title }) => title);

// Each row changes only the named fields of `NO_FILTER`. In the last one, the first task drops out
// by its `assignee_id`, the third by the map and the last two by their status, which leaves one.
test.each<[Partial<TaskFilter>, string[]]>([
  [{}, ['просрочена', 'сегодня', 'позже', 'на проверке', 'готова']],
  [{ preset: 'today' }, ['просрочена', 'сегодня', 'на проверке']],
  [{ preset: 'attention' }, ['просрочена', 'на проверке']],
  [{ preset: 'mine' }, ['позже']],
  [{ status: 'overdue' }, ['просрочена']],
  [{ status: 'done' }, ['готова']],
  [{ assignee: 'petr' }, ['просрочена', 'позже']],
  [{ assignee: 'unassigned', status: 'todo' }, ['сегодня']],
])('%o', (filter, expected) =>
  expect(titles(filterTasks(tasks, { ...NO_FILTER, ...filter }, context))).toEqual(expected),
);

test('a period counts the days on which tasks were made', () => {
  // The same day at both ends still covers that whole day: the task made at noon on 3 March stays,
  // those of 1 March go.
  const period = { from: '2026-03-03', to: '2026-03-03' };
  expect(titles(filterTasks(tasks, NO_FILTER, { ...context, period }))).toEqual(['позже']);
});

test('ready-made lists stand by due date, all tasks as chosen', () => {
  const some = tasks.slice(0, 3);
  // The other two were made at the same moment, so they keep the order they came in.
  expect(titles(sortTasks(some, 'all', 'created_desc'))).toEqual(['позже', 'просрочена', 'сегодня']);
  expect(titles(sortTasks(some, 'today', 'created_desc'))).toEqual(['просрочена', 'сегодня', 'позже']);
});

test('a task is found by what its row shows, and not by the hidden marks of its description', () => {
  const materials = JSON.stringify({ op: 'issued', qty: 2, n: 'Кабель ВВГ', id: 'a42b' });
  const place = encodeURIComponent(JSON.stringify({ o: 'Лесная 12', c: 'Орлова' }));
  const wiring = task('Щиток', { description: `Ёмкость воды<!--zv:${materials}--><!--ztc:1:${place}-->` });
  const found = (query: string) => searchTasks([...tasks, wiring], query).includes(wiring);
  // The words may lie in different parts of the task, in any case, and a query with "е" finds "ё".
  expect(['щиток емкость', 'лесная', 'ОРЛОВА', 'кабель'].map(found)).toEqual([true, true, true, true]);
  // Two of the three words are there, but one that is missing is enough to refuse the task.
  expect(['a42b', 'issued', 'щиток лес нет'].map(found)).toEqual([false, false, false]);
});
