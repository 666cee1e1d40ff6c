/*
 * Checks how stored messages are merged with those on the screen: which object survives, where a
 * thread may begin and where late answers go. `toBe` is used where the very same list has to come
 * back, not an equal one.
 */
import { expect, test } from 'vitest';
import type { ThreadMessage } from './assistantThread.ts';
import { fromWholeTurn, mergeFreshMessages } from './mergeMessages.ts';

const message = (id: string, more: Partial<ThreadMessage> = {}): ThreadMessage => ({
  id,
  role: 'assistant',
  content: id,
  mode: null,
  proposed_actions: null,
  attachments: null,
  workspace_id: 'own',
  created_at: '',
  ...more,
});

test('an unchanged reload keeps the very list', () => {
  // `unsent: false` against no `unsent` is no change, because the comparison leaves that field
  // out.
  const shown = [message('a'), message('b', { unsent: false })];
  expect(mergeFreshMessages(shown, [message('a'), message('b')], () => false)).toBe(shown);
});

test('what only this device knows outlives a reload, and what was deleted elsewhere goes', () => {
  const file = { url: 'data:', name: 'лист.pdf', type: 'application/pdf' };
  const shown = [
    message('deleted'),
    message('with file', { attachments: [file] }),
    message('edited', { content: 'newer' }),
    message('offline', { unsent: true }),
    message('tmp-voice'),
  ];
  const fresh = [message('with file', { content: 'Готово.' }), message('edited'), message('from elsewhere')];
  // Stored rows come first, then the local messages without a row. The file survives because the
  // local copy has one attachment and the row none.
  expect(mergeFreshMessages(shown, fresh, ({ id }) => id === 'edited')).toMatchObject([
    { content: 'Готово.', attachments: [file] },
    { content: 'newer' },
    { id: 'from elsewhere' },
    { id: 'offline' },
    { id: 'tmp-voice' },
  ]);
});

test.each([
  ['closing a b', 'a b'],
  ['a closing b', 'a closing b'],
  ['greeting reminder', 'greeting reminder'],
])('of %s the thread begins with a whole turn: %s', (read, shown) => {
  // One-letter ids become user messages. In 'closing a b' the first is at index 1, so the slice
  // starts there; 'greeting reminder' has none, and -1 is raised to 0.
  const list = read.split(' ').map((id) => message(id, id.length === 1 ? { role: 'user' } : {}));
  expect(fromWholeTurn(list).map(({ id }) => id)).toEqual(shown.split(' '));
});

test('an order that waited for the network is answered in its own turn, whatever was said meanwhile', () => {
  const order = (id: string) => message(id, { role: 'user' });
  const answer = (id: string, answers: string) => message(id, { answers });
  const fresh = [
    order('first'),
    message('no network'),
    order('second'),
    order('third'),
    answer('to the third', 'third'),
    message('done'),
    answer('to the first', 'first'),
    answer('to the second', 'second'),
    answer('to one long ago', 'gone'),
  ];
  const shown = mergeFreshMessages([], fresh, () => false);
  // 'to the first' moves from index 6 to 2, before 'second'; then 'to the second' from 7 to 4,
  // before 'third'. The order 'gone' is not in the list, so its answer stays put.
  expect(shown.map(({ id }) => id)).toEqual([
    'first',
    'no network',
    'to the first',
    'second',
    'to the second',
    'third',
    'to the third',
    'done',
    'to one long ago',
  ]);
  expect(mergeFreshMessages(shown, fresh, () => false)).toBe(shown);
});
