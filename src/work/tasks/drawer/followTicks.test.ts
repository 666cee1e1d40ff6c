/*
 * Checks which changes to a stored task an open edit can absorb and which end it as a conflict.
 * `follow` plays one case: an edit with two renamings meets a newer row made from `TASK` and the
 * overrides of that case.
 */
import { expect, test } from 'vitest';
import type { Task } from '../../../core/tasks/taskTypes.ts';
import { followTicks } from './followTicks.ts';
import { formOfTask } from './taskForm.ts';

const STEPS = [
  { id: '1', text: 'Замерить трассу', done: false },
  { id: '2', text: 'Подписать группы', done: false },
];
const TASK = {
  title: 'Щиток',
  description: '',
  status: 'todo',
  checklist: STEPS,
  updated_at: '2026-03-05T09:00:00Z',
} as unknown as Task;
const petr = ['petr'];

/** Анна has renamed the task and its second step when the newer row arrives. */
function follow(newer: Partial<Task>, assigneeIds = petr) {
  // Only the text of the second step differs, so a test can tell the edit's wording from the ticks
  // of the newer row.
  const renamed = [STEPS[0]!, { ...STEPS[1]!, text: 'Подписать линии' }];
  const form = { ...formOfTask(TASK, assigneeIds), title: 'Щиток на Лесной', checklist: renamed };
  const task = { ...TASK, updated_at: '2026-03-05T10:00:00Z', ...newer };
  return followTicks({ form, baseline: { task: TASK, assigneeIds } }, { task, assigneeIds });
}

test('an edit goes on when somebody takes the task and ticks a step', () => {
  const ticked = [{ ...STEPS[0]!, done: true }, STEPS[1]!];
  const edit = follow({ checklist: ticked, status: 'in_progress' });
  // The baseline has moved to the newer row, so the next save is compared with 10:00 and not
  // 09:00.
  expect(edit?.baseline.task.updated_at).toBe('2026-03-05T10:00:00Z');
  expect(edit?.form).toMatchObject({
    title: 'Щиток на Лесной',
    status: 'in_progress',
    checklist: [{ done: true }, { text: 'Подписать линии', done: false }],
  });
});

// The first two rows give no people, so `follow` falls back to one assignee. The last passes an
// empty list: with nobody assigned, a new status cannot come from an assignee's answer and counts
// as a conflict.
test.each<[string, Partial<Task>, string[]?]>([
  ['another title', { title: 'Щит' }],
  ['a step less', { checklist: STEPS.slice(1) }],
  ['a status that somebody has chosen', { status: 'in_progress' }, []],
])('%s is a conflict', (_, newer, people) => expect(follow(newer, people)).toBeNull());
