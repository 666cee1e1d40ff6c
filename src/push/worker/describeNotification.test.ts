/*
 * Checks the notification built from the raw text of a push, and the link that opens a page for a
 * call. Expected options are matched in part, so a row names only the fields it is about. Calls
 * must stay on screen and offer both buttons, while other notices must do neither.
 */
import { expect, test } from 'vitest';
import { describeNotification } from './describeNotification.ts';
import { callOpenUrl, pushBag } from './pushBag.ts';

/**
 * The real actions also carry titles; a partial match lets them through but still requires exactly
 * these two, in this order.
 */
const CALL = { requireInteraction: true, actions: [{ action: 'answer' }, { action: 'decline' }] };
const QUIET = { requireInteraction: false, renotify: false, actions: [] };

test.each([
  ['no data', '', 'Duroz', { body: 'Новое уведомление', tag: undefined, ...QUIET }],
  ['plain text', 'Привет', 'Duroz', { body: 'Привет', ...QUIET }],
  ['nested texts', { title: 'a', notification: { title: 'Анна', entity_id: 'c1' } }, 'Анна', { tag: 'c1' }],
  ['a call', { type: 'dm_call', conversationId: 'c1' }, 'Duroz', { tag: 'call-c1', renotify: true, ...CALL }],
  // The clock of this device may be fast.
  ['a call that seems to be over', { type: 'dm_call', entity_id: 'c1', expires_at: 1 }, 'Duroz', { tag: 'call-c1' }],
  // A browser refuses to show `renotify` without a tag.
  ['a call in words', { body: 'ВХОДЯЩИЙ звонок' }, 'Duroz', { tag: undefined, renotify: false, ...CALL }],
  ['a task about a call', { type: 'task_assigned', body: 'Разобрать входящий звонок' }, 'Duroz', QUIET],
])('%s', (_, push, title, options) => {
  // Strings go in as they are, to reach the path for text that isn't JSON.
  const text = typeof push === 'string' ? push : JSON.stringify(push);
  expect(describeNotification(text)).toMatchObject({ title, options });
});

// Empty fields are left out of the link. Without a conversation id there is no call to name, so
// even a decline gives the plain address.
test.each([
  [{ entity_id: 'c1', entity_type: 'dm_call_audio', title: 'A & B' }, false, '/?call=1&c=c1&k=a&title=A+%26+B'],
  [{ entity_id: 'c1', kind: 'video', id: 'n1' }, true, '/?call=1&c=c1&k=v&title=Duroz&id=n1&decline=1'],
  [{ type: 'dm_call' }, true, '/'],
])('the link of the call %j', (push, declines, link) => expect(callOpenUrl(pushBag(push), declines)).toBe(link));
