/*
 * Subscribes every role of a shared cast to row changes and checks which of them hear an insert or
 * a delete. A test opens its listeners first, writes through a client, polls until someone who
 * must hear the change has heard it, then settles the channels, so that silence from the other
 * roles counts as proof. One server and one cast serve all the tests, and channels are removed
 * after each. The last test deletes the cast's space, so tests that need the space have to run
 * before it.
 */
import { randomUUID } from 'node:crypto';
import { afterAll, afterEach, expect, test } from 'vitest';
import { startTestServer } from '../../server/testing/testServer.ts';
import { gatherCast, ROLES, type Role } from './cast.ts';
import { say } from './chats.ts';
import { call, dataOf } from './people.ts';

const server = await startTestServer();
afterAll(() => server.close());
const cast = await gatherCast(server);
const { owner, member, service, spaceId } = cast;
afterEach(() => Promise.all(ROLES.map((role) => cast[role].client.removeAllChannels())));

/** What each of the cast hears of a table, as "INSERT <id>". */
async function listen(table: string, filter?: string) {
  const heard: Partial<Record<Role, string[]>> = {};
  const channels = ROLES.map((role) =>
    cast[role].client
      .channel(randomUUID())
      .on<{ id: string }>('postgres_changes', { event: '*', schema: 'public', table, filter }, (change) => {
        // An insert carries its id in `new` and a delete in `old`, so the two are merged. A role
        // that hears nothing gets no key in `heard`, and the assertions on whole objects and on
        // keys count on that.
        heard[role] = [...(heard[role] ?? []), `${change.eventType} ${{ ...change.old, ...change.new }.id}`];
      })
      .subscribe(),
  );
  // A change written before a channel has joined would be missed, so nobody gets the result until
  // all channels are in.
  await expect.poll(() => channels.every(({ state }) => state === 'joined')).toBe(true);
  /** A socket keeps its order: once the answer to a frame is there, so is all that was sent to it before. */
  const settle = () => Promise.all(channels.map((channel) => channel.untrack()));
  return { heard, settle };
}

test('a deletion is told to those who could see the row, and gives away none of its values', async () => {
  const id = randomUUID();
  await dataOf(owner.client.from('assets').insert({ id, workspace_id: spaceId, name: 'Касса', quantity: 70_000 }));
  // The filter names the row's exact quantity. If the deletion came through here, hearing it would
  // confirm the value to a listener who had only guessed it.
  const guessed = await listen('assets', 'quantity=eq.70000');
  const all = await listen('assets');
  const bySpace = await listen('assets', `workspace_id=eq.${spaceId}`);
  await dataOf(owner.client.from('assets').delete().eq('id', id));

  await expect.poll(() => all.heard.owner).toContain(`DELETE ${id}`);
  await all.settle();
  const told = ({ heard }: typeof all) => ROLES.filter((role) => heard[role]?.includes(`DELETE ${id}`));
  expect(told(all)).toEqual(['owner', 'editor', 'member']);
  expect(told(bySpace)).toEqual(['owner', 'editor', 'member']);
  expect(told(guessed)).toEqual([]);
});

test('messages reach the people of their chat, unless the rules hide them from one', async () => {
  const group = await call(owner, 'ensure_team_group_conversation', { p_workspace_id: spaceId });
  const direct = await call(owner, 'open_or_create_direct_chat', { p_other: member.id });
  // The editor's clearing of the group chat lies far in the future, so a message written now falls
  // before it. That is why the expected object at the end has no editor key.
  const cleared = { user_id: cast.editor.id, conversation_id: group, cleared_at: '2999-01-01' };
  await dataOf(service.from('chat_conversation_clears').insert(cleared));
  const { heard, settle } = await listen('team_chat_messages');
  const [toOne, toAll] = [randomUUID(), randomUUID()];
  await dataOf(say(owner, direct, 'Зайди ко мне', { id: toOne }));
  await dataOf(say(owner, group, 'Завтра в восемь', { id: toAll, workspace_id: spaceId }));

  await expect.poll(() => heard.owner).toHaveLength(2);
  await settle();
  const both = [`INSERT ${toOne}`, `INSERT ${toAll}`];
  expect(heard).toEqual({ owner: both, member: both, blindMember: [`INSERT ${toAll}`] });
});

test('both sides hear that their chat is deleted', async () => {
  const direct = await call(owner, 'open_or_create_direct_chat', { p_other: member.id });
  const { heard, settle } = await listen('team_conversations', `id=eq.${direct}`);
  await call(member, 'delete_direct_conversation', { p_conversation_id: direct });
  await expect.poll(() => heard.owner).toContain(`DELETE ${direct}`);
  await settle();
  expect(Object.keys(heard).sort()).toEqual(['member', 'owner']);
});

test('members learn of the end of their space by their own membership', async () => {
  // The filter is the member's own id, because the workspace row is what gets deleted and the
  // membership goes with it.
  const { heard, settle } = await listen('team_members', `member_id=eq.${member.id}`);
  await dataOf(service.from('workspaces').delete().eq('id', spaceId));
  await expect.poll(() => heard.member).toEqual([expect.stringMatching(/^DELETE/)]);
  await settle();
  expect(heard.stranger).toBeUndefined();
});
