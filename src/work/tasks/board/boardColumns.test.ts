/*
 * Checks how tasks are spread over the stage columns and the days of a week, and in what order
 * they stand there. The helpers build tasks with just the fields the column code reads, and reduce
 * columns to their titles for comparison.
 */
import { expect, test } from 'vitest';
import type { Task } from '../../../core/tasks/taskTypes.ts';
import { type BoardColumn, stageColumns, weekColumns } from './boardColumns.ts';

const task = (title: string, status: string, due_date: string | null = null) => ({ title, status, due_date }) as Task;
const titles = (columns: BoardColumn[]) => columns.map(({ tasks }) => tasks.map(({ title }) => title));

test('the board puts what waits or is put off under planned', () => {
  const tasks = ['todo', 'blocked', 'awaiting_confirm', 'in_progress', 'review', 'done', 'cancelled'];
  expect(titles(stageColumns(tasks.map((status) => task(status, status))))).toEqual([
    ['todo', 'blocked', 'awaiting_confirm'],
    ['in_progress'],
    ['review'],
    ['done', 'cancelled'],
  ]);
});

test('a week shows each task on its Moscow day, earlier ones first', () => {
  // 22:00 UTC on 2 March is 01:00 on 3 March in Moscow, so the first task belongs to Tuesday and
  // leads it.
  const tasks = [
    task('ночь на вторник', 'todo', '2026-03-02T22:00:00+00:00'),
    task('вечер вторника', 'todo', '2026-03-03T15:00:00+00:00'),
    task('весь вторник', 'todo', '2026-03-03T00:00:00+00:00'),
    task('другая неделя', 'todo', '2026-03-09T09:00:00+00:00'),
    task('когда-нибудь', 'todo'),
  ];
  // 8 March is a Sunday, the last day of the week that began on the 2nd; the task of the 9th
  // therefore appears nowhere.
  const columns = weekColumns(tasks, '2026-03-08');
  expect(columns.map(({ label }) => label).slice(0, 2)).toEqual(['пн, 2 мар.', 'вт, 3 мар.']);
  expect(titles(columns)).toEqual([
    [],
    ['ночь на вторник', 'весь вторник', 'вечер вторника'],
    ...Array(5).fill([]),
    ['когда-нибудь'],
  ]);
});
