/*
 * Checks the life of a call in a direct chat: ringing, answering, ending, and the message that
 * records it. Before each test Anna and Boris share a team and a chat with no unread notices,
 * while Vera stands outside it. There are two ways to place a call: `ring` lets the database give
 * the id, while `ringAs` brings an id of its own, which `answer`, `end` and `record` then refer
 * to. Time limits and row order are tested by changing the table directly through the server's
 * database.
 */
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
  // Clears the notices that the setup itself may have caused, so that later checks see those of
  // calls alone.
  for (const person of [anna, boris]) await call(person, 'vudo_all_my_notifications_read');
});

/**
 * Returns the raw query, so a test can take the id or the refusal. The default chat is read at the
 * call, after beforeEach has set it.
 */
function ring(person: Person, kind = 'audio', conversation = chat) {
  return person.client.rpc('ring_dm_call', {
    p_conversation_id: conversation,
    p_kind: kind,
    p_started_at: new Date().toISOString(),
  });
}

/**
 * By default Boris's missed audio call from Anna. `more` comes last and may override the chat, the
 * caller or the outcome.
 */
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
  // Anna rang twice, but one unread notice is left and it carries the id of the second call: a new
  // ring takes the place of the earlier one.
  expect(await dataOf(ringing.eq('is_read', false))).toEqual([{ id, entity_type: 'dm_call_video', entity_id: chat }]);
  expect(await unreadNotices(boris)).toEqual([['dm_call', 'Анна', 'Входящий видеозвонок']]);
  expect(await unreadNotices(anna)).toEqual([]);
  await call(boris, 'cancel_dm_call', { p_conversation_id: chat });
  await call(anna, 'cancel_dm_call', { p_conversation_id: chat });
  expect(await unreadNotices(boris)).toEqual([]);
});

/** How the answering or ending device hears that the call stands. */
type State = { callee_device: string | null; answered_at: string | null; ended_at: string | null; outcome: string };
const [phone, laptop] = [randomUUID(), randomUUID()];
/**
 * The caller picks the id, so a repeated request can name the same call. Anna later passes this id
 * as her device too when she ends the call.
 */
const ringAs = (id: string, p_kind = 'audio') =>
  call(anna, 'ring_dm_call', { p_conversation_id: chat, p_kind, p_started_at: new Date(), p_call_id: id });
/**
 * The function returns rows, so the result is undefined when it gives none, as `end` does for
 * Vera.
 */
const answer = async (id: string, device: string) =>
  (await call<State[]>(boris, 'answer_dm_call', { p_call_id: id, p_device_id: device }))[0];
const end = async (person: Person, id: string, device: string | null, outcome: string) =>
  (await call<State[]>(person, 'end_dm_call', { p_call_id: id, p_device_id: device, p_outcome: outcome }))[0];
const heard = async (person: Person) => (await call<{ id: string }[]>(person, 'my_dm_calls')).map(({ id }) => id);

test('the first device to answer has the call, and only it and the caller can end it', async () => {
  const id = randomUUID();
  // Ringing again with the same id returns that id and leaves Boris with one call, not two.
  expect([await ringAs(id), await ringAs(id)]).toEqual([id, id]);
  expect([await heard(boris), await heard(anna), await heard(vera)]).toEqual([[id], [], []]);
  const both = await Promise.all([answer(id, phone), answer(id, laptop)]);
  // Either device may win the race, so the holder is read from the result. Both answers must name
  // the same one, which tells the loser that the call is taken.
  const [holder, other] = both[0].callee_device === phone ? [phone, laptop] : [laptop, phone];
  expect(both.map(({ callee_device }) => callee_device)).toEqual([holder, holder]);
  expect(await answer(id, holder)).toMatchObject({ callee_device: holder, ended_at: null });
  expect([await heard(boris), await unreadNotices(boris)]).toEqual([[], []]);

  // A device that slept, a declined push that came late, a page from before the table of calls.
  for (const outcome of ['missed', 'declined']) expect((await end(boris, id, other, outcome)).ended_at).toBeNull();
  // Neither this cancel nor the record after it may touch the call while the holder has it. The
  // record gets 23505, although no message for the call is stored yet.
  await call(boris, 'cancel_dm_call', { p_conversation_id: chat });
  expect((await record(boris, id, { p_outcome: 'missed' })).error?.code).toBe('23505');
  // Vera names the right device, but she is not part of the call and gets no row back.
  expect(await end(vera, id, holder, 'completed')).toBeUndefined();

  expect(await end(boris, id, holder, 'completed')).toMatchObject({ outcome: 'completed' });
  // The first ending stands: Anna's later "failed" returns the completed outcome. The record below
  // keeps it too and takes just the five seconds from her.
  expect(await end(anna, id, id, 'failed')).toMatchObject({ outcome: 'completed' });
  expect(await dataOf(record(anna, id, { p_outcome: 'failed', p_duration_sec: 5 }))).toMatchObject({
    notify_preview: 'Исходящий звонок · 0:05',
  });
});

test('a call that nobody answers is over by the server’s clock, though its caller has vanished', async () => {
  const id = await ringAs(randomUUID());
  // Moves the start back instead of waiting. After 46 seconds the call no longer rings, and a late
  // answer reports it as missed without setting answered_at.
  await server.database.query("update dm_calls set started_at = now() - interval '46 seconds' where id = $1", [id]);
  expect(await heard(boris)).toEqual([]);
  expect(await answer(id, phone)).toMatchObject({ answered_at: null, outcome: 'missed' });
});

test('all devices hear calls in the order of their beginning, and none that its caller has already left', async () => {
  await makeTeam(vera, boris);
  const verasChat = await call<string>(vera, 'open_or_create_direct_chat', { p_other: boris.id });
  const first = await ringAs(randomUUID());
  const second = await dataOf(ring(vera, 'audio', verasChat));
  // A changed row moves behind the others.
  await server.database.query("update dm_calls set kind = 'video' where id = $1", [first]);
  expect(await heard(boris)).toEqual([first, second]);

  const left = randomUUID();
  // The record of the cancelled call arrives before its ring, as can happen when requests overtake
  // each other. The late ring must then stay silent.
  await dataOf(record(anna, left, { p_outcome: 'cancelled' }));
  await ringAs(left);
  expect(await heard(boris)).toEqual([first, second]);
});

test('pages from before the table of calls place, answer and end calls as they always did', async () => {
  const cancel = (person: Person) => call(person, 'cancel_dm_call', { p_conversation_id: chat });
  // No call id is passed here, so the database gives one, and a device can answer under it.
  const placed = await dataOf(ring(anna));
  expect(await answer(placed, phone)).toMatchObject({ callee_device: phone });
  await cancel(anna);
  expect((await end(boris, placed, phone, 'failed')).ended_at).not.toBeNull();

  const answered = await ringAs(randomUUID());
  // Cancelling by the callee stops the ringing but does not end the call. It stays open with no
  // device named, and the phone that answers afterwards does not get it.
  await cancel(boris);
  expect(await answer(answered, phone)).toMatchObject({ callee_device: null, ended_at: null });
  // As no device holds the call, Boris's record is accepted and also ends it: Anna's later
  // "failed" finds it completed.
  expect(await dataOf(record(boris, answered, { p_outcome: 'completed' }))).toMatchObject({ call_event_id: answered });
  expect(await end(anna, answered, answered, 'failed')).toMatchObject({ outcome: 'completed' });
});

test('only people who may write can ring or learn of devices', async () => {
  await call(boris, 'upsert_push_token', { p_token: randomUUID(), p_platform: 'android' });
  const devices = (person: Person, conversation = chat) =>
    call<number>(person, 'dm_call_peer_device_count', { p_conversation_id: conversation });
  // The count is of the other person's devices: Anna sees the one token Boris registered, and
  // Boris sees none of hers.
  expect(await devices(anna)).toBe(1);
  expect(await devices(boris)).toBe(0);
  expect(await refusalOf(ring(vera))).toBe('Чат недоступен');

  const { invite_code } = await dataOf(boris.client.from('profiles').select('invite_code').eq('id', boris.id).single());
  const invited = await call(vera, 'invite_direct_chat', { p_invite_code: invite_code });
  expect(await refusalOf(ring(vera, 'audio', invited))).toBe('Собеседник ещё не принял приглашение.');
  // Boris does have a device, but until he accepts the invitation the count stays 0 and does not
  // give that away.
  expect(await devices(vera, invited)).toBe(0);
});

test('both sides record a call: it stands in the chat once, in the name of who called', async () => {
  const id = await ringAs(randomUUID());
  const answers = await Promise.all([record(boris, id), record(anna, id)]);
  // One record wins and the other gets 23505. Sorting puts undefined last, so the check does not
  // depend on who was first.
  expect(answers.map(({ error }) => error?.code).sort()).toEqual(['23505', undefined]);
  // An ordinary message that names the same call is refused as well, and its error text must not
  // reveal the column.
  const byHand = { call_event_id: id, ciphertext: messageBody('', { callEvent: { id } }) };
  const repeated = await say(anna, chat, '', byHand);
  expect(repeated.error?.code).toBe('23505');
  expect(repeated.error?.message).not.toContain('call_event_id');

  const [row] = await dataOf(anna.client.from('team_chat_messages').select('*'));
  // The author is Anna whichever of the two records won.
  expect(row).toMatchObject({ author_id: anna.id, notify_preview: 'Нет ответа', call_event_id: id });
  expect(JSON.parse(row.ciphertext).callEvent).toMatchObject({
    id,
    outcome: 'missed',
    callerId: anna.id,
    kind: 'audio',
  });
  expect(await unreadNotices(boris)).toEqual([['direct_message', 'Анна', 'Пропущенный звонок']]);
  expect(await unreadNotices(anna)).toEqual([]);
  // This holds for Anna too, though the message stands in her name.
  expect(await refusalOf(anna.client.rpc('soft_delete_team_chat_messages', { p_message_ids: [row.id] }))).toBe(
    'Сообщения нельзя удалять',
  );
});

// The second value is the preview in the chat, worded from the caller's side, and the third is the
// notice Boris gets, if there is one. 65 seconds read as 1:05, a negative duration is left out,
// and a declined call leaves no notice.
test.each<[{ p_outcome: string; p_kind?: string; p_duration_sec?: number }, string, string?]>([
  [{ p_outcome: 'completed', p_duration_sec: 65 }, 'Исходящий звонок · 1:05'],
  [{ p_outcome: 'completed', p_duration_sec: -3 }, 'Исходящий звонок'],
  [{ p_outcome: 'declined', p_kind: 'video' }, 'Видеозвонок отклонён'],
  [{ p_outcome: 'busy' }, 'Занято', 'Пропущенный звонок'],
  [{ p_outcome: 'cancelled', p_kind: 'video' }, 'Видеозвонок отменён', 'Пропущенный видеозвонок'],
])('%o reads "%s"', async (call, preview, notice = undefined) => {
  // A missing p_kind falls back to audio. In this callback `call` is the row of the table, not the
  // imported helper.
  const id = await ringAs(randomUUID(), call.p_kind);
  expect(await dataOf(record(boris, id, call))).toMatchObject({ notify_preview: preview });
  expect((await unreadNotices(boris)).map(([, , body]) => body)).toEqual(notice ? [notice] : []);
});

test('nobody records calls of others or outcomes that do not exist', async () => {
  expect(await refusalOf(record(vera, randomUUID()))).toBe('Чат недоступен');
  const wrong = 'Звонок не записан: проверьте его данные.';
  // Vera is neither of the two people in this chat, so she cannot be named as the caller.
  expect(await refusalOf(record(anna, randomUUID(), { p_caller_id: vera.id }))).toBe(wrong);
  expect(await refusalOf(record(anna, randomUUID(), { p_outcome: 'won' }))).toBe(wrong);

  // Who called whom is known since the call rang; of any other call people speak for themselves.
  expect(await refusalOf(record(boris, randomUUID()))).toBe(wrong);
  // Boris names himself as the caller, but the call rang from Anna, so the message stands in her
  // name.
  expect(await dataOf(record(boris, await ringAs(randomUUID()), { p_caller_id: boris.id }))).toMatchObject({
    author_id: anna.id,
  });
  await makeTeam(boris, vera);
  const elsewhere = await call(boris, 'open_or_create_direct_chat', { p_other: vera.id });
  // A call that rang in one chat cannot be recorded in another, even by someone who belongs to
  // both.
  const ofAnna = { p_conversation_id: elsewhere, p_caller_id: boris.id };
  expect(await refusalOf(record(boris, await ringAs(randomUUID()), ofAnna))).toBe(wrong);
  // Unlike a record, a message written by hand is stored but loses its link to the call:
  // call_event_id comes back null.
  const byHand = { call_event_id: await ringAs(randomUUID()) };
  await dataOf(say(boris, chat, 'Не звонил он', byHand));
  // Boris claims here that Anna called. The event is kept, but its callerId is replaced with the
  // id of the message's author.
  const callEvent = { id: randomUUID(), kind: 'audio', outcome: 'missed', callerId: anna.id };
  await dataOf(say(boris, chat, '', { ciphertext: messageBody('', { callEvent }) }));
  const own = anna.client.from('team_chat_messages').select('call_event_id, ciphertext').eq('author_id', boris.id);
  expect((await dataOf(own.order('created_at'))).map((row) => [row.call_event_id, JSON.parse(row.ciphertext)])).toEqual(
    [
      [null, expect.objectContaining({ text: 'Не звонил он' })],
      [null, expect.objectContaining({ callEvent: { ...callEvent, callerId: boris.id } })],
    ],
  );
});
