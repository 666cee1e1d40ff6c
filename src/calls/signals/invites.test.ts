import { expect, test } from 'vitest';
import { type Notice, pushPayload } from '../../../supabase/functions/jobs/pushPayload.ts';
import { normalizePushPayload } from '../../core/navigation/pushPayload.ts';
import { parseCallLink, stripCallParams } from './callLink.ts';
import { dispatchIncomingCall, subscribeIncomingCalls } from './incomingBus.ts';
import { decideIncomingInvite, type InviteFacts } from './inviteDecision.ts';
import { inviteAppliedKey } from './inviteMemory.ts';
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
const ring = { conversationId: 'chat', fromId: 'anna', fromName: 'Крылова А.', kind: 'video', notificationId: 'call' };

test.each([
  ['the broadcast', parseIncomingCall(ring)],
  ['the row', parseIncomingCall(row)],
  ['the push', parseIncomingCall(push)],
  ['the tap on the push', parseIncomingCall(normalizePushPayload(push))],
  ['the link', parseCallLink('?call=1&c=chat&k=v&id=call&title=Крылова+А.')],
])('%s is known as the same call', (_, invite) => {
  expect(invite).toMatchObject({ conversationId: 'chat', kind: 'video', fromName: 'Крылова А.' });
  expect(inviteAppliedKey(invite!)).toBe('chat:call');
});

test.each([
  [
    'a message that speaks of a call',
    pushPayload({ ...row, type: 'direct_message', entity_type: 'direct_chat' }, null),
  ],
  ['a tapped task', normalizePushPayload({ type: 'task', entity_id: 'task', title: 'Позвонить', fromId: 'anna' })],
  ['a ring without a chat', { ...ring, conversationId: ' ' }],
  ['a ring with fields that are no texts', { ...ring, conversationId: { toString: 1 } }],
  ['nothing', null],
])('%s does not ring', (_, payload) => expect(parseIncomingCall(payload)).toBeNull());

test.each([
  [{ created_at: row.created_at }, Date.parse(row.created_at)],
  [{ created_at: '1772618400000' }, 1772618400000],
  [{ createdAt: 1772618400000 }, 1772618400000],
  [{ created_at: 'вчера' }, undefined],
])('the time of %j', (stamp, time) => expect(parseIncomingCall({ ...ring, ...stamp })?.createdAt).toBe(time));

const NOW = 1_000_000;
const idle: InviteFacts = {
  myId: 'petr',
  inviteFromId: 'anna',
  inviteConversationId: 'chat',
  inviteAt: null,
  alreadyApplied: false,
  phase: 'idle',
  liveConversationId: null,
  dismissedAt: null,
  now: NOW,
};

test.each<[string, Partial<InviteFacts>, string]>([
  ['his own ring', { inviteFromId: 'petr', phase: 'dial' }, 'ignore'],
  ['a repeat', { alreadyApplied: true }, 'ignore'],
  ['placed before the last one was dismissed', { dismissedAt: NOW, inviteAt: NOW }, 'ignore'],
  ['placed right after it', { dismissedAt: NOW, inviteAt: NOW + 1 }, 'apply'],
  ['without a time, 30 s after a dismissal', { dismissedAt: NOW - 30_000 }, 'ignore'],
  ['without a time, 50 s after it', { dismissedAt: NOW - 50_000 }, 'apply'],
  ['of the person whom he is calling', { phase: 'out', liveConversationId: 'chat' }, 'ignore'],
  ['of somebody else meanwhile', { phase: 'out', liveConversationId: 'other' }, 'busy'],
])('an invite: %s', (_, facts, decision) => expect(decideIncomingInvite({ ...idle, ...facts })).toBe(decision));

test('calls that come before the sign-in wait for it, and are handed over once', () => {
  const heard: string[] = [];
  const listen = () => subscribeIncomingCalls(({ conversationId }) => heard.push(conversationId));
  for (const entity_id of ['first', 'second']) dispatchIncomingCall({ ...row, entity_id });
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
