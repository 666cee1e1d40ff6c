import { expect, test } from 'vitest';
import { describeNotification } from './describeNotification.ts';
import { callOpenUrl, pushBag } from './pushBag.ts';

const CALL = { requireInteraction: true, actions: [{ action: 'answer' }, { action: 'decline' }] };
const QUIET = { requireInteraction: false, renotify: false, actions: [] };

test.each([
  ['no data', '', 'Duroz', { body: 'Новое уведомление', tag: undefined, ...QUIET }],
  ['plain text', 'Привет', 'Duroz', { body: 'Привет', ...QUIET }],
  ['nested texts', { title: 'a', notification: { title: 'Анна', entity_id: 'c1' } }, 'Анна', { tag: 'c1' }],
  ['a call', { type: 'dm_call', conversationId: 'c1' }, 'Duroz', { tag: 'call-c1', renotify: true, ...CALL }],
  // A browser refuses to show `renotify` without a tag.
  ['a call in words', { body: 'ВХОДЯЩИЙ звонок' }, 'Duroz', { tag: undefined, renotify: false, ...CALL }],
  ['a task about a call', { type: 'task_assigned', body: 'Разобрать входящий звонок' }, 'Duroz', QUIET],
])('%s', (_, push, title, options) => {
  const text = typeof push === 'string' ? push : JSON.stringify(push);
  expect(describeNotification(text)).toMatchObject({ title, options });
});

test('a call that has rung out is not shown', () => {
  const push = JSON.stringify({ type: 'dm_call', expires_at: '5000' });
  expect(describeNotification(push, 4999)).not.toBeNull();
  expect(describeNotification(push, 5000)).toBeNull();
});

test.each([
  [{ entity_id: 'c1', entity_type: 'dm_call_audio', title: 'A & B' }, false, '/?call=1&c=c1&k=a&title=A+%26+B'],
  [{ entity_id: 'c1', kind: 'video', id: 'n1' }, true, '/?call=1&c=c1&k=v&title=Duroz&id=n1&decline=1'],
  [{ type: 'dm_call' }, true, '/'],
])('the link of the call %j', (push, declines, link) => expect(callOpenUrl(pushBag(push), declines)).toBe(link));
