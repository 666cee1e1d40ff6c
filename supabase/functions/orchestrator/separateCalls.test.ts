/*
 * Checks that a comment sent with a task edit becomes a call of its own, placed first, and that
 * the edit remains only if another field has a value.
 */
import { expect, test } from 'vitest';
import { modelTools } from '../../../src/assistant/engine/orchestrator/modelTools.ts';
import { commentApart } from './separateCalls.ts';

const offered = modelTools({
  userId: 'me',
  workspaceId: 'mine',
  isTeam: false,
  isOwner: true,
  canEdit: true,
  visibleTabs: null,
});
const EDIT = 'UPDATE_TASK_DRAFT';
/**
 * Matched loosely, because the comment call also carries the other fields of the edit, such as the
 * status in the second case.
 */
const comment = { type: 'ADD_TASK_COMMENT', given: expect.objectContaining({ id: 'т1', content: 'Мастер в среду' }) };

test.each([
  [{ task_id: 'т1', comment: 'Мастер в среду', due_date: '' }, [comment]],
  [
    { id: 'т1', comment: 'Мастер в среду', status: 'done' },
    [comment, { type: EDIT, given: { id: 'т1', status: 'done' } }],
  ],
  [{ id: 'т1', description: 'Мастер в среду' }, [{ type: EDIT, given: { id: 'т1', description: 'Мастер в среду' } }]],
])('a comment within an edited task is one: %o', (given, calls) => {
  expect(commentApart({ type: EDIT, given }, offered)).toEqual(calls);
});
