/*
 * Runs the team starters through the gate for an owner, an editor and two kinds of reader.
 */
import { expect, test } from 'vitest';
import { isOffered, TEAM_STARTER_OPTIONS } from './chatSuggestions.ts';

/**
 * Each row's rights are spread over this, so the owner's row overrides `isOwner`.
 */
const MEMBER = { userId: 'semyon', workspaceId: 'crew', isTeam: true, isOwner: false };

test.each([
  ['an owner', { isOwner: true, canEdit: false, visibleTabs: [] }, 4],
  ['an editor', { canEdit: true, visibleTabs: null }, 4],
  [
    'a reader',
    { canEdit: false, visibleTabs: null },
    ['Проверить материалы', 'Подготовить документ', 'Сверить результат'],
  ],
  ['a reader of tasks', { canEdit: false, visibleTabs: ['tasks'] }, ['Сверить результат']],
])('%s is offered what would not be refused', (_, rights, expected) => {
  const offered = TEAM_STARTER_OPTIONS.filter(
    ({ asksFor }) => !asksFor || isOffered(asksFor, { ...MEMBER, ...rights }),
  ).map(({ label }) => label);
  // A number checks only how many are offered; a list checks which ones and their order.
  expect(typeof expected === 'number' ? offered.length : offered).toEqual(expected);
});
