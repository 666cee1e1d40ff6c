/*
 * Checks which sentence a person is shown for a task in a given state, and how a closed task is
 * classed. Each row spreads a base state and overrides what matters to its case, so the expected
 * text also shows which condition wins: an invitation still pending beats a task in review.
 */
import { expect, test } from 'vitest';
import { assigneeCue, closedOutcomeLabel } from './assignmentCue.ts';

const nobody = { myStatus: null, myOutcome: null, total: 0, reported: 0, status: 'in_progress', canEdit: false };
const mine = { ...nobody, myStatus: 'accepted' } as const;

test.each([
  ['invited, also in review', { ...nobody, myStatus: 'pending', status: 'review' }, 'Вам: принять или отказаться'],
  [
    'one of three has done it',
    { ...mine, myOutcome: 'done', total: 3, reported: 1 },
    'Ваш результат сохранён. 1 из 3.',
  ],
  ['could not do it', { ...mine, myOutcome: 'failed' }, 'Причина сохранена.'],
  ['the owner closes', { ...nobody, status: 'review', canEdit: true }, 'Все отчитались. Завершите запись ресурсов.'],
  ['the others wait', { ...nobody, status: 'review' }, 'Все отчитались. Завершаем задачу.'],
  ['declined', { ...nobody, myStatus: 'declined' }, undefined],
] as const)('%s', (_, state, text) => expect(assigneeCue(state)?.text).toBe(text));

test('a put-off task says so whatever was written last', () => {
  // Here the status outranks the closing comment's kind, which decides only for other statuses.
  expect(closedOutcomeLabel('blocked', 'unresolved').key).toBe('blocked');
  expect(closedOutcomeLabel('done', 'unresolved').key).toBe('unresolved');
  expect(closedOutcomeLabel('done', null).key).toBe('solution');
});
