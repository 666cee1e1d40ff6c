/*
 * Checks that shutting out an account's other sessions really cuts them off, by comparing what a
 * second client can do before and after. A phone client gets its own session, registers for push
 * and listens to a chat, while another client of the same person does the shutting out. Push
 * tokens are counted directly in the database, past the rights of any client. The tests share one
 * server, closed after the last.
 */
import { randomUUID } from 'node:crypto';
import type { SupabaseClient } from '@supabase/supabase-js';
import { afterAll, expect, test } from 'vitest';
import { connectClient, startTestServer } from '../../server/testing/testServer.ts';
import { say } from './chats.ts';
import { call, dataOf, makeTeam, type Person, signUp } from './people.ts';

const server = await startTestServer();
afterAll(() => server.close());

const quiet = { persistSession: false, autoRefreshToken: false };

/** A phone that somebody else holds now: it keeps the token and renews nothing. */
async function signInOnPhone({ id }: Person) {
  const { access_token } = await server.openSession(id);
  // The token travels as a fixed header, so the auth client holds no session of its own; this is
  // why getUser is later handed the token.
  const phone = connectClient(server, {
    auth: quiet,
    global: { headers: { Authorization: `Bearer ${access_token}` } },
  });
  // Realtime authorises channels with a token it is given separately, so this must happen before a
  // channel joins.
  await phone.realtime.setAuth(access_token);
  const { error } = await phone.rpc('upsert_push_token', { p_token: randomUUID(), p_platform: 'android' });
  expect(error).toBeNull();
  return { phone, access_token };
}

async function listen(phone: SupabaseClient, chat: string) {
  const heard: unknown[] = [];
  const filter = `conversation_id=eq.${chat}`;
  const channel = phone
    .channel(`rows-${chat}`)
    .on('postgres_changes', { event: '*', schema: 'public', table: 'team_chat_messages', filter }, (change) =>
      heard.push(change.new),
    );
  const statuses: string[] = [];
  // Both arrays go on filling after the return. Waiting for SUBSCRIBED keeps a message sent right
  // afterwards from being missed.
  channel.subscribe((status) => statuses.push(status));
  await expect.poll(() => statuses).toContain('SUBSCRIBED');
  return { heard, statuses };
}

async function speak(token: string): Promise<{ error: boolean }> {
  const { ok } = await fetch(`${server.url}/realtime/v1/api/broadcast`, {
    method: 'POST',
    headers: { Authorization: `Bearer ${token}` },
    body: JSON.stringify({ messages: [{ topic: 'hall', event: 'hello', payload: {} }] }),
  });
  // fetch does not reject on a refusing status, so that is turned into the error shape of the
  // Supabase calls.
  return { error: !ok };
}

test.each<[string, (laptop: SupabaseClient) => PromiseLike<{ error: unknown }>]>([
  ['a new password', (laptop) => laptop.auth.updateUser({ password: 'новый пароль' })],
  ['signing out the others', (laptop) => laptop.auth.signOut({ scope: 'others' })],
  ['signing out everywhere', (laptop) => laptop.auth.signOut({ scope: 'global' })],
  ['the end of the account', (laptop) => laptop.rpc('delete_own_account')],
])('%s ends every access of a stolen phone', async (_, shutOut) => {
  const { Анна: anna, Борис: boris } = await signUp(server, 'Анна', 'Борис');
  const team = await makeTeam(boris, anna);
  const chat = await call(boris, 'ensure_team_group_conversation', { p_workspace_id: team });
  const { phone, access_token } = await signInOnPhone(anna);
  // Sends fresh requests at each call and returns the names of the services that answered without
  // an error; an empty list means that all refused.
  const answeringServices = async () => {
    const answers = {
      table: phone.from('profiles').select('id'),
      procedure: phone.rpc('touch_my_last_seen'),
      files: phone.storage.from('chat-attachments').upload(`${team}/chat/${randomUUID()}.txt`, 'text'),
      account: phone.auth.getUser(access_token),
      functions: phone.functions.invoke('call-ice', { method: 'POST' }),
      broadcast: speak(access_token),
    };
    const services = await Promise.all(
      Object.entries(answers).map(async ([service, answer]) => ((await answer).error ? [] : [service])),
    );
    return services.flat();
  };
  // Without this, the empty list below could come from requests that never worked.
  expect(await answeringServices()).toHaveLength(6);
  const { heard, statuses } = await listen(phone, chat);
  await dataOf(say(boris, chat, 'Раз', { workspace_id: team }));
  await expect.poll(() => heard).toHaveLength(1);

  expect((await shutOut(anna.client)).error).toBeNull();

  // The second message waits for this, or a channel that is still open could deliver it.
  await expect.poll(() => statuses).toContain('CHANNEL_ERROR');
  await dataOf(say(boris, chat, 'Два', { workspace_id: team }));
  expect(await answeringServices()).toEqual([]);
  expect((await server.database.query('select from push_tokens where user_id = $1', [anna.id])).rows).toEqual([]);
  expect(heard).toHaveLength(1);
  await phone.removeAllChannels();
});

test('a device registered before sessions were known goes with the last one that can have registered it', async () => {
  const { Анна: anna } = await signUp(server, 'Анна');
  const devices = async () =>
    (await server.database.query('select from push_tokens where user_id = $1', [anna.id])).rows;
  await server.database.query(`insert into push_tokens (token, user_id, platform) values ('old', $1, 'web')`, [
    anna.id,
  ]);
  // This session opens after the token was stored, so it cannot have registered the device, and
  // its end leaves the row.
  const later = connectClient(server, { auth: quiet });
  await later.auth.setSession(await server.openSession(anna.id));
  await later.auth.signOut({ scope: 'local' });
  expect(await devices()).toHaveLength(1);

  const recovered = connectClient(server, { auth: quiet });
  await recovered.auth.setSession(await server.openSession(anna.id));
  // A password change ends the other sessions too, so none remains that could have registered the
  // device.
  await recovered.auth.updateUser({ password: 'новый пароль' });
  expect(await devices()).toHaveLength(0);
});
