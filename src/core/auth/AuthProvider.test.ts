/*
 * Drives the sign-in state of an opened page against a running server, through sign-up, reload,
 * sign-out, recovery and deletion. The server serves the whole file, while each test gets a device
 * of its own. Reopening that device stands for a reload, so what a test leaves in localStorage
 * decides how the next page starts. Lost connections and late answers are played by replacing the
 * global fetch, and a second client plays the person's other device.
 */
import { beforeEach, expect, test, vi } from 'vitest';
import { connectClient } from '../../../server/testing/testServer.ts';
import { lastMail, newEmail, PASSWORD, signUp } from '../testing/accounts.ts';
import { createDevice } from '../testing/page.ts';
import { openServer } from '../testing/server.ts';

const server = await openServer();
let device: Awaited<ReturnType<typeof createDevice>>;
beforeEach(async () => {
  device = await createDevice(server);
});

/** Requests fail as they do without a network. */
function goOffline(): void {
  // A rejected TypeError is what fetch gives when no connection can be made; an HTTP error would
  // resolve instead.
  vi.stubGlobal('fetch', () => Promise.reject(new TypeError('Failed to fetch')));
}

/** Holds up all answers about records until the returned function is called. */
function holdAnswers(): () => void {
  // Taken before the stub goes in, because the stub would otherwise call itself.
  const realFetch = globalThis.fetch;
  let release = () => {};
  const held = new Promise<void>((resolve) => {
    release = resolve;
  });
  vi.stubGlobal('fetch', async (input: string, init?: RequestInit) => {
    const response = await realFetch(input, init);
    // The server has already done its work here; only the delivery waits. Requests to other paths,
    // such as those for signing in or out, pass without delay.
    if (String(input).includes('/rest/')) await held;
    return response;
  });
  return release;
}

function createOtherClient() {
  // Without persistence this client keeps its session in memory, so it neither overwrites the
  // device's stored session nor shows up in storedSessions.
  return connectClient(server, { auth: { persistSession: false } });
}

function storedSessions(): string[] {
  return Object.keys(localStorage).filter((key) => key.startsWith('sb-'));
}

const entriesOf = (id: string) => Object.keys(localStorage).filter((key) => key.includes(id));

/** What was at work for the person holds its lock until it ends. */
const nothingIsLeftOf = (id: string) => vi.waitFor(() => expect(entriesOf(id)).toEqual([]));

test('A returning person has a name and a session before any request is answered', async () => {
  const { page } = await signUp(server, device, 'Сергей Петров');
  await vi.waitFor(() => expect(page.auth().profileHydrated).toBe(true));
  // From here on no request settles, so the name and session that the reopened page shows can only
  // come from the device.
  vi.stubGlobal('fetch', () => new Promise(() => {}));
  const again = await device.open();
  expect(again.auth()).toMatchObject({ loading: false, profile: { full_name: 'Сергей Петров' } });
});

test('Without a network a session that has run out keeps its person signed in', async () => {
  const { page } = await signUp(server, device);
  const [key] = storedSessions();
  const session = JSON.parse(localStorage.getItem(key)!);
  await page.close();
  // expires_at counts seconds since 1970, so 1 is long past and the client has to ask for a new
  // session before it can use this one.
  localStorage.setItem(key, JSON.stringify({ ...session, expires_at: 1 }));

  // The client tries for half a minute; the clock runs ahead with each attempt.
  vi.useFakeTimers({ toFake: ['Date'] });
  vi.stubGlobal('fetch', () => {
    vi.setSystemTime(Date.now() + 31_000);
    return Promise.reject(new TypeError('Failed to fetch'));
  });
  const again = await device.open();
  expect((await again.supabase.auth.getSession()).data.session).toBeNull();
  // Only Date is faked, so this timer really runs. It leaves time for a late sign-out to show
  // itself before the user is checked.
  await new Promise((resolve) => setTimeout(resolve, 50));
  expect(again.auth().user?.id).toBe(session.user.id);
});

test('A session of another backend, from before the application moved, signs nobody in', async () => {
  // 9e9 seconds lies centuries ahead, so the session can't be turned down merely for having
  // expired.
  const foreign = { access_token: 'old', refresh_token: 'old', expires_at: 9e9, user: { id: 'someone' } };
  localStorage.setItem('sb-elsewhere-auth-token', JSON.stringify(foreign));
  const page = await device.open();
  await vi.waitFor(() => expect(page.auth().user).toBeNull());
  expect(storedSessions()).toEqual([]);
});

test('Signed out without a network means signed out, also after a reload', async () => {
  const { page } = await signUp(server, device);
  goOffline();
  const leaving = page.auth().signOut();
  // Checked before the sign-out is awaited: the stored session must be gone by the time signOut
  // returns its promise, whatever the network does afterwards.
  expect(storedSessions()).toEqual([]);
  await vi.waitFor(() => expect(page.auth().user).toBeNull());
  await leaving;

  const again = await device.open();
  await vi.waitFor(() => expect(again.auth().loading).toBe(false));
  expect(again.auth().user).toBeNull();
  expect((await again.supabase.auth.getSession()).data.session).toBeNull();
});

test('Sign-out ends the session at the backend, but only that of this device', async () => {
  const { email, page } = await signUp(server, device);
  // Kept from before the sign-out, because its refresh token is tried again once the page has
  // left.
  const here = page.auth().session!;
  const elsewhere = createOtherClient();
  await elsewhere.auth.signInWithPassword({ email, password: PASSWORD });
  const { onSignOut } = await import('./signOutSteps.ts');
  let seen = 0;
  // The step gets the leaving person's id and token and puts the token on the request itself. One
  // row read back shows that the backend still accepted it while the step ran.
  onSignOut(async ({ userId, accessToken }) => {
    const own = page.supabase.from('profiles').select('id').eq('id', userId);
    seen = (await own.setHeader('Authorization', `Bearer ${accessToken}`)).data!.length;
  });
  await page.auth().signOut();
  expect(seen).toBe(1);
  // The token of the session that was left is refused, while the other client can still renew its
  // own.
  expect((await elsewhere.auth.refreshSession({ refresh_token: here.refresh_token })).error).not.toBeNull();
  expect((await elsewhere.auth.refreshSession()).error).toBeNull();
});

test('Who is signed out from another device leaves nothing to read on this one', async () => {
  const { email, id, page } = await signUp(server, device);
  // Waits until something is stored under the id; otherwise the final check would also pass on a
  // device that never held anything.
  await vi.waitFor(() => expect(entriesOf(id)).not.toEqual([]));
  const elsewhere = createOtherClient();
  await elsewhere.auth.signInWithPassword({ email, password: PASSWORD });
  // The scope 'others' spares the session of the calling client and ends the rest, among them the
  // one of the open page.
  await elsewhere.auth.signOut({ scope: 'others' });
  // The rows don't matter. The request makes the page meet the backend again after its session was
  // ended elsewhere.
  await page.supabase.from('profiles').select('id');
  await vi.waitFor(() => expect(page.auth().user).toBeNull());
  await nothingIsLeftOf(id);
});

test('After a new signing key an open page is signed out, and says so, instead of asking again and again', async () => {
  const { page } = await signUp(server, device);
  const [key] = storedSessions();
  // Both tokens are replaced, so renewing can't rescue the session, while the untouched expires_at
  // still makes it look current on the device.
  const forged = { access_token: 'of an earlier key', refresh_token: 'of an earlier key' };
  localStorage.setItem(key, JSON.stringify({ ...JSON.parse(localStorage.getItem(key)!), ...forged }));
  await page.supabase.from('profiles').select('id');
  await vi.waitFor(() => expect(page.auth().user).toBeNull());
  const { readEndedSession } = await import('./endedSession.ts');
  expect([readEndedSession(), storedSessions()]).toEqual(['signed out', []]);
});

test('A recovery link leads to a new password and not into the application', async () => {
  const { email, page } = await signUp(server, device);
  await page.auth().signOut();
  await vi.waitFor(async () => expect((await page.auth().resetPassword(email)).error).toBeNull());
  const again = await device.open(lastMail(server, email).path);
  await vi.waitFor(() => expect(again.auth()).toMatchObject({ passwordRecovery: true, user: { email } }));
  // The token is taken out of the address once it is used, and only the type stays.
  await vi.waitFor(() => expect(location.search).toBe('?type=recovery'));

  // The same link a second time: its token is spent, so an error text appears and the address is
  // cleared completely.
  const used = await device.open(lastMail(server, email).path);
  await vi.waitFor(() => expect(used.auth().emailLinkError).toMatch(/ссылку из письма/));
  expect(location.search).toBe('');
});

test('What arrives after a person has left is neither shown nor stored', async () => {
  const { id } = await signUp(server, device);
  // Installed before the page is reopened, so the answers to its first record requests are the
  // ones held back.
  const release = holdAnswers();
  const again = await device.open();
  // Gives the page time to send its requests, so that their answers are outstanding when the
  // person leaves.
  await new Promise((resolve) => setTimeout(resolve, 200));
  const leaving = again.auth().signOut();
  release();
  await leaving;
  // The released answers get time to arrive; checking at once could miss one that restores the
  // profile or writes to storage.
  await new Promise((resolve) => setTimeout(resolve, 200));
  expect(again.auth()).toMatchObject({ user: null, profile: null });
  await nothingIsLeftOf(id);
});

test('Refusals are worded for the person', async () => {
  const { email, page } = await signUp(server, device);
  const { auth } = page;
  expect((await auth().signIn(email, 'не тот')).error).toBe('Неверная почта или пароль.');
  expect((await auth().requestPasswordChange('не тот')).error).toBe('Неверный пароль.');
  const unconfirmed = newEmail();
  await auth().signUp(unconfirmed, PASSWORD, 'Новый');
  expect((await auth().signIn(unconfirmed, PASSWORD)).error).toMatch(/не подтвержд/);
  // The sign-up has just sent a mail, so another one is refused with the number of seconds left to
  // wait.
  expect((await auth().resendConfirmation(unconfirmed)).error).toMatch(/через \d+ с/);
  goOffline();
  expect((await auth().signIn(email, PASSWORD)).error).toMatch(/^Нет связи/);
});

test('A deleted account leaves nothing on the device', async () => {
  const { page } = await signUp(server, device);
  // Read before the deletion, since the user is null afterwards and the id is still needed to
  // search the storage and the database.
  const { id } = page.auth().user!;
  expect(await page.auth().deleteAccount(PASSWORD)).toEqual({ error: null });
  expect(page.auth().user).toBeNull();
  await nothingIsLeftOf(id);
  const { rows } = await server.database.query('select 1 from auth.users where id = $1', [id]);
  expect(rows).toEqual([]);
});

test('An account that was deleted on another device lets nobody in any more', async () => {
  const { email, id } = await signUp(server, device);
  const elsewhere = createOtherClient();
  await elsewhere.auth.signInWithPassword({ email, password: PASSWORD });
  // The device is not told of this. It still holds the stored session and has to find out when it
  // is opened again.
  await elsewhere.rpc('delete_own_account');
  const again = await device.open();
  await vi.waitFor(() => expect(again.auth().user).toBeNull());
  await nothingIsLeftOf(id);
});
