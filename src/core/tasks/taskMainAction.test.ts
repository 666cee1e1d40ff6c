/*
 * Checks which single button a user gets for a task, or that there is none. Each row overrides
 * only the fields that matter to it.
 */
import { expect, test } from 'vitest';
import { pickTaskMainAction, type TaskMainActionState } from './taskMainAction.ts';

/**
 * By itself this state gives no button: the user is neither assigned nor an editor. Its live
 * assignee is also why `canEdit` alone yields null below, while the row without one yields `done`.
 */
const open: TaskMainActionState = { status: 'todo', aggregateReady: false, canEdit: false, hasLiveAssignee: true };

test.each([
  ['an editor closes a reviewed task', { status: 'review', aggregateReady: true, canEdit: true }, 'finalize'],
  [
    'so does who did it',
    { status: 'review', aggregateReady: true, myStatus: 'accepted', myOutcome: 'done' },
    'finalize',
  ],
  ['an invitation is answered first', { myStatus: 'pending', canEdit: true }, 'accept'],
  ['an accepted task is done', { myStatus: 'accepted' }, 'done'],
  ['a task of nobody is done by an editor', { canEdit: true, hasLiveAssignee: false }, 'done'],
  ['a task of others is not', { canEdit: true }, null],
  ['nor is an answered one', { myStatus: 'accepted', myOutcome: 'failed' }, null],
  ['a postponed task has no button', { status: 'blocked', myStatus: 'pending' }, null],
])('%s', (_, state, action) => expect(pickTaskMainAction({ ...open, ...state })).toBe(action));
