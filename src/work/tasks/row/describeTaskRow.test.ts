/*
 * Checks what a row offers and says for the same task seen by different people. Helpers fill in a
 * plain task, an assignee's answer and a viewer without rights, so that a case names only what
 * matters to it. The main table covers the action; the last test covers giving a task up and the
 * reason shown for it.
 */
import { expect, test } from 'vitest';
import type { AssigneeState } from '../../../core/tasks/assignees/assigneeStates.ts';
import type { Task } from '../../../core/tasks/taskTypes.ts';
import { describeTaskRow } from './describeTaskRow.ts';

const names = new Map([
  ['anna', 'Анна Крылова'],
  ['petr', 'Пётр Соколов'],
]);
/**
 * Without further arguments this is an answer with no outcome yet, which is someone still at work.
 */
const answer = (userId: string, status: string, outcome: string | null = null, outcomeNote = '') =>
  ({ userId, status, outcome, outcomeNote, outcomeAt: null }) as AssigneeState;

/**
 * The overrides are spread last, so they win over the defaults. The viewer may not edit unless the
 * case says so.
 */
const look = (task: Partial<Task>, rows: AssigneeState[], viewer: { userId: string; canEdit?: boolean }) =>
  describeTaskRow({ title: 'Щиток', description: '', status: 'todo', due_date: null, ...task } as Task, rows, {
    canEdit: false,
    names,
    ...viewer,
  });

/**
 * Both people have reported, one with success and one without. Three cases share these rows and
 * differ only in who is looking.
 */
const reported = [answer('anna', 'accepted', 'done'), answer('petr', 'accepted', 'failed', 'Нет кабеля')];

// Each case is a title, the changes to the task, the assignee rows, the viewer and the expected
// action. `as const` makes the rows read-only, hence the copy that is passed to `look`.
test.each([
  ['nobody has it, an editor', {}, [], { userId: 'anna', canEdit: true }, 'finish'],
  ['nobody has it, a member', {}, [], { userId: 'anna' }, null],
  ['invited', {}, [answer('petr', 'pending')], { userId: 'petr' }, 'accept'],
  ['all reported, who has done it', { status: 'review' }, reported, { userId: 'anna' }, 'finish'],
  ['all reported, who has not', { status: 'review' }, reported, { userId: 'petr' }, null],
  ['all reported, the owner', { status: 'review' }, reported, { userId: 'olga', canEdit: true }, 'finish'],
  ['an edit waits for its team', { status: 'awaiting_confirm' }, [], { userId: 'anna', canEdit: true }, 'confirm'],
] as const)('%s: %o', (_, task, rows, viewer, action) => expect(look(task, [...rows], viewer).action).toBe(action));

test('only who works on a task can give it up, and the reason stands in the row', () => {
  // Petr has accepted and has no outcome yet, so he may give the task up. Anna isn't among the
  // rows, so she may not.
  const rows = [answer('petr', 'accepted')];
  expect([look({}, rows, { userId: 'petr' }).mayFail, look({}, rows, { userId: 'anna' }).mayFail]).toEqual([
    true,
    false,
  ]);
  // Only the failed outcome gives a line; Anna's success adds nothing to the reason.
  expect(look({}, reported, { userId: 'anna' }).failure).toBe('Соколов П.: Нет кабеля');
  // With no assignees the reason comes from the hidden mark in the description.
  expect(look({ description: '<!--zv-fail:Нет на складе-->' }, [], { userId: 'anna' }).failure).toBe('Нет на складе');
});
