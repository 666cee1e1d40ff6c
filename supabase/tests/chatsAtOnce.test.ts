import { randomUUID } from 'node:crypto';
import { afterAll, beforeAll, beforeEach, expect, test } from 'vitest';
import { type OrdinaryPostgres, startOrdinaryPostgres } from '../../server/testing/ordinaryPostgres.ts';
import { startTestServer, type TestServer } from '../../server/testing/testServer.ts';
import { messageBody, say } from './chats.ts';
import { call, dataOf, makeTeam, type Person, signUp } from './people.ts';

/** An ordinary Postgres: several people write over connections of their own, at the same moment. */
let postgres: OrdinaryPostgres;
let server: TestServer;
let anna: Person;
let boris: Person;

beforeAll(async () => {
  postgres = await startOrdinaryPostgres();
  server = await startTestServer({ databaseUrl: await postgres.createDatabase() });
});
afterAll(async () => {
  await server?.close();
  await postgres?.close();
});
beforeEach(async () => {
  ({ Анна: anna, Борис: boris } = await signUp(server, 'Анна', 'Борис'));
});

const times = <Result>(count: number, act: (index: number) => PromiseLike<Result>) =>
  Promise.all(Array.from({ length: count }, (_, index) => act(index)));

async function invite(from: Person, to: Person): Promise<string> {
  const { invite_code } = await dataOf(to.client.from('profiles').select('invite_code').eq('id', to.id).single());
  return call(from, 'invite_direct_chat', { p_invite_code: invite_code });
}

test('crossing invitations make one open chat', async () => {
  const chats = await times(8, (index) => (index % 2 ? invite(anna, boris) : invite(boris, anna)));
  expect(new Set(chats).size).toBe(1);
  const requests = await dataOf(anna.client.from('direct_chat_requests').select('status'));
  expect(requests).toEqual([{ status: 'accepted' }]);
});

test('of several first messages one goes out before the answer', async () => {
  const chat = await invite(anna, boris);
  const sent = await times(8, (index) => say(anna, chat, `Привет ${index}`));
  expect(sent.filter(({ error }) => !error)).toHaveLength(1);
});

test('a team’s chat is made once, and all reactions in it count', async () => {
  const team = await makeTeam(anna, boris);
  const chats = await times(8, (index) =>
    call(index % 2 ? anna : boris, 'ensure_team_group_conversation', { p_workspace_id: team }),
  );
  expect(new Set(chats).size).toBe(1);
  const id = randomUUID();
  await dataOf(say(anna, chats[0], 'Готово', { id, workspace_id: team }));
  await times(7, (index) => call(boris, 'toggle_team_chat_reaction', { p_message_id: id, p_emoji: `${index}` }));
  const [{ reactions }] = await dataOf(anna.client.from('team_chat_messages').select('reactions'));
  expect(Object.keys(reactions)).toHaveLength(7);
});

test('a message never turns up before one that could be read already', async () => {
  await makeTeam(anna, boris);
  const chat = await call(anna, 'open_or_create_direct_chat', { p_other: boris.id });
  await server.database.transaction(async (slow) => {
    await slow.query('select now()');
    await dataOf(say(anna, chat, 'Первое'));
    await slow.query(
      `insert into team_chat_messages (conversation_id, author_id, author_name, ciphertext, nonce, notify_preview)
       values ($1, $2, 'Борис', $3, 'plain', 'Второе')`,
      [chat, boris.id, messageBody('Второе')],
    );
  });
  const read = anna.client.from('team_chat_messages').select('notify_preview').order('created_at');
  expect((await dataOf(read)).map((message) => message.notify_preview)).toEqual(['Первое', 'Второе']);
});
