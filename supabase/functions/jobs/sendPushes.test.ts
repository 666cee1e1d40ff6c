/*
 * Runs sendPushes against a test server with its database, while a local secure peer stands in for
 * the push services of browsers and Apple, and a plain HTTP server for Firebase. The tests queue
 * notices by writing or ringing in a chat, run the job, and then compare what the services
 * received with what is left in push_queue and push_tokens. Server, peer and database are shared
 * by the whole file, so the setup before each test signs up new people and empties both the queue
 * and the peer's list. The keys go into the environment first, because webPushService reads them
 * when it is called.
 */
import { generateKeyPairSync } from 'node:crypto';
import { createServer } from 'node:http';
import type { AddressInfo } from 'node:net';
import { decodeJwt, importSPKI, jwtVerify } from 'jose';
import { afterAll, afterEach, beforeEach, expect, test, vi } from 'vitest';
import { generateVAPIDKeys } from 'web-push';
import { connectClient, startTestServer } from '../../../server/testing/testServer.ts';
import { say } from '../../tests/chats.ts';
import { call, makeTeam, type Person, signUp } from '../../tests/people.ts';
import { startSecurePeer } from '../_shared/testing/securePeer.ts';
import { appleService } from './apple.ts';
import { firebaseService } from './firebase.ts';
import { sendPushes } from './sendPushes.ts';
import { createSubscriber } from './testing/subscriber.ts';
import { webPushService } from './webPush.ts';

const server = await startTestServer();
const backend = connectClient(server, { key: server.serviceKey });

/** Answers as the path says: "/503/anna" is a service in trouble. */
const peer = await startSecurePeer(({ path }) => ({ status: Number(path.match(/^\/(\d{3})\//)?.[1] ?? 200) }));
/**
 * The default reach refuses the peer, as the test about our own network shows, so the other
 * browser tests have to pass this one.
 */
const reach = { allows: () => true, certificate: peer.certificate };
const PEM = {
  publicKeyEncoding: { type: 'spki', format: 'pem' },
  privateKeyEncoding: { type: 'pkcs8', format: 'pem' },
} as const;
/**
 * ES256 works with the P-256 curve only. The public half later checks the signature on what Apple
 * would get.
 */
const appleKey = generateKeyPairSync('ec', { namedCurve: 'P-256', ...PEM });

afterAll(async () => {
  await peer.close();
  await server.close();
});
// FCM_SERVICE_ACCOUNT is set by a single test and must not leak into the next.
afterEach(() => vi.unstubAllEnvs());

let anna: Person;
let boris: Person;
let chat: string;

beforeEach(async () => {
  // If one of the three web push settings were missing, webPushService would return undefined, and
  // every push to a browser would count as refused.
  const vapid = generateVAPIDKeys();
  vi.stubEnv('WEB_PUSH_PUBLIC_KEY', vapid.publicKey);
  vi.stubEnv('WEB_PUSH_PRIVATE_KEY', vapid.privateKey);
  vi.stubEnv('WEB_PUSH_SUBJECT', 'mailto:duroz@example.com');
  vi.stubEnv('APNS_KEY', appleKey.privateKey);
  vi.stubEnv('APNS_KEY_ID', 'KEY');
  vi.stubEnv('APNS_TEAM_ID', 'TEAM');
  vi.stubEnv('APNS_TOPIC', 'app.duroz');
  ({ Анна: anna, Борис: boris } = await signUp(server, 'Анна', 'Борис'));
  await makeTeam(anna, boris);
  chat = await call(anna, 'open_or_create_direct_chat', { p_other: boris.id });
  // Whatever making the team and opening the chat has queued must not be counted by the tests.
  await server.database.query('delete from push_queue');
  peer.received.length = 0;
});

/**
 * The status becomes the start of the endpoint's path, from which the peer takes its answer: with
 * 410 the path is "/410/" and a random id, the peer answers 410, and outcomeOf turns that into
 * `gone`.
 */
async function subscribe(person: Person, status: number) {
  const browser = createSubscriber(peer, status);
  await call(person, 'upsert_push_token', { p_token: JSON.stringify(browser.subscription), p_platform: 'web' });
  return browser;
}

/**
 * A function, since the keys are in the environment only once the setup has run.
 */
const web = () => ({ web: webPushService(reach) });
/**
 * Spares the tests the wait before another try.
 */
const makeDue = () => server.database.query(`update push_queue set next_try_at = now()`);
/**
 * A select without columns still gives one row for each entry, and the number of rows is all that
 * is needed.
 */
const waiting = async () => (await server.database.query('select from push_queue')).rows.length;

test('a message reaches the browser sealed, once, and says what it is about', async () => {
  const browser = await subscribe(boris, 201);
  await say(anna, chat, 'Кирпич привезли');
  // Two runs compete for the same notice. A single push proves that the database hands it to one
  // of them only.
  await Promise.all([sendPushes(backend, web()), sendPushes(backend, web())]);

  expect(browser.pushes()).toHaveLength(1);
  const [push] = browser.pushes();
  expect(push.headers).toMatchObject({ ttl: '86400', urgency: 'normal', 'content-encoding': 'aes128gcm' });
  // The text must not be readable on its way; only the subscriber's keys open it.
  expect(push.body.includes('Кирпич')).toBe(false);
  const payload = browser.read(push);
  expect(payload).toMatchObject({
    type: 'direct_message',
    title: 'Анна',
    body: 'Кирпич привезли',
    conversationId: chat,
    notification: {
      title: 'Анна',
      body: 'Кирпич привезли',
      entity_type: 'direct_chat',
      entity_id: chat,
      navigate: '/',
    },
  });
  // Any of these would make the device ring.
  for (const key of ['kind', 'fromId', 'fromName', 'fromAvatar', 'expires_at']) expect(payload).not.toHaveProperty(key);
  expect(await waiting()).toBe(0);
});

test('a browser in trouble gets another try, the others no second push, a lost one is forgotten', async () => {
  const fine = await subscribe(boris, 201);
  const busy = await subscribe(boris, 503);
  const lost = await subscribe(boris, 410);
  await say(anna, chat, 'Привет');
  // The browser that answers 503 gets 4 pushes in 6 runs: the notice is given up after the fourth
  // try, and the last two runs find nothing. The other two get 1 each, one because it is reported
  // as done, the other because its token is deleted.
  for (let run = 0; run < 6; run++) {
    await sendPushes(backend, web());
    await makeDue();
  }
  expect([fine, busy, lost].map((browser) => browser.pushes().length)).toEqual([1, 4, 1]);
  expect(await waiting()).toBe(0);
  const { rows } = await server.database.query('select from push_tokens where user_id = $1', [boris.id]);
  // Only the token that answered 410 is gone; trouble alone costs no device its token.
  expect(rows).toHaveLength(2);
});

test('a call rings while it rings, and not after it was cancelled', async () => {
  const browser = await subscribe(boris, 201);
  const ring = { p_conversation_id: chat, p_kind: 'video', p_started_at: new Date().toISOString() };
  const id = await call(anna, 'ring_dm_call', ring);
  await sendPushes(backend, web());
  const [push] = browser.pushes();
  expect(push.headers).toMatchObject({ ttl: '45', urgency: 'high' });
  const payload = browser.read(push);
  expect(payload).toMatchObject({ notification_id: id, kind: 'video', fromId: anna.id, fromName: 'Анна' });
  expect(payload.expires_at).toBe(Date.parse(payload.created_at) + 45_000);

  // The first of these rings is cancelled. The last is made 46 seconds old, one more than the 45
  // that a call rings. The count stays at the 1 push from before, and nothing is left waiting for
  // another try.
  await call(anna, 'ring_dm_call', ring);
  await call(anna, 'cancel_dm_call', { p_conversation_id: chat });
  await call(anna, 'ring_dm_call', ring);
  await server.database.query(`update notifications set created_at = now() - interval '46 seconds'`);
  await sendPushes(backend, web());
  expect(browser.pushes()).toHaveLength(1);
  expect(await waiting()).toBe(0);
});

test('a browser cannot send us into our own network', async () => {
  const browser = await subscribe(boris, 201);
  await say(anna, chat, 'Привет');
  // Without a reach of its own the service falls back on the default of outsideFetch, so the peer
  // sees no request although the subscription was stored.
  await sendPushes(backend, { web: webPushService() });
  expect(browser.pushes()).toEqual([]);
});

test('an iPhone that rings by itself gets calls there alone, and messages as notifications', async () => {
  await call(boris, 'upsert_push_token', { p_token: `note-${boris.id}`, p_platform: 'ios' });
  await call(boris, 'upsert_push_token', { p_token: `ring-${boris.id}`, p_platform: 'ios_voip' });
  const apple = { address: peer.address, certificate: peer.certificate };
  const services = { ios: appleService('alert', apple), ios_voip: appleService('voip', apple) };
  await say(anna, chat, 'Привет');
  // Boris has two tokens, but each run sends one push: the message skips `ios_voip`, and the call
  // skips `ios` because the other token rings. That makes 2 requests instead of 4.
  await sendPushes(backend, services);
  await call(anna, 'ring_dm_call', {
    p_conversation_id: chat,
    p_kind: 'audio',
    p_started_at: new Date().toISOString(),
  });
  await sendPushes(backend, services);

  const [note, ring] = peer.received;
  expect(peer.received).toHaveLength(2);
  expect(note.path).toBe(`/3/device/note-${boris.id}`);
  expect(note.headers).toMatchObject({ 'apns-topic': 'app.duroz', 'apns-push-type': 'alert' });
  expect(JSON.parse(note.body.toString())).toMatchObject({ aps: { alert: { title: 'Анна', body: 'Привет' } } });
  expect(ring.path).toBe(`/3/device/ring-${boris.id}`);
  expect(ring.headers).toMatchObject({ 'apns-topic': 'app.duroz.voip', 'apns-push-type': 'voip' });
  const token = String(ring.headers.authorization).replace('bearer ', '');
  // Fails unless the token was signed with appleKey and names TEAM as its issuer.
  const { protectedHeader } = await jwtVerify(token, await importSPKI(appleKey.publicKey, 'ES256'), { issuer: 'TEAM' });
  expect(protectedHeader.kid).toBe('KEY');
});

test('an Android device gets all values as text, from a service that we sign in to once', async () => {
  const requests: { path: string; body: string }[] = [];
  // One server plays both the sign-in, through `token_uri`, and the sending. Its 200 answer
  // carries an access token, which the sending has no use for.
  const firebase = createServer(async (request, response) => {
    const body = (await request.toArray()).join('');
    requests.push({ path: request.url ?? '', body });
    const isGone = body.includes('"token":"gone');
    response.writeHead(isGone ? 404 : 200).end(isGone ? '{"errorCode":"UNREGISTERED"}' : '{"access_token":"pass"}');
  });
  // Port 0 lets the system choose a free one, so the address is known only after listening has
  // begun.
  await new Promise<void>((resolve) => firebase.listen(0, '127.0.0.1', resolve));
  const address = `http://127.0.0.1:${(firebase.address() as AddressInfo).port}`;
  const { privateKey } = generateKeyPairSync('rsa', { modulusLength: 2048, ...PEM });
  const account = { project_id: 'duroz', client_email: 'push@duroz', private_key: privateKey };
  vi.stubEnv('FCM_SERVICE_ACCOUNT', JSON.stringify({ ...account, token_uri: `${address}/token` }));
  await call(boris, 'upsert_push_token', { p_token: `phone-${boris.id}`, p_platform: 'android' });
  await call(boris, 'upsert_push_token', { p_token: `gone-${boris.id}`, p_platform: 'android' });
  await say(anna, chat, 'Привет');
  await sendPushes(backend, { android: firebaseService(address) });
  // Connections that are kept alive could hold the server open.
  firebase.closeAllConnections();
  firebase.close();

  // The first request is the sign-in. A second sign-in for the other device would show up among
  // the pushes and break the comparison of paths.
  const [signIn, ...pushes] = requests;
  expect(decodeJwt(new URLSearchParams(signIn.body).get('assertion') ?? '')).toMatchObject({ iss: 'push@duroz' });
  expect(pushes.map(({ path }) => path)).toEqual(Array(2).fill('/v1/projects/duroz/messages:send'));
  const { message } = JSON.parse(pushes[0].body);
  expect(message).toMatchObject({ notification: { title: 'Анна', body: 'Привет' }, android: { priority: 'high' } });
  expect(Object.values(message.data).every((value) => typeof value === 'string')).toBe(true);
  const { rows } = await server.database.query('select token from push_tokens where user_id = $1', [boris.id]);
  expect(rows).toEqual([{ token: `phone-${boris.id}` }]);
});
