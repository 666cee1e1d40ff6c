/*
 * Checks who may hear and who may speak on the live channels, with real clients on one running
 * server. Four people and the ids of their conversations are made once and shared by the tests,
 * and a client with the service key listens to what gets through. Channels are left after use,
 * since the same clients join the same topics again.
 */
import { randomUUID } from 'node:crypto';
import { afterAll, beforeAll, describe, expect, test, vi } from 'vitest';
import { connectClient, startTestServer } from '../../server/testing/testServer.ts';
import { say } from './chats.ts';
import { call, dataOf, makeTeam, type Person, signUp } from './people.ts';

const server = await startTestServer();
const service = connectClient(server, { key: server.serviceKey });

type Name = 'Анна' | 'Борис' | 'Вера' | 'Глеб';
let people: Record<Name, Person>;
/**
 * Filled before the tests run; its keys are the names in braces in the patterns below.
 */
const ids: Record<string, string> = {};

/** Анна and Борис share a team; Вера waits for Анна's answer to her invitation; Глеб knows all ids but nobody. */
beforeAll(async () => {
  people = await signUp(server, 'Анна', 'Борис', 'Вера', 'Глеб');
  const { Анна: anna, Борис: boris, Вера: vera } = people;
  const team = await makeTeam(anna, boris);
  const { invite_code } = await dataOf(anna.client.from('profiles').select('invite_code').eq('id', anna.id).single());
  Object.assign(ids, {
    anna: anna.id,
    team: await call(anna, 'ensure_team_group_conversation', { p_workspace_id: team }),
    open: await call(anna, 'open_or_create_direct_chat', { p_other: boris.id }),
    waiting: await call(vera, 'invite_direct_chat', { p_invite_code: invite_code }),
  });
  // Gives the live connection the token of the signed-in person, by which private channels tell
  // who is joining.
  for (const { client } of Object.values(people)) await client.realtime.setAuth();
});

// Channels are left before the server closes, so that no client tries to reach it again.
afterAll(async () => {
  await Promise.all(Object.values(people).map(({ client }) => client.removeAllChannels()));
  await service.removeAllChannels();
  await server.close();
});

/**
 * A private channel is subject to the access rules of the database, a public one is not.
 */
const PRIVATE = { config: { private: true } };

async function joins({ client }: Person, topic: string): Promise<boolean> {
  const channel = client.channel(topic, PRIVATE).on('broadcast', { event: 'hello' }, () => {});
  // The first status settles the promise, later ones change nothing; an error or a timeout
  // therefore counts as not joined.
  const status = await new Promise((resolve) => channel.subscribe(resolve));
  await client.removeChannel(channel);
  return status === 'SUBSCRIBED';
}

// Topic, then who hears it, then who may speak on it. Names stand in the order of sign-up, because
// the results are joined in that order and compared as text. In a chat that waits for an answer
// both may listen but neither may speak.
describe.each([
  ['team-chat-{team}', 'Анна Борис', 'Анна Борис'],
  ['team-chat-{waiting}', 'Анна Вера', ''],
  ['team-chat-shell-{team}', '', ''],
  ['dm-call-{open}', 'Анна Борис', 'Анна Борис'],
  ['dm-call-{team}', '', ''],
  ['inbox-{anna}', 'Анна', 'Анна Борис'],
  ['dm-call-ring-{anna}', 'Анна', 'Анна Борис'],
  ['doroz-presence-v1', 'Анна Борис Вера Глеб', 'Анна Борис Вера Глеб'],
  ['anything-{anna}', '', ''],
])('%s', (pattern, listeners, senders) => {
  // A function, because the ids are still empty when the table is turned into tests.
  const topic = () => pattern.replace(/\{(\w+)\}/, (_all, name) => ids[name]);

  test(`is heard by: ${listeners || 'nobody'}`, async () => {
    const heard = await Promise.all(
      Object.entries(people).map(async ([name, person]) => ((await joins(person, topic())) ? [name] : [])),
    );
    // The joins run together, but their results keep the order of the people.
    expect(heard.flat().join(' ')).toBe(listeners);
  });

  test(`is spoken to by: ${senders || 'nobody'}`, async () => {
    const received: string[] = [];
    const ear = service
      .channel(topic(), PRIVATE)
      .on('broadcast', { event: 'hello' }, ({ payload }) => received.push(payload.name));
    await new Promise((resolve) => ear.subscribe(resolve));
    // One after another, so that the names arrive in the order of the table.
    for (const [name, { client }] of Object.entries(people)) {
      const channel = client.channel(topic(), PRIVATE);
      // A refused message may throw or vanish; what the ear receives is the judge.
      await channel.httpSend('hello', { name }).catch(() => {});
      await client.removeChannel(channel);
    }
    // Marks the end: once it has arrived, the earlier messages have too, and silence is proven
    // without a fixed wait.
    await ear.httpSend('hello', { name: 'end' });
    await vi.waitFor(() => expect(received.at(-1)).toBe('end'));
    expect(received.slice(0, -1).join(' ')).toBe(senders);
    await service.removeChannel(ear);
  });
});

test('a removed member hears and says nothing more in a chat that is still open', async () => {
  // Дима is not added to the shared people, so the other tests go on counting four.
  const { Анна: anna, Дима: dima } = { ...people, ...(await signUp(server, 'Дима')) };
  await dima.client.realtime.setAuth();
  const team = await makeTeam(anna, dima);
  const statuses: string[] = [];
  const channel = dima.client.channel(`team-chat-${ids.team}`, PRIVATE).on('broadcast', { event: 'typing' }, () => {});
  channel.subscribe((status) => statuses.push(status));
  await vi.waitFor(() => expect(statuses).toEqual(['SUBSCRIBED']));
  await dataOf(anna.client.from('team_members').delete().match({ workspace_id: team, member_id: dima.id }).select());
  // More than two means that at least two statuses followed the first one, and none of them may be
  // a new subscription. Checking sooner could miss a successful return.
  await vi.waitFor(() => expect(statuses.length).toBeGreaterThan(2));
  expect(statuses.slice(1)).not.toContain('SUBSCRIBED');
  await dima.client.removeAllChannels();
});

test('a new message reaches the open pages of its conversation alone', async () => {
  const { Анна: anna, Борис: boris, Глеб: stranger } = people;
  const heard: string[] = [];
  // Both ask for the same rows with the right id, so the filter cannot tell them apart; the access
  // to the messages has to.
  for (const [name, { client }] of Object.entries({ boris, stranger })) {
    const channel = client
      .channel(`chat-rows-${ids.open}`)
      .on(
        'postgres_changes',
        { event: '*', schema: 'public', table: 'team_chat_messages', filter: `conversation_id=eq.${ids.open}` },
        ({ new: row }) => heard.push(`${name}: ${(row as { notify_preview: string }).notify_preview}`),
      );
    await new Promise((resolve) => channel.subscribe(resolve));
  }
  await dataOf(say(anna, ids.open, 'Раз', { id: randomUUID() }));
  await dataOf(say(anna, ids.open, 'Два', { id: randomUUID() }));
  await vi.waitFor(() => expect(heard).toHaveLength(2));
  // Anything that reached the stranger would stand in this list under his name.
  expect(heard).toEqual(['boris: Раз', 'boris: Два']);
});

test('whoever hides being online leaves no trace of a visit', async () => {
  const { Анна: anna, Борис: boris } = people;
  const seen = async () =>
    (await dataOf(boris.client.from('profiles').select('last_seen_at').eq('id', anna.id).single())).last_seen_at;
  const now = await call(anna, 'touch_my_last_seen');
  expect(await seen()).toBe(now);
  await dataOf(anna.client.from('profiles').update({ hide_online: true }).eq('id', anna.id).select('id'));
  // The call still answers with a time, but others find null, so the visit from before hiding is
  // gone as well.
  expect(await call(anna, 'touch_my_last_seen')).toBeTruthy();
  expect(await seen()).toBeNull();
});

test('nobody shows another person as online', async () => {
  const { Анна: anna, Борис: boris, Глеб: stranger } = people;
  const join = async ({ client }: Person, key: string) => {
    const channel = client
      .channel('doroz-presence-v1', { config: { private: true, presence: { key } } })
      .on('presence', { event: 'sync' }, () => {});
    await new Promise((resolve) => channel.subscribe(resolve));
    return channel;
  };
  const seen = await join(boris, boris.id);
  // Глеб claims the id of Анна twice, as the key of his presence and in what he tracks. Both must
  // be replaced by his own id before Борис sees them.
  await (await join(stranger, anna.id)).track({ user_id: anna.id, hide_online: false });
  await vi.waitFor(() => expect(seen.presenceState()).toMatchObject({ [stranger.id]: [{ user_id: stranger.id }] }));
  expect(seen.presenceState()).not.toHaveProperty(anna.id);
});
