/*
 * Checks the small rules around a conversation: what clearing hides, which history cursors are
 * accepted, how long a send may take, which text holds an invite code and what a chat request
 * still permits. Each table calls one function directly, with no backend or rendering.
 */
import { expect, test } from 'vitest';
import { historyCursorFilter } from './history.ts';
import { parseInviteCode } from './inviteCode.ts';
import { filterHiddenMessages } from './messageRules.ts';
import { directChatRequestGate } from './requestGate.ts';
import { sendTimeLimit } from './sendMessage.ts';

const at = (id: string, seconds: string) => ({ id, created_at: `2026-03-05T10:00:${seconds}+00:00` });
const idsOf = (messages: { id: string }[]) => messages.map(({ id }) => id);

test('clearing hides up to its very moment, and nothing after it', () => {
  // The cut-off is inclusive: the message at 05 goes, the one a millisecond later stays. The last
  // is later still and goes by its id alone.
  const messages = [at('before', '04'), at('with', '05'), at('after', '05.001'), at('hidden', '06')];
  const hidden = { hiddenIds: ['hidden'], clearedAt: at('', '05').created_at };
  expect(idsOf(filterHiddenMessages(messages, hidden))).toEqual(['after']);
});

// The first cursor has a bad id, the second a time without a zone, the third a valid time with
// more text behind it.
test.each([
  { id: 'x),id.gt.0', created_at: '2026-03-05T10:00:00Z' },
  { id: crypto.randomUUID(), created_at: '2026-03-05T10:00:00' },
  { id: crypto.randomUUID(), created_at: '2026-03-05T10:00:00Z,nonce.eq.plain' },
])('no filter is built from the cursor %j', (cursor) => {
  expect(() => historyCursorFilter(cursor)).toThrow('Некорректный курсор истории');
});

test('a send gets more time the more it has to upload', () => {
  // Sizes are in units of 16,384 bytes and add up across files: 60 and 40 give 100 seconds. Small
  // sends have a floor, and the largest is capped.
  const limits = [[], [6], [60, 40], [1e9]].map((sizes) => sendTimeLimit(sizes.map((n) => ({ size: n * 16_384 }))));
  expect(limits).toEqual([12_000, 45_000, 100_000, 2_147_483_647]);
});

// Spaces, dashes, letter case and leading words don't matter, but the length does. The last text
// has six characters, of which the letters are Cyrillic.
test.each([
  [' #k7m2qx ', 'K7M2QX'],
  ['AB12CD34', 'AB12CD34'],
  ['AB12C', null],
  ['AB12CD345', null],
  ['ID · E29B541C', 'E29B541C'],
  ['Мой код e29b-541c', 'E29B541C'],
  ['мой ID «e29b–541c».', 'E29B541C'],
  ['Код: E29B 541C', 'E29B541C'],
  ['Код пространства: e29b541c', 'E29B541C'],
  ['Team code E29B541C', 'E29B541C'],
  ['Code review', null],
  ['Anna Lee', null],
  ['АВ12СЕ', null],
])('the invite code in %j', (text, code) => expect(parseInviteCode(text)).toBe(code));

test.each([
  ['anna', 'pending', 0, ['outbound', 'allowOne']],
  ['anna', 'pending', 1, ['outbound', 'lockComposer']],
  ['petr', 'pending', 0, ['inbound', 'lockComposer']],
  ['anna', 'accepted', 1, []],
])('%s under a request that is %s, with %i messages written', (userId, status, written, holds) => {
  const request = { id: 'r', from_id: 'anna', to_id: 'petr', status, created_at: '', conversation_id: 'c' };
  const gate = Object.entries(directChatRequestGate(userId, request, written));
  // Only the names of truthy fields are compared, in the order the gate returns them.
  expect(gate.filter(([, value]) => value).map(([name]) => name)).toEqual(holds);
});
