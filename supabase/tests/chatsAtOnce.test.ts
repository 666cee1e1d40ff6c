/*
 * Lets people act on the same chats at the same moment and checks that nothing is made twice, lost
 * or blocked. Some tests send a batch through `times` and count the outcomes, two hold a
 * transaction open by hand to force an awkward order, and the last one draws random mixtures of
 * actions with fast-check. One database and one server serve all tests, while Anna and Boris sign
 * up anew before each.
 */
import { randomUUID } from 'node:crypto';
import fc from 'fast-check';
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
  // If beforeAll failed halfway, either variable may still be unset; `?.` lets the cleanup go on
  // to what did start. The server goes first because it uses the database.
  await server?.close();
  await postgres?.close();
});
beforeEach(async () => {
  ({ Анна: anna, Борис: boris } = await signUp(server, 'Анна', 'Борис'));
});

/**
 * Starts all calls before waiting for any, and returns the answers in the order of their indexes.
 * `act` may return a mere PromiseLike, because a supabase-js query sends its request when
 * something subscribes to it, which Promise.all does here.
 */
const times = <Result>(count: number, act: (index: number) => PromiseLike<Result>) =>
  Promise.all(Array.from({ length: count }, (_, index) => act(index)));

async function invite(from: Person, to: Person): Promise<string> {
  const { invite_code } = await dataOf(to.client.from('profiles').select('invite_code').eq('id', to.id).single());
  return call(from, 'invite_direct_chat', { p_invite_code: invite_code });
}

test('crossing invitations make one open chat', async () => {
  // Odd indexes invite from Anna and even ones from Boris, four each way. All eight must answer
  // with the same chat id, and an invitation that meets its counterpart counts as accepted.
  const chats = await times(8, (index) => (index % 2 ? invite(anna, boris) : invite(boris, anna)));
  expect(new Set(chats).size).toBe(1);
  const requests = await dataOf(anna.client.from('direct_chat_requests').select('status'));
  expect(requests).toEqual([{ status: 'accepted' }]);
});

test('of several first messages one goes out before the answer', async () => {
  const chat = await invite(anna, boris);
  const sent = await times(8, (index) => say(anna, chat, `Привет ${index}`));
  // Which of the eight gets through is open, so the successes are counted and not named.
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
  const emoji = ['👍', '❤️', '😂', '😮', '😢', '🙏', '🔥'];
  // Seven different emoji from one person all change the `reactions` of the same message. If one
  // call overwrote the result of another, fewer than seven keys would be left.
  await times(7, (index) => call(boris, 'toggle_team_chat_reaction', { p_message_id: id, p_emoji: emoji[index] }));
  const [{ reactions }] = await dataOf(anna.client.from('team_chat_messages').select('reactions'));
  expect(Object.keys(reactions)).toHaveLength(7);
});

test('a message never turns up before one that could be read already', async () => {
  await makeTeam(anna, boris);
  const chat = await call(anna, 'open_or_create_direct_chat', { p_other: boris.id });
  await server.database.transaction(async (slow) => {
    // Within a transaction now() stands still at its start. Anna's message is sent and stored
    // while this one is open, and Boris's is inserted after it, so a created_at taken from now()
    // would put his message before hers.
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

test('a chat that is taken off the list stays there when somebody wrote at that moment', async () => {
  await makeTeam(anna, boris);
  const chat = await call(anna, 'open_or_create_direct_chat', { p_other: boris.id });
  await server.database.transaction(async (slow) => {
    // Makes the function call below act for Boris; the last argument, true, limits the setting to
    // this transaction.
    await slow.query(`select set_config('request.jwt.claims', $1, true)`, [JSON.stringify({ sub: boris.id })]);
    await dataOf(say(anna, chat, 'Ты где?'));
    // Anna's message arrived after this transaction began, so its now() is older than the message.
    // The clear must neither hide that message from Boris nor take the chat off his list.
    await slow.query('select clear_chat_history_for_me($1)', [chat]);
  });
  expect(await dataOf(boris.client.from('team_chat_messages').select('notify_preview'))).toHaveLength(1);
  const clears = boris.client.from('chat_conversation_clears').select('inbox_hidden');
  expect(await dataOf(clears)).toEqual([{ inbox_hidden: false }]);
});

/**
 * Draws 0, 1 or 2, a place among the three `people` of the test below.
 */
const member = fc.nat(2);
/** What somebody does in the team's chat, whatever the others do there at the same moment. */
const act = fc.record({
  by: member,
  name: fc.constantFrom('say', 'say', 'read', 'clear', 'remove', 'react', 'burn', 'close history', 'mark all read'),
});

test('whatever people do in a chat at once, nobody is in another’s way', async () => {
  const people = [anna, boris, ...Object.values(await signUp(server, 'Вера'))];
  const team = await makeTeam(anna, ...people.slice(1));
  const chat = await call(anna, 'ensure_team_group_conversation', { p_workspace_id: team });
  // People, team and chat are shared by all 60 runs, so messages pile up in the chat; what each
  // run makes anew is one vanishing message per person. 'say' stands twice among the names and is
  // therefore drawn twice as often as any other action.
  await fc.assert(
    fc.asyncProperty(fc.array(act, { minLength: 4, maxLength: 12 }), async (acts) => {
      const ids = people.map(() => randomUUID());
      const vanishing = { workspace_id: team, ephemeral_mode: 'view_once' };
      await Promise.all(
        people.map((person, index) => dataOf(say(person, chat, 'Да', { ...vanishing, id: ids[index] }))),
      );
      for (const [index, { client }] of people.entries()) {
        // Everyone opens the message of the next person: 0 that of 1, 1 that of 2, 2 that of 0,
        // since one's own cannot be opened. A 'burn' below by the same person then meets a message
        // already opened.
        await client.rpc('begin_ephemeral_chat_media', { p_message_id: ids[(index + 1) % 3] });
      }
      // A refused supabase-js call resolves with an `error` and does not reject, so all answers
      // arrive and can be checked one by one.
      const answers = await Promise.all(
        acts.map(({ by, name }) => {
          const { client } = people[by];
          const conversation = { p_conversation_id: chat };
          // The same shift as above makes people collide: when person 1 removes ids[1], that is
          // the message to which person 0 reacts or which person 0 burns.
          const next = { p_message_id: ids[(by + 1) % 3] };
          if (name === 'say') return say(people[by], chat, 'Привет', { workspace_id: team });
          if (name === 'read') return client.rpc('vudo_conversation_read', { ...conversation, p_message_id: null });
          if (name === 'clear') return client.rpc('clear_chat_history_for_me', conversation);
          if (name === 'remove') return client.rpc('soft_delete_team_chat_messages', { p_message_ids: [ids[by]] });
          if (name === 'react') return client.rpc('toggle_team_chat_reaction', { ...next, p_emoji: '👍' });
          if (name === 'burn') return client.rpc('consume_ephemeral_chat_media', next);
          if (name === 'mark all read') return client.rpc('vudo_all_my_notifications_read');
          // What remains is 'close history'. It goes out as Anna, who made the team, whoever was
          // drawn in `by`.
          return people[0].client.rpc('rotate_team_chat_keys', { p_workspace_id: team });
        }),
      );
      // Refusals are sentences; anything else is a fault of the database, such as two people who wait for each other.
      for (const { error } of answers) expect(error === null || error.code === 'P0001', error?.message).toBe(true);
    }),
    { numRuns: 60 },
  );
});
