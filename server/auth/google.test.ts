/*
 * Plays the Google sign-in from the browser's side against a running test server, following each
 * redirect by hand. Google's token endpoint is replaced through a stubbed fetch, and the settings
 * through stubbed environment variables. The tests share one server and what it stores, so they
 * use different addresses and sub values.
 */
import { UnsecuredJWT } from 'jose';
import { afterAll, afterEach, beforeAll, expect, test, vi } from 'vitest';
import { connectClient, startTestServer, type TestServer } from '../testing/testServer.ts';

let server: TestServer;
beforeAll(async () => {
  server = await startTestServer();
});
afterAll(() => server.close());
// Without this the stubbed settings and fetch of one test would reach the next.
afterEach(() => {
  vi.unstubAllEnvs();
  vi.unstubAllGlobals();
});

const PAGE = 'http://localhost:5173';
/**
 * Redirects are not followed, so a test can read the location header and nothing needs to listen
 * at PAGE.
 */
const open = (address: string, cookie = '') => fetch(address, { redirect: 'manual', headers: { cookie } });

/** What stands behind the # of the address that an answer leads to. */
function resultOf(answer: Response): Record<string, string> {
  // An answer without a location makes new URL throw, which fails the test at this point.
  const address = new URL(answer.headers.get('location') ?? '');
  expect(address.origin).toBe(PAGE);
  return Object.fromEntries(new URLSearchParams(address.hash.slice(1)));
}

/** Goes the way of a browser; Google itself is played by this answer to the server's question. */
async function signInAs(person: object, { cookie }: { cookie?: string } = {}) {
  vi.stubEnv('GOOGLE_CLIENT_ID', 'id');
  vi.stubEnv('GOOGLE_CLIENT_SECRET', 'secret');
  const begun = await open(`${server.url}/auth/v1/authorize?provider=google&redirect_to=${PAGE}`);
  const google = new URL(begun.headers.get('location') ?? '');
  expect(google.host).toBe('accounts.google.com');

  // Kept before the stub goes in, because the test's own requests use the same global fetch and
  // would otherwise call the stub forever. On a second sign-in within a test this is the earlier
  // stub, but the newer one answers for Google first.
  const passOn = fetch;
  vi.stubGlobal('fetch', async (address: string | URL | Request, init?: RequestInit) => {
    if (String(address) !== 'https://oauth2.googleapis.com/token') return passOn(address, init);
    expect(Object.fromEntries(init?.body as URLSearchParams)).toMatchObject({ code: 'c0de', client_secret: 'secret' });
    return Response.json({ id_token: new UnsecuredJWT({ ...person }).encode() });
  });
  // The state comes from the address the server built, and the cookie set along with it goes back
  // too. Only its name=value part is sent, as a browser would do.
  const back = `${google.searchParams.get('redirect_uri')}?code=c0de&state=${google.searchParams.get('state')}`;
  return resultOf(await open(back, cookie ?? begun.headers.get('set-cookie')?.split(';')[0]));
}

test('without settings the page learns that Google is not set up', async () => {
  const answer = await open(`${server.url}/auth/v1/authorize?provider=google&redirect_to=${PAGE}`);
  expect(resultOf(answer)).toMatchObject({ error: 'provider_disabled' });
});

test.each([
  ['without settings', '', 'не настроен'],
  ['with them', 'id', 'По этому адресу войти через Google нельзя'],
])('whoever has the page from another address of the server reads there why it fails: %s', async (_, id, reason) => {
  vi.stubEnv('GOOGLE_CLIENT_ID', id);
  vi.stubEnv('GOOGLE_CLIENT_SECRET', 'secret');
  const address = server.url.replace('localhost', '127.0.0.1');
  const begin = async (page: string) => {
    const answer = await open(`${address}/auth/v1/authorize?provider=google&redirect_to=${page}`);
    return new URL(answer.headers.get('location') ?? '');
  };
  const { origin, hash } = await begin(address);
  expect(origin).toBe(address);
  expect(new URLSearchParams(hash.slice(1)).get('error_description')).toContain(reason);
  // A foreign redirect_to must not become the target, not even for an error.
  expect((await begin('https://evil.example')).hostname).not.toBe('evil.example');
});

test('Google opens the account of the same address, and shuts out whoever took it unconfirmed', async () => {
  const client = connectClient(server, { auth: { persistSession: false, autoRefreshToken: false } });
  const squatter = { email: 'vera@example.com', password: 'squatters-own' };
  await client.auth.signUp(squatter);

  // The capital letter is deliberate: the address still has to lead to the account signed up in
  // lower case.
  const vera = { sub: '77', email: 'Vera@example.com', email_verified: true, name: 'Вера', picture: 'https://x/y.png' };
  const { access_token, refresh_token, token_type } = await signInAs(vera);
  expect(token_type).toBe('bearer');
  const { data } = await client.auth.setSession({ access_token, refresh_token });
  expect(data.user).toMatchObject({ email: squatter.email, app_metadata: { providers: ['email', 'google'] } });
  // The password chosen before the address was confirmed has to stop working once Google vouches
  // for its owner.
  expect((await client.auth.signInWithPassword(squatter)).error?.code).toBe('invalid_credentials');

  // Later the address at Google may be another one: it stays the same person.
  const again = await signInAs({ ...vera, email: 'vera.new@example.com' });
  // The sub is still 77, and that decides which account opens, not the address.
  const { data: later } = await client.auth.getUser(again.access_token);
  expect(later.user?.id).toBe(data.user?.id);
});

test('an unconfirmed address, or a sign-in that another browser began, opens nothing', async () => {
  const person = { sub: '78', email: 'gleb@example.com', email_verified: false };
  expect(await signInAs(person)).toMatchObject({ error: 'access_denied' });
  // The address counts as verified this time, so the foreign cookie is the one thing left that can
  // cause the refusal.
  expect(await signInAs({ ...person, email_verified: true }, { cookie: 'x=1' })).toMatchObject({
    error: 'invalid_request',
  });
});
