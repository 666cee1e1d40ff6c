/*
 * Checks against a test server that muting a chat is stored and can be undone, with a signed-in
 * device that makes a team and its group chat first.
 */
import { afterAll, beforeAll, expect, test, vi } from 'vitest';
import { startTestServer, type TestServer } from '../../../server/testing/testServer.ts';
import { createOfflineDevice } from '../../core/testing/offlineDevice.ts';

let server: TestServer;
beforeAll(async () => {
  server = await startTestServer();
});
afterAll(async () => {
  vi.unstubAllGlobals();
  await server.close();
});

test('a chat is silent until it is allowed to speak again, and a mute that was not stored is no mute', async () => {
  const device = await createOfflineDevice(server);
  await device.signIn();
  const { supabase } = await device.openTab();
  const { isConversationMuted, setConversationMuted } = await import('./conversationMutes.ts');
  const { data: team } = await supabase.rpc('configure_shared_workspace', { p_purpose: 'team', p_name: 'Стройка' });
  const { data } = await supabase.rpc('ensure_team_group_conversation', { p_workspace_id: team });
  const chat = data as string;

  await setConversationMuted(chat, true);
  // Muting again meets the row that is already there and must succeed all the same.
  await setConversationMuted(chat, true);
  expect(await isConversationMuted(chat)).toBe(true);
  await setConversationMuted(chat, false);
  expect(await isConversationMuted(chat)).toBe(false);

  // No conversation has this random id. The backend's error has to reach the caller with its code,
  // not end as a silent success.
  await expect(setConversationMuted(crypto.randomUUID(), true)).rejects.toMatchObject({ code: '42501' });
});
