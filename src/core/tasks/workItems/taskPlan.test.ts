/*
 * Checks a task's plan at its two gates, the normalizing of raw input and the validation before
 * saving, and then the search for overlapping tasks. The functions are called directly with small
 * literals, without a server or a device. The rows of the table sit mostly at the edge of a limit,
 * such as 168 hours against 168.5.
 */
import { expect, test } from 'vitest';
import { findOverlappingTasks, type ScheduledTask } from './overlap.ts';
import { normalizeTaskPlanFields, validateTaskPlan } from './taskPlan.ts';

test.each([
  [
    { checklist: ['Замер', { id: 'x', text: ' Монтаж ', done: 'true' }] },
    { checklist: [{ text: 'Замер' }, { id: 'x', text: 'Монтаж', done: false }] },
  ],
  [
    { estimated_hours: 168, repeat_rule: null },
    { estimated_hours: 168, repeat_rule: null },
  ],
  [{ checklist: Array(101).fill('x') }, 'Некорректный список пунктов'],
  [{ checklist: ['x'.repeat(501)] }, 'Укажите текст каждого пункта'],
  [{ repeat_rule: { frequency: 'daily', interval: 1.5 } }, 'Уточните период повторения'],
  [{ estimated_hours: 168.5 }, 'Уточните длительность задачи'],
  [{ depends_on: ['Осмотр'] }, 'Уточните предшествующие задачи'],
])('plan %#', (input, expected) => {
  // A string in the table is the message to be thrown. An object is matched in part, so the random
  // id given to 'Замер' needs no mention.
  if (typeof expected === 'string') expect(() => normalizeTaskPlanFields(input)).toThrow(expected);
  else expect(normalizeTaskPlanFields(input)).toMatchObject(expected);
});

test('a repeating task ends after its first day at the earliest', () => {
  // 22:30 UTC is 01:30 on 6 March in Moscow, so an end on 5 March already lies before the first
  // day.
  const plan = { id: 'a', due_date: '2026-03-05T22:30:00Z' };
  const until = (day: string) => ({ ...plan, repeat_rule: { frequency: 'daily' as const, interval: 1, until: day } });
  expect(validateTaskPlan(until('2026-03-06'))).toBeNull();
  expect(validateTaskPlan(until('2026-03-05'))).toBe('Конец повторения не может быть раньше первого срока.');
});

test('tasks of one person overlap when the hours of the first reach the second', () => {
  const task = (id: string, hour: number, estimated_hours: number) =>
    ({ id, due_date: `2026-03-05T${hour}:00:00Z`, estimated_hours, assignee_id: 'i', status: 'todo' }) as ScheduledTask;
  // The first task runs from 10:00 to 11:00 and only touches the second; with 1.5 hours it lasts
  // until 11:30 and both are reported.
  expect(findOverlappingTasks([task('b', 11, 1), task('a', 10, 1)], new Map())).toEqual(new Set());
  expect(findOverlappingTasks([task('b', 11, 1), task('a', 10, 1.5)], new Map())).toEqual(new Set(['a', 'b']));
  expect(findOverlappingTasks([task('b', 11, 1), task('a', 10, 1.5)], new Map([['a', ['other']]]))).toEqual(new Set());
});
