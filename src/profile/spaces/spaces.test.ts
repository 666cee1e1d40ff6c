/*
 * Checks the wording of refusals, the switching of sections, the member search and the drawing of
 * a new invite code. The tests call the functions directly with small hand-made rows and failures,
 * without a backend.
 */
import { expect, test } from 'vitest';
import type { TeamMember } from '../../core/workspace/members.ts';
import { regenerateInviteCode } from '../identity/regenerateInviteCode.ts';
import { searchMembers, toggledSections } from './memberRules.ts';
import { describeAcceptRefusal, describeApplyRefusal, describeInviteRefusal } from './refusalTexts.ts';

// The third case fits no fragment, so the backend's own advice must come through to the user
// unchanged in that part.
test.each([
  [describeInviteRefusal, 'Этот человек состоит в 3 командах, это предел.', 'Пользователь уже состоит в 3 общих'],
  [describeInviteRefusal, 'Этот человек запретил приглашения в команды.', 'в общие пространства'],
  [describeInviteRefusal, 'Этот человек подал заявку. Примите её в списке заявок.', 'Примите её'],
  [describeApplyRefusal, 'Вы состоите в 3 командах, это предел.', 'Вы уже состоите в 3 общих'],
  [describeAcceptRefusal, 'Вы состоите в 3 командах, это предел.', 'Вы уже состоите в 3 общих'],
])('%o words "%s"', (describe, message, text) => expect(describe({ message })).toContain(text));

test('closing one section of a member who had all keeps the other three', () => {
  expect(toggledSections({ visible_tabs: null } as TeamMember, 'documents')).toEqual([
    'tasks',
    'resources',
    'analytics',
  ]);
});

// In turn these cover a name typed without "ё", a code in lower case, the normalized work area of
// "Цех 2", and a blank query that finds everybody.
test.each([
  ['петр', ['1']],
  ['ab12', ['2']],
  ['в работе', ['1']],
  [' ', ['1', '2']],
])('searching members for %j', (query, ids) => {
  // The second row has no `member_id`, hence no person, and can be found through the `invite_code`
  // of the row itself.
  const rows = [
    { id: '1', member_id: 'petr', uchastok: 'Цех 2' },
    { id: '2', member_id: null, invite_code: 'AB12CD34' },
  ] as Partial<TeamMember>[] as TeamMember[];
  const people = { petr: { name: 'Пётр', code: 'FFFF0000', avatarUrl: null } };
  expect(searchMembers(rows, people, query).map(({ id }) => id)).toEqual(ids);
});

test('a code that somebody has is drawn anew, four times at most; another failure ends it', async () => {
  const tried: string[] = [];
  // Records each code before rejecting, so `tried` counts the attempts of both calls below.
  const refuse = (failure: object) => (code: string) => {
    tried.push(code);
    return Promise.reject(failure);
  };
  // 23505 is PostgreSQL's code for a broken unique constraint, here a code already taken.
  expect(await regenerateInviteCode('', refuse({ code: '23505' }))).toBeNull();
  expect(tried).toEqual(Array(4).fill(expect.stringMatching(/^[0-9A-F]{8}$/)));
  await expect(regenerateInviteCode('', refuse({ message: 'Failed to fetch' }))).rejects.toBeDefined();
  // Four attempts from the first call and a single one from the second, which must not be
  // repeated.
  expect(tried).toHaveLength(5);
});
