/*
 * Checks the group chat of a team as its members and a stranger meet it: sending, deleting,
 * reacting, read marks, hiding and closing the history. The server is shared, but before each test
 * new people form a new team with its own chat and no unread notices, so the tests do not see one
 * another's messages. Requests go through the clients of these people, who get back what they may
 * see; direct queries are there for rows past those limits or in bulk.
 */
import { randomUUID } from 'node:crypto';
import { afterAll, beforeEach, describe, expect, test } from 'vitest';
import { startTestServer } from '../../server/testing/testServer.ts';
import { messageBody, say, unreadNotices } from './chats.ts';
import { call, dataOf, makeTeam, type Person, refusalOf, signUp } from './people.ts';

const server = await startTestServer();
afterAll(() => server.close());

let anna: Person;
let boris: Person;
let vera: Person;
let stranger: Person;
let team: string;
let chat: string;

beforeEach(async () => {
  ({ Анна: anna, Борис: boris, Вера: vera, Глеб: stranger } = await signUp(server, 'Анна', 'Борис', 'Вера', 'Глеб'));
  team = await makeTeam(anna, boris, vera);
  chat = await call(boris, 'ensure_team_group_conversation', { p_workspace_id: team });
  for (const person of [anna, boris, vera]) await call(person, 'vudo_all_my_notifications_read');
});

/**
 * Gives back the raw result, so a refused message goes unnoticed unless the caller looks at
 * `error` or wraps the call in `dataOf`. The space has to be named, as the test for one chat shows
 * by leaving it out.
 */
function write(person: Person, text: string, more: Record<string, unknown> = {}) {
  return say(person, chat, text, { workspace_id: team, ...more });
}

/**
 * Asks for no chat in particular: the list is whatever the person may read, oldest first, and that
 * is their team's chat because people are new in each test. A deleted message has `null` here.
 */
async function previews(person: Person): Promise<string[]> {
  const messages = person.client.from('team_chat_messages').select('notify_preview').order('created_at');
  return (await dataOf(messages)).map((message) => message.notify_preview);
}

test('a team has one chat, however often it is asked for', async () => {
  const asked = [anna, boris, vera].map((person) =>
    call(person, 'ensure_team_group_conversation', { p_workspace_id: team }),
  );
  // The three ask at the same moment, when two chats could be made side by side; the sets are
  // equal only if all of them got the chat from the setup.
  expect(new Set(await Promise.all(asked))).toEqual(new Set([chat]));
  expect(await refusalOf(stranger.client.rpc('ensure_team_group_conversation', { p_workspace_id: team }))).toBe(
    'Чат недоступен',
  );
  expect((await write(stranger, 'Привет')).error?.code).toBe('42501');
  expect((await say(anna, chat, 'Без пространства')).error?.code).toBe('42501');
});

test('a message tells the others, but not who muted the chat', async () => {
  // Muting twice must be as good as once, since a repeated request would otherwise fail on the row
  // that is there already.
  await dataOf(vera.client.from('conversation_notification_mutes').upsert({ user_id: vera.id, conversation_id: chat }));
  await dataOf(vera.client.from('conversation_notification_mutes').upsert({ user_id: vera.id, conversation_id: chat }));
  await write(boris, 'Завёз кирпич');
  expect(await unreadNotices(anna)).toEqual([['team_chat_message', 'Борис · Стройка', 'Завёз кирпич']]);
  expect(await unreadNotices(boris)).toEqual([]);
  expect(await unreadNotices(vera)).toEqual([]);
});

test('a deleted message leaves no text in rows, lists or notices', async () => {
  const ids = [randomUUID(), randomUUID()];
  await write(boris, 'Пароль 1234', { id: ids[0] });
  // The answer carries its own copy of the text that it quotes, so deleting the first message has
  // to reach into the second.
  const quote = { replyTo: { id: ids[0], authorName: 'Борис', text: 'Пароль 1234' } };
  await write(vera, 'Ага', { id: ids[1], ciphertext: messageBody('Ага', quote) });
  // One of the two messages is Vera's, so Boris is refused for both, and the previews show that
  // not even his own is gone.
  expect(await refusalOf(boris.client.rpc('soft_delete_team_chat_messages', { p_message_ids: ids }))).toBe(
    'Сообщения нельзя удалять',
  );
  expect(await previews(anna)).toEqual(['Пароль 1234', 'Ага']);

  await call(boris, 'soft_delete_team_chat_messages', { p_message_ids: [ids[0]] });
  await call(boris, 'soft_delete_team_chat_message', { p_message_id: ids[0] });
  // Whole rows are turned into text, so the password is found in whatever column it might remain.
  // Finding «Ага» proves that the query did return rows and that Vera's own words were kept.
  const { rows } = await server.database.query(
    `select to_jsonb(m)::text as text from team_chat_messages m where conversation_id = $1
     union all select to_jsonb(n)::text from notifications n where entity_id = $1`,
    [chat],
  );
  expect(JSON.stringify(rows)).not.toContain('Пароль');
  expect(JSON.stringify(rows)).toContain('Ага');
});

test('thousands of messages are deleted with one look at who has their notices', async () => {
  const { query } = server.database;
  await query(
    `insert into team_chat_messages (conversation_id, workspace_id, author_id, author_name, ciphertext, nonce, created_at)
     select $1, $2, $3, 'Борис', $4, 'plain', now() + number * interval '1 millisecond' from generate_series(1, 2000) number`,
    [chat, team, boris.id, messageBody('Пароль')],
  );
  const { rows } = await query<{ id: string }>('select id from team_chat_messages where conversation_id = $1', [chat]);
  const membersRead = async () => {
    const read =
      "select (seq_tup_read + idx_tup_fetch)::int as read from pg_stat_user_tables where relname = 'team_members'";
    return (await query<{ read: number }>(read, [])).rows[0].read;
  };
  const before = await membersRead();
  await call(boris, 'soft_delete_team_chat_messages', { p_message_ids: rows.map(({ id }) => id) });
  // The counters grow by the rows of `team_members` that were read. A single one for each of the
  // 2000 messages would already exceed 1000, so the members have to be looked up for the batch.
  expect((await membersRead()) - before).toBeLessThan(1000);
  expect(await unreadNotices(anna)).toEqual([]);
  expect(new Set(await previews(anna))).toEqual(new Set([null]));
});

test('reactions of several people at once all count', async () => {
  const id = randomUUID();
  await write(boris, 'Готово', { id });
  // Older clients kept reactions in the body.
  const body = messageBody('Готово', { reactions: { '👍': [vera.id] } });
  // Vera's old reaction is in the body, and those of Anna and Boris come through the function. All
  // three count as one list, so her next «👍» takes hers away and leaves the other two.
  await server.database.query('update team_chat_messages set ciphertext = $2 where id = $1', [id, body]);
  // Without `p_is_on` the call turns the reaction over, so a repeat undoes it; with `true` or
  // `false` it names the wanted state and can be repeated.
  const react = (person: Person, p_emoji: string, p_is_on?: boolean) =>
    call<Record<string, string[]>>(person, 'toggle_team_chat_reaction', { p_message_id: id, p_emoji, p_is_on });

  await Promise.all([react(anna, '👍'), react(boris, '👍'), react(vera, '🔥')]);
  expect(await react(vera, '👍')).toEqual({ '👍': expect.arrayContaining([anna.id, boris.id]), '🔥': [vera.id] });
  await react(anna, '👍');
  await react(boris, '👍');
  expect(await react(vera, '🔥')).toEqual({});
  // A browser sends a request again by itself when its connection breaks.
  for (const _ of [1, 2]) expect(await react(vera, '🔥', true)).toEqual({ '🔥': [vera.id] });
  for (const _ of [1, 2]) expect(await react(vera, '🔥', false)).toEqual({});
  expect(await refusalOf(stranger.client.rpc('toggle_team_chat_reaction', { p_message_id: id, p_emoji: '👍' }))).toBe(
    'Чат недоступен',
  );
  for (const p_emoji of ['Беру 50 000', '50000', '', '👍'.repeat(99)]) {
    const words = vera.client.rpc('toggle_team_chat_reaction', { p_message_id: id, p_emoji });
    expect(await refusalOf(words)).toBe('Выберите реакцию.');
  }
  // These emoji are made of several code points, and one even begins with the digit 5, so neither
  // length nor the presence of a digit can decide. The array makes the emoji a single key and not
  // a path.
  for (const emoji of ['❤️', '👩🏽‍🔧', '🇷🇺', '5️⃣', '☑️']) expect(await react(vera, emoji)).toHaveProperty([emoji]);
});

test('the read mark goes forward only, and never past the message that was seen', async () => {
  const ids = [randomUUID(), randomUUID()];
  await write(anna, 'Раз', { id: ids[0] });
  await write(anna, 'Два', { id: ids[1] });
  const markOf = async () => {
    const marks = anna.client.from('conversation_reads').select('last_read_message_id').eq('user_id', boris.id);
    return (await dataOf(marks))[0]?.last_read_message_id;
  };
  await call(boris, 'vudo_conversation_read', { p_conversation_id: chat, p_message_id: ids[0] });
  expect(await unreadNotices(boris)).toEqual([['team_chat_message', 'Анна · Стройка', 'Два']]);
  await call(boris, 'vudo_conversation_read', { p_conversation_id: chat, p_message_id: ids[1] });
  // Neither an older message nor an id that belongs to none moves the mark back from the second
  // message.
  await call(boris, 'vudo_conversation_read', { p_conversation_id: chat, p_message_id: ids[0] });
  await call(boris, 'vudo_conversation_read', { p_conversation_id: chat, p_message_id: randomUUID() });
  expect(await markOf()).toBe(ids[1]);
  expect(await unreadNotices(boris)).toEqual([]);
});

test('messages that a person removed only on their own side stay for the others', async () => {
  const id = randomUUID();
  await write(anna, 'Раз', { id });
  // A repeated call and a repeated id are both accepted. The stranger gets no refusal either, but
  // nothing is stored for them.
  await call(boris, 'hide_team_chat_messages', { p_message_ids: [id] });
  await call(boris, 'hide_team_chat_messages', { p_message_ids: [id, id] });
  await call(stranger, 'hide_team_chat_messages', { p_message_ids: [id] });
  const hides = (person: Person) => dataOf(person.client.from('chat_message_hides').select('message_id'));
  expect(await Promise.all([boris, anna, stranger].map(hides))).toEqual([[{ message_id: id }], [], []]);
});

describe('the owner closes the history', () => {
  const rotate = (person: Person, member?: Person) =>
    person.client.rpc('rotate_team_chat_keys', { p_workspace_id: team, ...(member && { p_member_id: member.id }) });

  beforeEach(async () => {
    await dataOf(write(anna, 'Код сейфа 77'));
  });

  test('for one member', async () => {
    // Boris loses the messages so far and the notice about them, while Vera keeps both; what is
    // written afterwards reaches him again.
    await dataOf(rotate(anna, boris));
    expect(await previews(boris)).toEqual([]);
    expect(await previews(vera)).toEqual(['Код сейфа 77']);
    expect(await unreadNotices(boris)).toEqual([]);
    expect(await unreadNotices(vera)).toHaveLength(1);
    await write(vera, 'Дальше');
    expect(await previews(boris)).toEqual(['Дальше']);
  });

  test('for everybody, later members included', async () => {
    await dataOf(rotate(anna));
    const { Даша: late } = await signUp(server, 'Даша');
    await makeTeam(anna, late);
    // The row stays, but with this word in place of the text, for Anna too and for Dasha, who
    // joined later.
    for (const person of [anna, boris, vera, late]) expect(await previews(person)).toEqual(['Зашифровано']);
    for (const person of [boris, vera, late]) expect(await unreadNotices(person)).toEqual([]);
    const log = anna.client.from('activity_log').select('details, author_name').eq('action', 'rotate_keys');
    expect(await dataOf(log)).toEqual([{ details: { scope: 'all' }, author_name: 'Анна' }]);
  });

  test('nobody else may, and only for members', async () => {
    expect(await refusalOf(rotate(boris))).toBe('Это может только владелец пространства.');
    expect(await refusalOf(rotate(anna, stranger))).toBe('Этого человека нет в команде.');
    expect(await previews(vera)).toEqual(['Код сейфа 77']);
  });
});
