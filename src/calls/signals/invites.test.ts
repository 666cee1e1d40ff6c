/*
 * Checks that every road by which news of a call arrives leads to the same invite, and that
 * lookalikes give none. One notification row is sent through the backend's push builder, the
 * page's push normaliser and the link parser, so a field renamed in one of them shows up here. The
 * bus keeps its listeners and waiting calls at module level, so they carry over between tests.
 */
import { expect, test } from 'vitest';
import { type Notice, pushPayload } from '../../../supabase/functions/jobs/pushPayload.ts';
import { normalizePushPayload } from '../../core/navigation/pushPayload.ts';
import { parseCallLink, stripCallParams } from './callLink.ts';
import { dispatchIncomingCall, subscribeIncomingCalls } from './incomingBus.ts';
import { parseIncomingCall } from './invites.ts';

const row: Notice = {
  id: 'call',
  type: 'dm_call',
  entity_type: 'dm_call_video',
  entity_id: 'chat',
  workspace_id: null,
  title: 'Крылова А.',
  body: 'Входящий видеозвонок',
  created_at: '2026-03-04T10:00:00Z',
};
const push = pushPayload(row, { id: 'anna', name: 'Крылова А.', avatar: null });

// With the phone's own id in `id`, the result is still `call`, because `parseIncomingCall` reads
// `notification_id` and `notificationId` before `id`.
test.each([
  ['the row', parseIncomingCall(row)],
  ['the push', parseIncomingCall(push)],
  // Android gives each notification an id of its own.
  ['the push that a phone shows', parseIncomingCall({ id: '0:17', ...push })],
  ['the tap on the push', parseIncomingCall(normalizePushPayload(push))],
  ['the link', parseCallLink('?call=1&c=chat&k=v&id=call&title=Крылова+А.')],
])('%s is known as the same call', (_, invite) => expect(invite).toEqual({ conversationId: 'chat', callId: 'call' }));

// The third payload has every mark of a call but no usable chat: the blank id trims to nothing,
// and `String` would throw on the object.
test.each([
  [
    'a message that speaks of a call',
    pushPayload({ ...row, type: 'direct_message', entity_type: 'direct_chat' }, null),
  ],
  ['a tapped task', normalizePushPayload({ type: 'task', entity_id: 'task', title: 'Позвонить', fromId: 'anna' })],
  ['a call without a chat', { ...push, entity_id: ' ', conversationId: { toString: 1 } }],
  ['nothing', null],
])('%s is none', (_, payload) => expect(parseIncomingCall(payload)).toBeNull());

test('calls that come before the sign-in wait for it, and are handed over once', () => {
  const heard: string[] = [];
  const listen = () => subscribeIncomingCalls(({ conversationId }) => heard.push(conversationId));
  for (const entity_id of ['first', 'second']) dispatchIncomingCall({ ...row, entity_id });
  // Hears the two waiting calls and leaves at once. The queue is then empty, so the second
  // listener gets only `chat`.
  listen()();
  listen();
  dispatchIncomingCall(row);
  expect(heard).toEqual(['first', 'second', 'chat']);
});

test('only what belongs to the call leaves the address', () => {
  expect(stripCallParams('?call=1&from=mail&c=chat&callAction=secret')).toBe('?from=mail');
  expect(stripCallParams('c=chat&k=a')).toBe('');
  expect(parseCallLink('?type=recovery&c=chat')).toBeNull();
});
