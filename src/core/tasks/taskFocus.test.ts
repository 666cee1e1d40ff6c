/*
 * Checks which tasks are late, due today or in need of a person, how they sort by due date, and
 * how a briefing puts the counts into words. Every date is set against a fixed moment, so the
 * results do not depend on the day of the run.
 */
import { expect, test } from 'vitest';
import { writeBriefing } from './briefing.ts';
import { compareByDueDate, isTaskDueToday, isTaskOverdue, needsAttention } from './taskFocus.ts';

/**
 * Noon on 5 March 2026, as months count from 0. Both helpers build local times, so "yesterday" and
 * "tonight" keep their meaning in whatever time zone the tests run.
 */
const now = new Date(2026, 2, 5, 12);
const at = (day: number, hour: number, minute = 0) => new Date(2026, 2, day, hour, minute).toISOString();

// Lateness goes by the day, not the hour: midnight of the 5th has passed by noon, yet the task is
// still only due today.
test.each([
  ['yesterday evening', at(4, 23, 59), 'todo', { overdue: true, today: false }],
  ['this morning', at(5, 0), 'todo', { overdue: false, today: true }],
  ['tonight', at(5, 23, 59), 'in_progress', { overdue: false, today: true }],
  ['done in time', at(4, 12), 'done', { overdue: false, today: false }],
  ['waiting for confirmation', at(4, 12), 'awaiting_confirm', { overdue: false, today: false }],
  ['no due date', null, 'todo', { overdue: false, today: false }],
])('%s', (_, due, status, expected) =>
  expect({ overdue: isTaskOverdue(due, status, now), today: isTaskDueToday(due, status, now) }).toEqual(expected),
);

test.each(['America/New_York', 'Europe/Berlin', 'Asia/Kamchatka'])(
  'in %s a whole day is late when it is over',
  (timeZone) => {
    // The Swedish locale writes dates as YYYY-MM-DD, so comparing the strings compares the days.
    const calendar = (moment: Date) => moment.toLocaleDateString('sv', { timeZone });
    // Midnight by UTC and midnight in Moscow both stand for the 5th.
    for (const due of ['2026-03-05T00:00:00+00:00', '2026-03-04T21:00:00+00:00']) {
      // At 11:00 UTC it is the 5th in all three zones: 06:00 in New York, 12:00 in Berlin, 23:00
      // in Kamchatka.
      expect(isTaskOverdue(due, 'todo', new Date('2026-03-05T11:00Z'), calendar)).toBe(false);
      expect(isTaskOverdue(due, 'todo', new Date('2026-03-06T11:00Z'), calendar)).toBe(true);
    }
  },
);

test('a task needs somebody when it is late, due, in review, or new and without a date', () => {
  const task = { status: 'todo', due_date: null, created_at: at(5, 9) } as const;
  expect(needsAttention(task, now)).toBe(true);
  expect(needsAttention({ ...task, created_at: at(4, 9) }, now)).toBe(false);
  expect(needsAttention({ ...task, due_date: at(6, 9) }, now)).toBe(false);
  // Review asks for attention by itself, although the due date is four days off.
  expect(needsAttention({ ...task, status: 'review', due_date: at(9, 9) }, now)).toBe(true);
});

// Null and «скоро» both sort as infinity and compare as equal, so the stable sort leaves them in
// their given order.
test('tasks without a readable date come last', () => {
  const dates = [null, at(6, 9), 'скоро', at(4, 9)].map((due_date) => ({ due_date }));
  expect(dates.sort(compareByDueDate).map(({ due_date }) => due_date)).toEqual([at(4, 9), at(6, 9), null, 'скоро']);
});

// At most two names are written out and the rest become a number, «+1» for three people; without
// names the line falls back to the count.
test.each([
  [0, 0, [], 'Срочных событий нет'],
  [1, 0, [], 'одна просрочена'],
  [3, 2, ['Анна', 'Пётр'], 'просрочено 3 · Анна и Пётр не подтвердили'],
  [0, 3, ['Анна', 'Пётр', 'Олег'], 'Анна, Пётр +1 не подтвердили'],
  [0, 3, [], 'ожидают подтверждения: 3'],
])('a briefing of %i late tasks and %i silent people', (overdue, people, names, line) =>
  expect(writeBriefing(overdue, people, names).line).toBe(line),
);
