/*
 * Calls the function over HTTP on a running test server and checks the relay password, the empty
 * list without settings and the refusal without a sign-in. Settings are stubbed in the environment
 * and undone after each test.
 */
import { createHmac } from 'node:crypto';
import { afterAll, afterEach, expect, test, vi } from 'vitest';
import { signUpUser, startTestServer } from '../../../server/testing/testServer.ts';

const server = await startTestServer();
afterAll(() => server.close());
afterEach(() => vi.unstubAllEnvs());

test('relay servers come with a password for this person, valid for hours', async () => {
  vi.stubEnv('TURN_URLS', 'turn:relay.example.com:3478, turns:relay.example.com:5349');
  vi.stubEnv('TURN_SECRET', 'secret');
  const { client, user } = await signUpUser(server);
  const { data } = await client.functions.invoke('call-ice');
  const [{ urls, username, credential }] = data.iceServers;
  expect(urls).toEqual(['turn:relay.example.com:3478', 'turns:relay.example.com:5349']);
  // The name has the form `expiry:userId`, and an id holds no colon.
  const [expiry, name] = username.split(':');
  expect(name).toBe(user.id);
  // The expiry counts seconds, hence the factor. The handler grants six hours, so five leave room
  // for a slow run.
  expect(Number(expiry) * 1000 - Date.now()).toBeGreaterThan(5 * 3_600_000);
  // The password covers the expiry too: with a later time in the name it would no longer fit.
  expect(credential).toBe(createHmac('sha1', 'secret').update(username).digest('base64'));
});

test('without settings there are none, and without sign-in no answer', async () => {
  const { client } = await signUpUser(server);
  expect((await client.functions.invoke('call-ice')).data).toEqual({ iceServers: [] });
  const address = `${server.url}/functions/v1/call-ice`;
  // No header, a key that stands for no user, and a token that is none.
  for (const headers of [undefined, { Authorization: `Bearer ${server.anonKey}` }, { Authorization: 'Bearer x' }]) {
    const refused = await fetch(address, { method: 'POST', headers });
    expect(refused.status).toBe(401);
    // Without this header a page in a browser could not read the refusal.
    expect(refused.headers.get('access-control-allow-origin')).toBe('*');
  }
  expect((await fetch(address, { method: 'OPTIONS' })).status).toBe(204);
});
