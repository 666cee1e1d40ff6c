/*
 * Changes a team's chats through API clients while one member's page stays open, and waits for the
 * number in that page's dock to follow without a reload. The group chat and a direct chat feed the
 * same number. Each wait builds on the count that the step before it left, so the steps cannot be
 * reordered freely.
 */
import { expect, test } from 'vitest';
import type { SignedUpUser } from '../server/testing/testServer.ts';
import { say } from '../supabase/tests/chats.ts';
import { startJourneys } from './journey.ts';
import { gatherTeam } from './team.ts';

const journeys = await startJourneys();

test('the dock tells how many messages are unread, and follows what is read on another device', async () => {
  const team = await gatherTeam(journeys);
  const chat = await team.anna.client.rpc('ensure_team_group_conversation', { p_workspace_id: team.id });
  const write = async ({ user, client }: SignedUpUser, text: string) => {
    const { error } = await say({ id: user.id, client }, chat.data, text, { workspace_id: team.id });
    expect(error).toBeNull();
  };
  await write(team.anna, 'Материал привезли');

  const page = await journeys.open({ user: team.petr });
  const chats = (unread: string) => page.getByRole('button', { name: `Чаты${unread}`, exact: true });
  await chats(', 1').waitFor();
  await write(team.anna, 'Разгрузите, пожалуйста');
  await chats(', 2').waitFor();

  // No message is named, and both unread ones must go: the count falls from 2 to none.
  await team.petr.client.rpc('vudo_conversation_read', { p_conversation_id: chat.data, p_message_id: null });
  await chats('').waitFor();
  await write(team.anna, 'Ошиблась чатом');
  await chats(', 1').waitFor();
  // Newest first, so the deleted row is the single unread message, and 1 must fall back to none.
  const written = team.anna.client.from('team_chat_messages').select('id').order('created_at', { ascending: false });
  const { data: newest } = await written.limit(1).single();
  await team.anna.client.rpc('soft_delete_team_chat_message', { p_message_id: newest!.id });
  await chats('').waitFor();

  const direct = await team.anna.client.rpc('open_or_create_direct_chat', { p_other: team.petr.user.id });
  await say({ id: team.anna.user.id, client: team.anna.client }, direct.data, 'Пётр, это вам');
  await chats(', 1').waitFor();
  await team.anna.client.rpc('delete_direct_conversation', { p_conversation_id: direct.data });
  await chats('').waitFor();

  await write(team.petr, 'Уже едем');
  // The count is already empty here, so waiting for that would pass at once. The pause gives a
  // wrongly counted message of his own time to show.
  await page.waitForTimeout(1500);
  expect(await chats('').isVisible()).toBe(true);
});
