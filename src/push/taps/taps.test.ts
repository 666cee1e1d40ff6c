/*
 * Sends notification payloads through the real tap router, with accounts and chats on a test
 * server, and checks which window events come out. The setup prepares one quiet chat, one chat
 * with a ringing call and one team chat, and the cases use their ids. Listeners record events in
 * the shared `heard` object, which a test must reset before it routes a tap. The last test leaves
 * the router out and checks only how the queue holds and hands over taps.
 */
import { expect, test, vi } from 'vitest';
import { signUpUser } from '../../../server/testing/testServer.ts';
import { call, makeTeam } from '../../../supabase/tests/people.ts';
import { signUp } from '../../core/testing/accounts.ts';
import { createDevice } from '../../core/testing/page.ts';
import { openServer } from '../../core/testing/server.ts';

const server = await openServer();
const { id, page } = await signUp(server, await createDevice(server));
const me = { id, client: page.supabase as never };
const { user, client } = await signUpUser(server, { name: 'Ирина Белова' });
const irina = { id: user.id, client };
const space = await makeTeam(irina, me);
/**
 * No call rings in this chat, so a call notification that names it counts as an old one.
 */
const chat = await call(irina, 'open_or_create_direct_chat', { p_other: id });
const { user: caller, client: callerClient } = await signUpUser(server, { name: 'Анна Крылова' });
const anna = { id: caller.id, client: callerClient };
await makeTeam(anna, me);
const ringing = await call(anna, 'open_or_create_direct_chat', { p_other: id });
// Only this conversation has a live call, which is what keeps the router from opening the chat as
// well.
await call(anna, 'ring_dm_call', { p_conversation_id: ringing, p_kind: 'audio', p_started_at: new Date() });
const teamChat = await call(irina, 'ensure_team_group_conversation', { p_workspace_id: space });

/**
 * Static imports would be evaluated before any of the setup above; these modules load only once
 * the device and the accounts exist.
 */
const { routeNotificationTap } = await import('./tapRouter.ts');
const { queueNotificationTap, vudoTapRouterReady } = await import('./tapQueue.ts');
const { subscribeIncomingCalls } = await import('../../calls/signals/incomingBus.ts');
const { navigate } = await import('../../core/navigation/views.ts');

const EVENTS = [
  'navigate',
  'open-task',
  'open-inventory',
  'open-direct-chat',
  'open-team-chat',
  'direct-chats-changed',
  'open-notification-bell',
  'profile-refresh',
  'app-update-prompt',
];
let heard: Record<string, unknown> = {};
for (const name of EVENTS) {
  // An event without a detail is recorded as `true`. A repeated event keeps only its latest
  // detail, so two navigations leave one entry.
  window.addEventListener(name, (event) => Object.assign(heard, { [name]: (event as CustomEvent).detail ?? true }));
}
// Calls arrive through their own bus and not as one of the window events above, so they are
// recorded separately.
subscribeIncomingCalls(({ conversationId }) => Object.assign(heard, { ring: conversationId }));

/**
 * The name is the placeholder that the chat opens with, since the real one comes later by another
 * way.
 */
const openedChat = {
  navigate: 'direct_chat',
  'open-direct-chat': { userId: irina.id, name: 'Участник', conversationId: chat },
};
/**
 * `handshakeOnly` depends on the type of the notice: true for the reminder below, false for the
 * answer.
 */
const task = (handshakeOnly: boolean) => ({ navigate: { view: 'tasks' }, 'open-task': { id: 't', handshakeOnly } });

// Each row holds a name, the payload and the full set of expected events. An event too many fails
// a row just as a missing one does.
test.each([
  ['a call that rings', { type: 'dm_call', entity_id: ringing }, { ring: ringing }],
  ['a call of hours ago, in words', { body: 'Входящий звонок', conversation_id: chat }, { ring: chat, ...openedChat }],
  ['an update', { type: 'app_update' }, { 'app-update-prompt': true }],
  // The worker stores these two keys with every notification.
  ['a message', { type: 'direct_message', entity_id: chat, body: 'входящий звонок', fromId: '', kind: '' }, openedChat],
  ['an invitation that names its chat', { type: 'chat_invite', entity_id: chat }, openedChat],
  [
    'a chat that is gone',
    { type: 'direct_message', entity_id: crypto.randomUUID() },
    { navigate: 'direct_chat', 'direct-chats-changed': true },
  ],
  ['a team’s chat', { entity_type: 'team_chat', entity_id: teamChat }, { 'open-team-chat': { workspaceId: space } }],
  ['a problem', { type: 'task_assigned', entity_type: 'problem', entity_id: 'p' }, {}],
  ['a reminder', { data: '{"type":"assignment_nudge","entity_id":"t"}' }, task(true)],
  ['an answer', { type: 'assignment_accepted', entity_id: 't', body: 'Входящий звонок' }, task(false)],
  ['a task without an id', { entity_type: 'task' }, { navigate: { view: 'tasks' } }],
  [
    'a movement',
    { type: 'inventory_created', entity_id: 'm', workspace_id: space },
    { navigate: { view: 'resources', workspaceId: space }, 'open-inventory': { id: 'm', workspaceId: space } },
  ],
  ['an invitation', { type: 'team_invite' }, { 'open-notification-bell': true, 'profile-refresh': true }],
  [
    'an application',
    { type: 'team_application', workspace_id: space },
    { navigate: { view: 'profile', section: 'team', workspaceId: space } },
  ],
  ['anything else', { type: 'later' }, { navigate: 'profile' }],
])('%s', async (_, push, events) => {
  // The listeners read the variable when an event comes, so a new object is enough to forget the
  // previous row.
  heard = {};
  await routeNotificationTap(push);
  expect(heard).toEqual(events);
});

test('who moves on while the chat is looked up is not pulled back', async () => {
  heard = {};
  const routed = routeNotificationTap({ type: 'direct_message', entity_id: chat });
  // The tap has already shown the list of chats and begun its lookup when this runs. The entry
  // `direct_chat` is replaced by `profile`, and neither a chat nor a refresh of the list may
  // follow.
  navigate('profile');
  await routed;
  expect(heard).toEqual({ navigate: 'profile' });
});

test('a chat that takes too long fails the tap', async () => {
  vi.useFakeTimers();
  // A request that never settles keeps the lookup pending, so only the time limit can end it.
  vi.stubGlobal('fetch', () => new Promise(() => undefined));
  const routed = routeNotificationTap({ type: 'direct_message', entity_id: chat });
  // The expectation is attached before the clock moves, so the rejection has a handler when it
  // comes. The 8000 ms match the router's limit for opening a chat.
  await Promise.all([expect(routed).rejects.toThrow('Повторите переход'), vi.advanceTimersByTimeAsync(8000)]);
});

// With no router, `early` overwrites `replaced`; the first mount delivers `early`, and `at once`
// goes straight through. After the unmount `signed out` waits for the second mount.
test('the latest tap waits for the frame, also between two sign-ins', () => {
  const routed: string[] = [];
  const mountFrame = () => vudoTapRouterReady(({ title }) => routed.push(title));
  queueNotificationTap({ title: 'replaced' });
  queueNotificationTap({ title: 'early' });
  const unmount = mountFrame();
  queueNotificationTap({ title: 'at once' });
  unmount();
  queueNotificationTap({ title: 'signed out' });
  expect(routed).toEqual(['early', 'at once']);
  mountFrame();
  expect(routed).toEqual(['early', 'at once', 'signed out']);
});
