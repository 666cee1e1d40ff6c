/*
 * Checks how unread messages are counted for a chat and in total. `openChats` makes new people
 * with a group chat and a direct one for each test, so counts do not mix. Its `unread` asks for
 * both kinds of count as one person, which sets the two chats beside the total.
 */
import { afterAll, expect, test } from 'vitest';
import { startTestServer } from '../../server/testing/testServer.ts';
import { messageBody, say } from './chats.ts';
import { call, dataOf, makeTeam, type Person, signUp } from './people.ts';

const server = await startTestServer();
afterAll(() => server.close());

async function openChats() {
  const people = await signUp(server, 'anna', 'petr', 'stranger');
  const team = await makeTeam(people.anna, people.petr);
  const group = await call(people.anna, 'ensure_team_group_conversation', { p_workspace_id: team });
  const direct = await call(people.anna, 'open_or_create_direct_chat', { p_other: people.petr.id });
  const unread = async (person: Person) => {
    const counts = await call<Record<string, number>>(person, 'count_unread', { p_conversation_ids: [group, direct] });
    const total = await call<number>(person, 'count_total_unread', { p_workspace_ids: [team] });
    return { group: counts[group], direct: counts[direct], total };
  };
  return { ...people, team, group, direct, unread };
}

test('unread is what others wrote after the read mark, as far as the person may read it', async () => {
  const { anna, petr, stranger, team, group, direct, unread } = await openChats();
  const first = crypto.randomUUID();
  await dataOf(say(anna, direct, 'Привезли цемент', { id: first }));
  await dataOf(say(anna, direct, 'Разгрузите'));
  await dataOf(say(petr, direct, 'Едем'));
  await dataOf(say(anna, group, 'Завтра в восемь', { workspace_id: team }));
  // Petr's own message does not count, so two of the three in the direct chat are left. To a
  // stranger the same question gives zeros, not a refusal.
  expect(await unread(petr)).toEqual({ group: 1, direct: 2, total: 3 });
  expect(await unread(stranger)).toEqual({ group: 0, direct: 0, total: 0 });
  // Direct chats count even when no space is named: the two messages of Anna's remain, without the
  // one in the group.
  expect(await call(petr, 'count_total_unread', { p_workspace_ids: [] })).toBe(2);

  await call(petr, 'vudo_conversation_read', { p_conversation_id: direct, p_message_id: first });
  // Moving the start of the history past the group's message makes it unreadable, and with that no
  // longer unread. In the direct chat the mark leaves the second message of Anna's.
  await server.database.query('update team_conversations set history_from = now() where id = $1', [group]);
  expect(await unread(petr)).toEqual({ group: 0, direct: 1, total: 1 });
  expect(await unread(anna)).toEqual({ group: 0, direct: 1, total: 1 });
});

test('a lively chat hides nothing that is unread in a quiet one', async () => {
  const { anna, petr, team, group, direct, unread } = await openChats();
  await dataOf(say(anna, direct, 'Позвони мне'));
  await server.database.query(
    `insert into team_chat_messages (conversation_id, workspace_id, author_id, author_name, ciphertext, nonce)
     select $1, $2, $3, 'Анна', $4, 'plain' from generate_series(1, 510)`,
    [group, team, anna.id, messageBody('Да')],
  );
  // The count of one chat stops at 500, although 510 were written. The limit holds for each chat
  // by itself, so the quiet one still adds its 1.
  expect(await unread(petr)).toEqual({ group: 500, direct: 1, total: 501 });
});

test('a missed call is unread, one that was answered or declined is not', async () => {
  const { anna, petr, direct, unread } = await openChats();
  const record = (p_outcome: string) =>
    call(anna, 'log_dm_call_event', {
      p_call_id: crypto.randomUUID(),
      p_conversation_id: direct,
      p_caller_id: anna.id,
      p_kind: 'audio',
      p_outcome,
      p_started_at: new Date().toISOString(),
      p_duration_sec: p_outcome === 'completed' ? 12 : 0,
    });
  await record('completed');
  await record('declined');
  expect((await unread(petr)).direct).toBe(0);
  await record('missed');
  expect((await unread(petr)).direct).toBe(1);
});
