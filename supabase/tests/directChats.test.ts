/*
 * Follows private chats between two people through their own clients: how one is opened, by code
 * or through a common team, and what each side may then write, see, clear and delete. Three new
 * people are signed up before each test on one shared server, so each test starts with people who
 * have no chats, although older rows remain. An invitation gives the id of the chat, and with it
 * pendingRequest finds the request that accepting and refusing need. Refusals are compared word
 * for word.
 */
import { randomUUID } from 'node:crypto';
import { afterAll, beforeEach, describe, expect, test } from 'vitest';
import { startTestServer } from '../../server/testing/testServer.ts';
import { say, unreadNotices } from './chats.ts';
import { call, dataOf, makeTeam, type Person, refusalOf, signUp } from './people.ts';

const server = await startTestServer();
afterAll(() => server.close());

let anna: Person;
let boris: Person;
let vera: Person;

beforeEach(async () => {
  ({ Анна: anna, Борис: boris, Вера: vera } = await signUp(server, 'Анна', 'Борис', 'Вера'));
});

async function codeOf(person: Person): Promise<string> {
  return (await dataOf(person.client.from('profiles').select('invite_code').eq('id', person.id).single())).invite_code;
}

/**
 * The code goes out in small letters and between blanks, AB12 as " ab12 ", so each invitation also
 * checks that neither matters.
 */
async function invite(from: Person, to: Person): Promise<string> {
  return call(from, 'invite_direct_chat', { p_invite_code: ` ${(await codeOf(to)).toLowerCase()} ` });
}

/**
 * Expects exactly one open request in the chat, so it has to be called before the request is
 * accepted or refused.
 */
async function pendingRequest(person: Person, chat: string): Promise<string> {
  const requests = person.client.from('direct_chat_requests').select('id').eq('conversation_id', chat);
  return (await dataOf(requests.eq('status', 'pending').single())).id;
}

describe('an invitation by code', () => {
  test('allows one message until it is accepted, then all', async () => {
    const chat = await invite(anna, boris);
    // Inviting again leads to the same chat, and the single notice below shows that it does not
    // ring twice.
    expect(await invite(anna, boris)).toBe(chat);
    expect(await unreadNotices(boris)).toEqual([['chat_invite', 'Анна', 'Приглашает в личный чат']]);

    // With a fixed id the same message can be sent again. The repeat must fail as a duplicate key,
    // 23505, and not with the text about the missing acceptance, so that a client can tell that
    // its message has already arrived.
    const first = randomUUID();
    expect(await refusalOf(say(anna, chat, 'Здравствуйте', { id: first }))).toBeUndefined();
    expect((await say(anna, chat, 'Здравствуйте', { id: first })).error?.code).toBe('23505');
    expect(await refusalOf(say(anna, chat, 'Вы тут?'))).toBe('Собеседник ещё не принял приглашение.');
    expect(await refusalOf(say(boris, chat, 'Кто это?'))).toBe('Сначала примите приглашение.');
    // The message that came along with the invitation has not added a second notice.
    expect(await unreadNotices(boris)).toHaveLength(1);

    const request = await pendingRequest(boris, chat);
    // Only the invited person can accept; to the inviter the same request looks expired.
    expect(await refusalOf(anna.client.rpc('accept_direct_chat_request', { p_request_id: request }))).toBe(
      'Приглашение больше не действует.',
    );
    expect(await call(boris, 'accept_direct_chat_request', { p_request_id: request })).toBe(chat);
    // Accepting twice gives the same chat again, and the inviter still gets only one notice of it.
    expect(await call(boris, 'accept_direct_chat_request', { p_request_id: request })).toBe(chat);
    expect(await unreadNotices(boris)).toEqual([]);
    expect(await unreadNotices(anna)).toEqual([['chat_invite_accepted', 'Борис', 'Приглашение принято']]);

    expect(await refusalOf(say(anna, chat, 'Спасибо'))).toBeUndefined();
    expect(await refusalOf(say(boris, chat, 'Пожалуйста'))).toBeUndefined();
    expect(await unreadNotices(boris)).toEqual([['direct_message', 'Анна', 'Спасибо']]);
  });

  test('a refused one silences the inviter until the invited person writes', async () => {
    const chat = await invite(anna, boris);
    // This uses up the one message that an open invitation allows.
    await say(anna, chat, 'Купите гараж');
    await call(boris, 'reject_direct_chat_request', { p_request_id: await pendingRequest(boris, chat) });
    expect(await unreadNotices(boris)).toEqual([]);
    const [clear] = await dataOf(boris.client.from('chat_conversation_clears').select('inbox_hidden'));
    expect(clear.inbox_hidden).toBe(true);
    expect(await refusalOf(say(anna, chat, 'Недорого'))).toBe('Собеседник отклонил приглашение.');
    // Only the inviter is told of the refusal. The one who refused gets false and may still write.
    const seesRefusal = (person: Person) => call<boolean>(person, 'is_chat_declined', { p_conversation_id: chat });
    expect([await seesRefusal(anna), await seesRefusal(boris)]).toEqual([true, false]);
    // A call that only the inviter reports counts as no answer.
    const madeUp = {
      p_caller_id: boris.id,
      p_kind: 'audio',
      p_outcome: 'missed',
      p_started_at: null,
      p_duration_sec: 0,
    };
    // Whether this report is taken or refused does not matter here. It names the invited person as
    // the caller, and the next line shows that it has not reopened the chat.
    await anna.client.rpc('log_dm_call_event', { ...madeUp, p_call_id: randomUUID(), p_conversation_id: chat });
    expect(await refusalOf(say(anna, chat, 'Недорого'))).toBe('Собеседник отклонил приглашение.');

    // Writing is enough to lift the refusal, without any call to accept, and it brings the chat
    // back into his own list.
    expect(await refusalOf(say(boris, chat, 'А сколько?'))).toBeUndefined();
    expect(await refusalOf(say(anna, chat, 'Миллион'))).toBeUndefined();
    expect(await seesRefusal(anna)).toBe(false);
    const [shown] = await dataOf(boris.client.from('chat_conversation_clears').select('inbox_hidden'));
    expect(shown.inbox_hidden).toBe(false);
  });

  test('two people who invite each other have said yes', async () => {
    // Both invitations are under way at once, so either may come first, and still there must be
    // one chat.
    const chats = await Promise.all([invite(anna, boris), invite(boris, anna)]);
    expect(chats[0]).toBe(chats[1]);
    expect(await refusalOf(say(anna, chats[0], 'Раз'))).toBeUndefined();
    // The second message is the proof: with an open invitation only the first would pass.
    expect(await refusalOf(say(anna, chats[0], 'Два'))).toBeUndefined();
  });

  test('refusals name their reason', async () => {
    expect(await refusalOf(anna.client.rpc('invite_direct_chat', { p_invite_code: 'ZZZZ' }))).toBe(
      'Пользователь с таким кодом не найден.',
    );
    // A call rejects with the server's message, so it is caught here, while refusalOf takes the
    // request itself.
    expect(await invite(anna, anna).catch((error) => error.message)).toBe('Это ваш собственный код.');
    await boris.client.from('profiles').update({ block_chat_invites: true }).eq('id', boris.id);
    expect(await invite(anna, boris).catch((error) => error.message)).toBe(
      'Этот человек не принимает приглашения в личный чат.',
    );
    // None of the refused invitations has left an empty chat behind.
    expect(await dataOf(anna.client.from('team_conversations').select('id'))).toEqual([]);
    expect(await refusalOf(anna.client.rpc('open_or_create_direct_chat', { p_other: boris.id }))).toBe(
      'Общего пространства с этим человеком пока нет.',
    );
  });
});

test('people of one team talk without asking, and a stranger sees nothing of it', async () => {
  await makeTeam(anna, boris);
  const chat = await call(anna, 'open_or_create_direct_chat', { p_other: boris.id });
  expect(await call(boris, 'open_or_create_direct_chat', { p_other: anna.id })).toBe(chat);
  expect(await refusalOf(say(anna, chat, 'Привет'))).toBeUndefined();

  // Reading gives a stranger empty lists instead of an error. Writing fails with 42501, the code
  // for missing rights, and so does writing under another person's name.
  expect(await dataOf(vera.client.from('team_conversations').select('*'))).toEqual([]);
  expect(await dataOf(vera.client.from('team_chat_messages').select('*'))).toEqual([]);
  expect((await say(vera, chat, 'И я')).error?.code).toBe('42501');
  expect((await say(anna, chat, 'Я Борис', { author_id: boris.id })).error?.code).toBe('42501');
  // These take the id of a chat directly, so each has to check for itself that the caller belongs
  // to it.
  for (const procedure of [
    'clear_chat_history_for_me',
    'reveal_chat_inbox',
    'delete_direct_conversation',
    'cancel_dm_call',
    'dm_call_peer_device_count',
    'claim_conversation_e2ee_bootstrap',
  ]) {
    expect(await refusalOf(vera.client.rpc(procedure, { p_conversation_id: chat }))).toBe('Чат недоступен');
  }
});

test('a body that no client could read is refused', async () => {
  await makeTeam(anna, boris);
  const chat = await call(anna, 'open_or_create_direct_chat', { p_other: boris.id });
  // In turn: no JSON, no object, no attachments, a text that is null, and an attachment that is
  // null.
  for (const ciphertext of [
    'привет',
    '[]',
    '{"text":"привет"}',
    '{"text":null,"attachments":[]}',
    '{"text":"","attachments":[null]}',
  ]) {
    expect(await refusalOf(say(anna, chat, '', { ciphertext }))).toBe('Сообщение повреждено. Напишите его ещё раз.');
  }
});

test('clearing hides the past from one person; a new message brings the chat back', async () => {
  await makeTeam(anna, boris);
  const chat = await call(anna, 'open_or_create_direct_chat', { p_other: boris.id });
  await say(anna, chat, 'Старое');
  // Clearing also takes away the unread notice of the old message.
  await call(boris, 'clear_chat_history_for_me', { p_conversation_id: chat });
  expect(await unreadNotices(boris)).toEqual([]);
  await say(anna, chat, 'Новое');

  const read = (person: Person) =>
    dataOf(person.client.from('team_chat_messages').select('notify_preview').order('created_at'));
  expect(await read(boris)).toEqual([{ notify_preview: 'Новое' }]);
  expect(await read(anna)).toEqual([{ notify_preview: 'Старое' }, { notify_preview: 'Новое' }]);
  const [clear] = await dataOf(boris.client.from('chat_conversation_clears').select('inbox_hidden'));
  expect(clear.inbox_hidden).toBe(false);
});

test('a deleted conversation leaves nothing, also when an account ends', async () => {
  // The account has to end last, because she is still needed for the first round.
  for (const end of [
    (chat: string) => call(anna, 'delete_direct_conversation', { p_conversation_id: chat }),
    () => call(anna, 'delete_own_account'),
  ]) {
    const chat = await invite(boris, anna);
    await say(boris, chat, 'Здравствуйте');
    await call(anna, 'accept_direct_chat_request', { p_request_id: await pendingRequest(anna, chat) });
    await say(anna, chat, 'Добрый день');
    await end(chat);
    // Read through his client, since her account may be gone. He is new and has no other chats, so
    // whole tables can be expected to be empty.
    for (const table of ['team_conversations', 'team_chat_messages', 'direct_chat_requests', 'notifications']) {
      expect(await dataOf(boris.client.from(table).select('*')), table).toEqual([]);
    }
    // The files of the chat are noted for removal by their folder, exactly once.
    const { rows } = await server.database.query('select from file_removals where prefix = $1', [
      `team-chat/direct/${chat}/`,
    ]);
    expect(rows).toHaveLength(1);
  }
});

test('a code that was given up leads to nobody, and nobody finds out whose codes there are', async () => {
  const old = await codeOf(anna);
  const take = (person: Person, invite_code: string) =>
    refusalOf(person.client.from('profiles').update({ invite_code }).eq('id', person.id));
  expect(await take(anna, `N${old.slice(1)}`)).toBeUndefined();
  // Nobody uses the old code any more, yet it is answered as a duplicate. Otherwise he could
  // receive invitations meant for her.
  expect(await take(boris, old)).toMatch(/duplicate/);
  for (let guess = 0; guess < 10; guess++) await take(boris, `GUESS${guess}`);
  // Her current code is taken and would be answered as a duplicate. After the wrong guesses the
  // limit answers first, so the reply no longer tells whether a code exists.
  expect(await take(boris, await codeOf(anna))).toMatch(/^Слишком много неверных кодов/);
});
