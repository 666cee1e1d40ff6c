import { randomUUID } from 'node:crypto';
import { afterAll, beforeEach, expect, test } from 'vitest';
import { startTestServer } from '../../server/testing/testServer.ts';
import { messageBody, say, unreadNotices } from './chats.ts';
import { call, dataOf, makeTeam, type Person, refusalOf, signUp } from './people.ts';

const server = await startTestServer();
afterAll(() => server.close());

let anna: Person;
let boris: Person;
let vera: Person;
let chat: string;

beforeEach(async () => {
  ({ Анна: anna, Борис: boris, Вера: vera } = await signUp(server, 'Анна', 'Борис', 'Вера'));
  await makeTeam(anna, boris);
  chat = await call(anna, 'open_or_create_direct_chat', { p_other: boris.id });
  for (const person of [anna, boris]) await call(person, 'vudo_all_my_notifications_read');
});

function ring(person: Person, kind = 'audio', conversation = chat) {
  return person.client.rpc('ring_dm_call', {
    p_conversation_id: conversation,
    p_kind: kind,
    p_started_at: new Date().toISOString(),
  });
}

function record(person: Person, callId: string, more: Record<string, unknown> = {}) {
  return person.client.rpc('log_dm_call_event', {
    p_call_id: callId,
    p_conversation_id: chat,
    p_caller_id: anna.id,
    p_kind: 'audio',
    p_outcome: 'missed',
    p_started_at: new Date().toISOString(),
    p_duration_sec: 0,
    ...more,
  });
}

test('a call rings the other person until it is cancelled', async () => {
  await dataOf(ring(anna));
  const id = await dataOf(ring(anna, 'video'));
  const ringing = boris.client.from('notifications').select('id, entity_type, entity_id').eq('type', 'dm_call');
  expect(await dataOf(ringing.eq('is_read', false))).toEqual([{ id, entity_type: 'dm_call_video', entity_id: chat }]);
  expect(await unreadNotices(boris)).toEqual([['dm_call', 'Анна', 'Входящий видеозвонок']]);
  expect(await unreadNotices(anna)).toEqual([]);
  await call(boris, 'cancel_dm_call', { p_conversation_id: chat });
  await call(anna, 'cancel_dm_call', { p_conversation_id: chat });
  expect(await unreadNotices(boris)).toEqual([]);
});

test('only people who may write can ring or learn of devices', async () => {
  await call(boris, 'upsert_push_token', { p_token: randomUUID(), p_platform: 'android' });
  const devices = (person: Person, conversation = chat) =>
    call<number>(person, 'dm_call_peer_device_count', { p_conversation_id: conversation });
  expect(await devices(anna)).toBe(1);
  expect(await devices(boris)).toBe(0);
  expect(await refusalOf(ring(vera))).toBe('Чат недоступен');

  const { invite_code } = await dataOf(boris.client.from('profiles').select('invite_code').eq('id', boris.id).single());
  const invited = await call(vera, 'invite_direct_chat', { p_invite_code: invite_code });
  expect(await refusalOf(ring(vera, 'audio', invited))).toBe('Собеседник ещё не принял приглашение.');
  expect(await devices(vera, invited)).toBe(0);
});

test('both sides record a call: it stands in the chat once, in the name of who called', async () => {
  const id = randomUUID();
  const answers = await Promise.all([record(boris, id), record(anna, id)]);
  expect(answers.map(({ error }) => error?.code).sort()).toEqual(['23505', undefined]);
  const byHand = { call_event_id: id, ciphertext: messageBody('', { callEvent: { id } }) };
  const repeated = await say(anna, chat, '', byHand);
  expect(repeated.error?.code).toBe('23505');
  expect(repeated.error?.message).not.toContain('call_event_id');

  const [row] = await dataOf(anna.client.from('team_chat_messages').select('*'));
  expect(row).toMatchObject({ author_id: anna.id, notify_preview: 'Нет ответа', call_event_id: id });
  expect(JSON.parse(row.ciphertext).callEvent).toMatchObject({
    id,
    outcome: 'missed',
    callerId: anna.id,
    kind: 'audio',
  });
  expect(await unreadNotices(boris)).toEqual([['direct_message', 'Анна', 'Пропущенный звонок']]);
  expect(await unreadNotices(anna)).toEqual([]);
  expect(await refusalOf(anna.client.rpc('soft_delete_team_chat_messages', { p_message_ids: [row.id] }))).toBe(
    'Сообщения нельзя удалять',
  );
});

test.each([
  [{ p_outcome: 'completed', p_duration_sec: 65 }, 'Исходящий звонок · 1:05'],
  [{ p_outcome: 'completed', p_duration_sec: -3 }, 'Исходящий звонок'],
  [{ p_outcome: 'declined', p_kind: 'video' }, 'Видеозвонок отклонён'],
  [{ p_outcome: 'busy' }, 'Занято', 'Пропущенный звонок'],
  [{ p_outcome: 'cancelled', p_kind: 'video' }, 'Видеозвонок отменён', 'Пропущенный видеозвонок'],
])('%o reads "%s"', async (call, preview, notice = undefined) => {
  expect(await dataOf(record(boris, randomUUID(), call))).toMatchObject({ notify_preview: preview });
  expect((await unreadNotices(boris)).map(([, , body]) => body)).toEqual(notice ? [notice] : []);
});

test('nobody records calls of others or outcomes that do not exist', async () => {
  expect(await refusalOf(record(vera, randomUUID()))).toBe('Чат недоступен');
  const wrong = 'Звонок не записан: проверьте его данные.';
  expect(await refusalOf(record(anna, randomUUID(), { p_caller_id: vera.id }))).toBe(wrong);
  expect(await refusalOf(record(anna, randomUUID(), { p_outcome: 'won' }))).toBe(wrong);
});
