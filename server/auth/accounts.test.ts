/*
 * Tests accounts from the outside, with the client library and with plain requests: sign-up,
 * sessions, mailed codes and links, changes of address and password, and the limits on guesses and
 * mails. One server serves nearly the whole file, so accounts and used-up limits of one test are
 * still there in the next. That is why tests take new addresses and networks. Mails are read back
 * from the server, and waiting is done by moving the clock.
 */
import type { SupabaseClient } from '@supabase/supabase-js';
import { afterAll, afterEach, beforeAll, expect, test, vi } from 'vitest';
import { connectClient, startTestServer, type TestServer } from '../testing/testServer.ts';

let server: TestServer;
beforeAll(async () => {
  // With `trustProxy` the server believes the `x-forwarded-for` header, which lets a test come
  // from as many networks as it needs.
  server = await startTestServer({ trustProxy: true });
});
afterAll(() => server.close());
// Otherwise a clock moved by `waitAMinute` would stay moved in the next test.
afterEach(() => void vi.useRealTimers());

const PASSWORD = 'лесной-дом-7';
/**
 * It goes up through the whole file, so an address built from a new number has no account yet.
 */
let people = 0;

/**
 * Stands for one device: the session lives in this client's memory alone, and no timer renews it
 * behind the test's back.
 */
function newClient(headers = {}): SupabaseClient {
  return connectClient(server, { auth: { persistSession: false, autoRefreshToken: false }, global: { headers } });
}

/** Mails go out once a minute to an address. */
function waitAMinute(): void {
  // Only `Date` is faked, so real timers and requests go on. The faked clock stands still, and a
  // second call starts from the time already moved, so two calls make 122 seconds.
  vi.useFakeTimers({ toFake: ['Date'], now: Date.now() + 61_000 });
}

/**
 * `find` takes the first match, so this relies on `server.mails()` giving the newest mail first.
 */
function lastMail(email: string) {
  const mail = server.mails().find(({ to }) => to === email);
  if (!mail) throw new Error(`No mail to ${email}`);
  // The link is escaped in the HTML. Left so, its parameter would be called `amp;token_hash` and
  // not be found below.
  const link = new URL(mail.html.match(/href="([^"]+)"/)?.[1].replaceAll('&amp;', '&') ?? '');
  return {
    ...mail,
    code: mail.html.match(/>(\d{6})</)?.[1] ?? '',
    link,
    hash: link.searchParams.get('token_hash') ?? '',
  };
}

/**
 * Signs a person up and confirms the address by the mailed code, so the client comes back signed
 * in. A caller that brings its own address raises `people` itself, because the number chooses the
 * network too.
 */
async function signUp(email = `person${++people}@example.com`) {
  // Too many mails for people behind one address would have to wait.
  const client = newClient({ 'x-forwarded-for': `203.0.113.${people}` });
  await client.auth.signUp({ email, password: PASSWORD, options: { data: { full_name: 'Анна' } } });
  const { data, error } = await client.auth.verifyOtp({ email, token: lastMail(email).code, type: 'signup' });
  expect(error).toBeNull();
  return { client, email, session: data.session! };
}

test('a sign-up is confirmed by the code of any of its last mails, once', async () => {
  const client = newClient();
  const email = 'novaya@example.com';
  // Spaces and capitals are put in on purpose: the account must answer to the plain address in
  // small letters.
  const first = await client.auth.signUp({
    email: ' Novaya@Example.com ',
    password: PASSWORD,
    options: { data: { full_name: 'Анна' }, emailRedirectTo: 'http://localhost:5173/?type=signup' },
  });
  expect(first.data).toMatchObject({ session: null, user: { email, user_metadata: { full_name: 'Анна' } } });
  const oldMail = lastMail(email);
  expect(oldMail).toMatchObject({ subject: 'Код для входа в Duroz', link: { origin: 'http://localhost:5173' } });
  expect(oldMail.link.searchParams.get('type')).toBe('signup');

  const early = await client.auth.signInWithPassword({ email, password: PASSWORD });
  expect(early.error).toMatchObject({ code: 'email_not_confirmed', status: 400 });
  // The mail of the sign-up has only just gone out, so another has to wait, and the message says
  // how long.
  const hasty = await client.auth.resend({ type: 'signup', email });
  expect(hasty.error).toMatchObject({ code: 'over_email_send_rate_limit', status: 429 });
  expect(hasty.error?.message).toMatch(/after \d+ seconds/);

  waitAMinute();
  expect((await client.auth.resend({ type: 'signup', email })).error).toBeNull();
  const newMail = lastMail(email);
  // A second mail doesn't end the code of the first, and `email` is accepted as the type of a
  // sign-up code.
  const confirmed = await client.auth.verifyOtp({ email, token: oldMail.code, type: 'email' });
  expect(confirmed.data.session).toMatchObject({ token_type: 'bearer', expires_in: 3600, user: { email } });
  // Confirming by one mail uses up the others as well, so this link fails although nobody has
  // opened it.
  const stale = await client.auth.verifyOtp({ token_hash: newMail.hash, type: 'signup' });
  expect(stale.error).toMatchObject({ code: 'otp_expired', status: 403 });
});

test('nobody learns which addresses have an account', async () => {
  const { email, client } = await signUp();
  waitAMinute();
  const mails = server.mails().length;
  const stranger = newClient();
  const options = { data: { full_name: 'Анна', phone: '1' } };
  const again = await stranger.auth.signUp({ email, password: 'another-one', options });
  const fresh = await stranger.auth.signUp({ email: 'fresh@example.com', password: 'another-one', options });
  // Blots out addresses, ids and times of day, which differ between two answers anyway. What is
  // left has to be the same to the letter.
  const form = (user: object | null) =>
    JSON.stringify(user).replace(
      /[\w.-]+@example\.com|[0-9a-f]{8}(-[0-9a-f]{4}){3}-[0-9a-f]{12}|[\d:.]+(?=Z|\+00)/g,
      '…',
    );
  expect(form(again.data.user)).toEqual(form(fresh.data.user));
  expect(again.data.user?.identities).toHaveLength(1);
  // The id must be made up, but it must not be the real one either, which would give the account
  // away.
  expect(again.data.user?.id).not.toBe((await client.auth.getUser()).data.user?.id);

  expect(await stranger.auth.resetPasswordForEmail('nobody@example.com')).toEqual({ data: {}, error: null });
  // The sign-up for the taken address sent nothing, yet a resend is refused just as if it had.
  expect(await stranger.auth.resend({ type: 'signup', email })).toMatchObject({ error: { status: 429 } });
  // The one new mail is for the fresh address. Neither the taken nor the unknown one got any.
  expect(server.mails()).toHaveLength(mails + 1);
  expect((await newClient().auth.signInWithPassword({ email, password: PASSWORD })).error).toBeNull();
});

test('an answer lost on the way and a second tab keep the session, a copied old token ends it', async () => {
  const { session } = await signUp();
  const renew = (refresh_token: string) => newClient().auth.refreshSession({ refresh_token });

  // Two tabs renew with the same token at once and have to end up with the same successor.
  const [here, there] = await Promise.all([renew(session.refresh_token), renew(session.refresh_token)]);
  const second = here.data.session?.refresh_token ?? '';
  expect(there.data.session?.refresh_token).toBe(second);
  // This is the case of the lost answer: while the successor is unused, the old token gives it
  // once more.
  expect((await renew(session.refresh_token)).data.session?.refresh_token).toBe(second);

  const third = (await renew(second)).data.session?.refresh_token ?? '';
  expect(third).not.toBe(second);
  // Now the successor has been used, so its holder did receive it, and the first token can only
  // come from a copy. The whole session ends, which is why the newest token fails too on the next
  // line.
  expect((await renew(session.refresh_token)).error).toMatchObject({ code: 'refresh_token_not_found', status: 400 });
  expect((await renew(third)).error?.code).toBe('refresh_token_not_found');
});

test('a device hears that its account is deleted, with its token and when it renews the session', async () => {
  const { client, email } = await signUp();
  const elsewhere = newClient();
  const { data } = await elsewhere.auth.signInWithPassword({ email, password: PASSWORD });
  expect((await client.rpc('delete_own_account')).error).toBeNull();
  // The access token itself has not run out, but the account that it speaks of is gone.
  expect((await elsewhere.auth.getUser()).error?.code).toBe('user_not_found');
  const { refresh_token } = data.session!;
  expect((await newClient().auth.refreshSession({ refresh_token })).error?.code).toBe('user_not_found');
  // Nobody else does.
  const stranger = await newClient().auth.signInWithPassword({ email, password: PASSWORD });
  expect(stranger.error?.code).toBe('invalid_credentials');
});

test('a link that was mailed to somebody else is refused where a person is signed in, and stays good', async () => {
  const { session } = await signUp();
  const { client: other, email } = await signUp();
  waitAMinute();
  await other.auth.resetPasswordForEmail(email);
  await other.auth.updateUser({ email: 'another@example.com' });
  await newClient().auth.signUp({ email: 'new@example.com', password: PASSWORD });
  const headers = { Authorization: `Bearer ${session.access_token}` };
  // This client carries the first person's token in its header, so it opens the links below as
  // somebody who is signed in.
  const here = connectClient(server, { auth: { persistSession: false }, global: { headers } });
  // The order matters: a change of address ends the links mailed before it, so the recovery link
  // is tried first.
  for (const [type, address] of [
    ['recovery', email],
    ['email_change', 'another@example.com'],
    ['signup', 'new@example.com'],
  ] as const) {
    const link = { token_hash: lastMail(address).hash, type };
    const refused = await here.auth.verifyOtp(link);
    expect(refused.error).toMatchObject({
      code: 'link_of_another_account',
      message: expect.stringContaining(` ${address},`),
    });
    // The refusal must not use the link up: a client without a session can still open it.
    expect((await newClient().auth.verifyOtp(link)).error).toBeNull();
  }
});

test('the mailed link lets a person set a new password, which ends the sessions elsewhere', async () => {
  const { client: phone, email } = await signUp();
  const laptop = newClient();
  // Anybody may ask for this mail, and puts nothing of their own into it.
  const redirectTo = `${server.url}/?token_hash=of-another-account`;
  expect((await laptop.auth.resetPasswordForEmail(email, { redirectTo })).error).toBeNull();
  const mail = lastMail(email);
  // The `token_hash` that came with the request is gone, and the link holds the mail's own and no
  // other.
  expect(mail.link.href).toBe(`${server.url}/?type=recovery&token_hash=${mail.hash}`);
  expect((await laptop.auth.verifyOtp({ token_hash: mail.hash, type: 'recovery' })).error).toBeNull();

  const refusals = [
    ['12345', { code: 'weak_password', status: 422, reasons: ['length'] }],
    [PASSWORD, { code: 'same_password', status: 422 }],
  ] as const;
  // A refused password leaves the session as it was, so the same client can go on to set a good
  // one.
  for (const [password, refusal] of refusals) {
    expect((await laptop.auth.updateUser({ password })).error).toMatchObject(refusal);
  }
  expect((await laptop.auth.updateUser({ password: 'новый пароль' })).error).toBeNull();
  expect((await laptop.auth.getUser()).data.user?.email).toBe(email);
  // The phone's session is from before the change and ends. The laptop made the change and stays
  // signed in.
  expect((await phone.auth.getUser()).data.user).toBeNull();
  expect((await phone.auth.signInWithPassword({ email, password: PASSWORD })).error?.code).toBe('invalid_credentials');
  expect((await phone.auth.signInWithPassword({ email, password: 'новый пароль' })).error).toBeNull();
});

test('a new address counts once its owner has confirmed it', async () => {
  const { client, email } = await signUp();
  const { email: taken } = await signUp();
  const wanted = `new-${email}`;
  // A return address that isn't allowed causes no error. The link just leads to the server itself
  // instead.
  const asked = await client.auth.updateUser({ email: wanted }, { emailRedirectTo: 'https://evil.example/?type=x' });
  expect(asked.data.user).toMatchObject({ email, new_email: wanted });
  const mail = lastMail(wanted);
  expect(mail.link.origin).toBe(server.url);
  const { data } = await newClient().auth.verifyOtp({ token_hash: mail.hash, type: 'email_change' });
  expect(data.user).toMatchObject({ email: wanted });
  expect(data.user?.new_email).toBeUndefined();

  // Another person's is answered like a free one, and no earlier mail gives it away.
  waitAMinute();
  // The account has moved to `wanted`, so its former address is free again. Asking for it first
  // gives an earlier link, which the request for the taken address must then replace.
  await client.auth.updateUser({ email });
  expect((await client.auth.updateUser({ email: taken })).data.user).toMatchObject({ email: wanted, new_email: taken });
  expect(lastMail(taken).hash).not.toBe(lastMail(email).hash);
  // If this link still worked, one could tell that the later wish was not taken seriously, and so
  // that its address has an account.
  const stale = await newClient().auth.verifyOtp({ token_hash: lastMail(email).hash, type: 'email_change' });
  expect(stale.error?.code).toBe('otp_expired');
});

test('signing out here leaves the other devices signed in', async () => {
  const { client, email } = await signUp();
  const other = newClient();
  await other.auth.signInWithPassword({ email, password: PASSWORD });
  // Kept beforehand, because the client forgets its session when it signs out.
  const refreshToken = (await client.auth.getSession()).data.session?.refresh_token ?? '';
  // The scope has to be named: by default the library signs out all devices of the account.
  expect((await client.auth.signOut({ scope: 'local' })).error).toBeNull();
  expect((await client.auth.refreshSession({ refresh_token: refreshToken })).error?.code).toBe(
    'refresh_token_not_found',
  );
  expect((await other.auth.getUser()).data.user?.email).toBe(email);
  // New metadata joins the old and does not replace it, so the name from the sign-up is still
  // there.
  expect((await other.auth.updateUser({ data: { nickname: 'Аня' } })).data.user?.user_metadata).toMatchObject({
    full_name: 'Анна',
    nickname: 'Аня',
  });
});

/**
 * Goes around the client library, to name the network that a request comes from and get the bare
 * status back.
 */
const post = (path: string, body: object, from: string, { url } = server) =>
  fetch(`${url}/auth/v1/${path}`, {
    method: 'POST',
    headers: { 'x-forwarded-for': from },
    body: JSON.stringify(body),
  }).then((answer) => answer.status);

const guess = (email: string, from: string, password = 'wrong') =>
  post('token?grant_type=password', { email, password }, from);

test('whoever guesses passwords waits longer and longer, from whichever address of their network', async () => {
  const { email } = await signUp();
  // Each guess has its own account and its own address, but the first four groups of the address
  // are the same. They count as one network, so 30 of the 32 are answered and two have to wait.
  const guesses = await Promise.all(
    Array.from({ length: 32 }, (_, index) => guess(`nobody${index}@example.com`, `2001:db8:1:2::${index}`)),
  );
  expect(guesses.filter((status) => status === 400)).toHaveLength(30);
  // Even the right password has to wait here, as this address is in the same network.
  expect(await guess(email, '2001:db8:1:2:ffff::1', PASSWORD)).toBe(429);
  // The fourth group differs, so this is another network, with tries of its own.
  expect(await guess(email, '2001:db8:1:3::1', PASSWORD)).toBe(200);
});

test('whoever guesses the password of one account is paused, and its owner gets in from elsewhere', async () => {
  const { email } = await signUp();
  // All 20 guesses aim at one account, where the limit is 10, well below the 30 that a network has
  // for different accounts.
  const guesses = await Promise.all(Array.from({ length: 20 }, () => guess(email, '203.0.113.1')));
  expect(guesses.filter((status) => status === 400)).toHaveLength(10);
  // The calls run one after the other. The right password is refused where the guesses came from
  // and accepted from the next network.
  expect([await guess(email, '203.0.113.1', PASSWORD), await guess(email, '203.0.113.2', PASSWORD)]).toEqual([
    429, 200,
  ]);
});

// No address is asked for twice, so the pause between two mails to one address would stop nothing
// here. It is the network that runs out, after 30 of the 60.
test('nobody has mails sent to one stranger after another', async () => {
  const sent = await Promise.all(
    Array.from({ length: 60 }, (_, index) => post('recover', { email: `stranger${index}@example.com` }, '192.0.2.7')),
  );
  expect(sent.filter((status) => status === 200)).toHaveLength(30);
  expect(await post('recover', { email: 'stranger99@example.com' }, '192.0.2.8')).toBe(200);
});

test('a stranger who asks for an address again and again keeps it from no mail of its own', async () => {
  const ask = (network: number) =>
    post('signup', { email: 'vera@example.org', password: PASSWORD }, `198.51.100.${network}`);
  // A second request from the same network comes too soon, but the first network's requests don't
  // hold up the second one.
  expect([await ask(1), await ask(1), await ask(2), await ask(2)]).toEqual([200, 429, 200, 429]);
  // There is a limit for all networks together too: somewhere among 12 more of them the address
  // gets no further mail for now.
  expect(await Promise.all(Array.from({ length: 12 }, (_, index) => ask(index + 3)))).toContain(429);
});

test('behind a plain proxy a visitor can claim no other address, and reads no mails', async () => {
  // Without `trustProxy` the header counts for nothing, so all requests to this server come from
  // one and the same place.
  const plain = await startTestServer();
  await post('signup', { email: 'vera@example.com', password: PASSWORD }, '', plain);
  const guess = (_: unknown, index: number) =>
    post('verify', { type: 'recovery', token_hash: 'x' }, `203.0.113.${index}`, plain);
  // 31 claimed addresses don't give 31 separate allowances, so at least one of the tries is
  // paused.
  expect(await Promise.all(Array.from({ length: 31 }, guess))).toContain(429);

  const read = async (path: string) => (await fetch(plain.url + path)).text();
  expect(await read(`/mail/${plain.mailKey}`)).toContain('vera@example.com');
  // The mails are shown under the key alone, and neither a path without one nor a made-up key
  // brings them up.
  for (const path of ['/mail', '/mail/', `/mail/${'0'.repeat(32)}`]) expect(await read(path)).not.toContain('vera@');
  await plain.close();
});

// The passwords are sent for one address in the given order. `waits` tells whether a minute passes
// before each, so that each can bring a mail. In the last case the owner's own sign-up comes too
// soon, and the code that the owner types in is from the stranger's mail.
test.each([
  ['the stranger comes second', [PASSWORD, 'чужой пароль'], true],
  ['the stranger comes second and tries again', [PASSWORD, 'чужой пароль', 'чужой пароль'], true],
  ["the owner comes too soon for another mail, and takes the stranger's", ['чужой пароль', PASSWORD], false],
])("confirming an address never confirms a stranger's password: %s", async (_, passwords, waits) => {
  const email = `person${++people}@example.com`;
  for (const password of passwords) {
    if (waits) waitAMinute();
    await newClient().auth.signUp({ email, password });
  }
  const owner = newClient();
  expect((await owner.auth.verifyOtp({ email, token: lastMail(email).code, type: 'signup' })).error).toBeNull();
  const signIn = async (password: string) => (await newClient().auth.signInWithPassword({ email, password })).error;
  // The address is confirmed in all three cases, but the stranger's password must not open the
  // account in any.
  expect(await signIn('чужой пароль')).toMatchObject({ code: 'invalid_credentials' });
  // The answer is not looked at. What counts is that the owner gets in with this password
  // afterwards.
  await owner.auth.updateUser({ password: PASSWORD });
  expect(await signIn(PASSWORD)).toBeNull();
});

test('an office that has signed up too many at once is paused, which helps no stranger in', async () => {
  const signUpFrom = (network: string, email: string, password: string) => post('signup', { email, password }, network);
  const email = `person${++people}@example.com`;
  await signUpFrom('192.0.2.20', email, 'чужой пароль');
  // The office uses up its 30 sign-ups, so the owner's own attempt on the next lines is turned
  // away and the stranger's stays the only one for this address.
  const office = Array.from({ length: 40 }, (_, index) =>
    signUpFrom('192.0.2.21', `clerk${index}@example.com`, PASSWORD),
  );
  expect((await Promise.all(office)).filter((status) => status === 200)).toHaveLength(30);
  expect(await signUpFrom('192.0.2.21', email, PASSWORD)).toBe(429);

  // The owner confirms with the code that the stranger's sign-up caused. That must not make the
  // stranger's password valid, so the sign-in below gets 400.
  await newClient().auth.verifyOtp({ email, token: lastMail(email).code, type: 'signup' });
  expect(await post('token?grant_type=password', { email, password: 'чужой пароль' }, '192.0.2.20')).toBe(400);
});

test('who has an account does not wait until a crowd has signed up', async () => {
  const email = `person${++people}@example.com`;
  await signUp(email);
  await newClient().auth.verifyOtp({ email, token: lastMail(email).code, type: 'signup' });
  let done = 0;
  const crowd = Array.from({ length: 20 }, async (_, index) => {
    await post('signup', { email: `crowd${index}@example.com`, password: PASSWORD }, '192.0.2.30');
    done++;
  });
  // Once one sign-up is through, the others are still under way, so the sign-in below falls into
  // the midst of the crowd.
  await vi.waitFor(() => expect(done).toBe(1), { interval: 5, timeout: 20_000 });
  expect(await post('token?grant_type=password', { email, password: PASSWORD }, '192.0.2.31')).toBe(200);
  // Fewer than half were done when the sign-in was answered, so it did not have to queue behind
  // all 20.
  expect(done).toBeLessThan(10);
  await Promise.all(crowd);
});

test('who signs up twice with the same password keeps it', async () => {
  const email = `person${++people}@example.com`;
  await newClient().auth.signUp({ email, password: PASSWORD });
  waitAMinute();
  // Signs up again with the same password and confirms by the code of the newest mail.
  await signUp(email);
  expect((await newClient().auth.signInWithPassword({ email, password: PASSWORD })).error).toBeNull();
});

test('a code dies of wrong guesses from wherever, and its link goes on working', async () => {
  const email = `person${++people}@example.com`;
  await newClient().auth.signUp({ email, password: PASSWORD });
  const { code, hash } = lastMail(email);
  const guess = (token: string, from: number) => post('verify', { type: 'signup', email, token }, `198.51.100.${from}`);
  // Each guess comes from a network of its own, so it is the code that wears out and not the
  // allowance of one network.
  await Promise.all(Array.from({ length: 30 }, (_, index) => guess('wrong', index)));
  // The right code comes from a fresh network and gets 403, not 429: it is dead, and waiting would
  // not help.
  expect(await guess(code, 200)).toBe(403);
  // The link of the same mail can't be guessed like six digits, so wrong codes leave it alone.
  expect((await newClient().auth.verifyOtp({ token_hash: hash, type: 'signup' })).error).toBeNull();
});

test('mails that show only a link have no code', async () => {
  const { client, email, session } = await signUp();
  await client.auth.resetPasswordForEmail(email);
  await client.auth.updateUser({ email: `new-${email}` });
  // Asks the database itself. The two rows are the recovery and the change of address; the token
  // of the sign-up is gone since it was confirmed.
  const sql = 'select code_hash from auth.one_time_tokens where user_id = $1';
  expect((await server.database.query(sql, [session.user.id])).rows).toEqual([
    { code_hash: null },
    { code_hash: null },
  ]);
});

test.each(['password', 'address'])('a change of the %s ends the links that were mailed before', async (what) => {
  const { client, email } = await signUp();
  await client.auth.resetPasswordForEmail(email);
  await client.auth.updateUser({ email: `new-${email}` });
  const recover = { token_hash: lastMail(email).hash, type: 'recovery' } as const;
  const move = { token_hash: lastMail(`new-${email}`).hash, type: 'email_change' } as const;

  // With the address, the change is made by opening the `move` link itself, so that one is used up
  // and the recovery link has to end along with it.
  const changed =
    what === 'password' ? client.auth.updateUser({ password: 'новый пароль' }) : client.auth.verifyOtp(move);
  expect((await changed).error).toBeNull();
  for (const link of [recover, move]) expect((await newClient().auth.verifyOtp(link)).error?.code).toBe('otp_expired');
});

test('metadata cannot be piled up', async () => {
  const { client } = await signUp();
  // Each call adds 10,000 characters under a new name, and what was there before stays. One such
  // value fits, two together are too much.
  const add = async (name: string) => (await client.auth.updateUser({ data: { [name]: 'x'.repeat(10_000) } })).error;
  expect(await add('one')).toBeNull();
  expect(await add('two')).toMatchObject({ status: 400 });
});
