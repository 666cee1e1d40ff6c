/*
 * Sends one shared server malformed, oversized and costly requests, and checks that it refuses
 * them, keeps running and goes on serving others. The generators build on each other, from single
 * words to whole requests, for the random test; the tests after it aim at one limit each. Most
 * requests carry `token`, which belongs to an account that does not own the secret row. Tests that
 * slow the database down with a trigger must drop it again, because the later ones use the same
 * tables.
 */
import { randomBytes } from 'node:crypto';
import { once } from 'node:events';
import { connect, type Socket } from 'node:net';
import { join } from 'node:path';
import { setTimeout as pause } from 'node:timers/promises';
import fc from 'fast-check';
import { afterAll, beforeAll, expect, test, vi } from 'vitest';
import { WebSocket } from 'ws';
import { type SignedUpUser, signUpUser, startTestServer, type TestServer } from './testServer.ts';

/**
 * Stands in two columns of a row that belongs to another account, so finding it in an answer means
 * that a foreign row, or a message quoting one, got out.
 */
const SECRET = 'tajnyj-gruz';
let server: TestServer;
let token: string;
let signInAgain: () => Promise<void>;

beforeAll(async () => {
  server = await startTestServer({ backendDir: join(import.meta.dirname, 'backend') });
  const owner = await signUpUser(server);
  await owner.client.from('goods').insert({ name: SECRET, code: SECRET });
  const stranger = await signUpUser(server);
  // Opens a new session for the same account and replaces the shared `token`; the random test
  // needs this after it has called the logout.
  signInAgain = async () => {
    token = (await server.openSession(stranger.user.id)).access_token;
  };
  await signInAgain();
});
afterAll(() => server.close());

const text = fc.oneof(
  fc.string({ unit: 'binary', maxLength: 30 }),
  fc.constantFrom(
    '',
    '*',
    '(',
    ')',
    '"',
    "'; drop table goods; --",
    '..',
    '%00',
    '\0',
    '-1',
    '1e999',
    'null',
    '{}',
    '[[',
    '💥',
  ),
);
/** Mostly what an endpoint knows, so that the rubbish gets past its first check. */
function known(...words: string[]) {
  // One word in 13 is rubbish. With a column and an operator both drawn this way, about 85% of the
  // pairs (12/13 × 12/13) consist of known words.
  return fc.oneof({ weight: 12, arbitrary: fc.constantFrom(...words) }, { weight: 1, arbitrary: text });
}

const column = known('id', 'name', 'quantity', 'sold', 'tags', 'details', 'details->>a', 'details->0', 'created_at');
const operator = known('eq', 'neq', 'gt', 'lte', 'like', 'ilike', 'not.eq', 'not.like');
/**
 * The values are joined without quoting, so a comma or bracket inside one of them also breaks the
 * shape of the list.
 */
const list = fc.array(text, { maxLength: 3 }).map((values) => `(${values.join(',')})`);
const condition = fc.oneof(
  fc.tuple(column, operator, text),
  fc.tuple(column, known('in', 'not.in'), list),
  fc.tuple(column, known('is', 'not.is'), known('null', 'true', 'unknown')),
);
/**
 * For example, `name`, `eq` and `*` become the parameter `name=eq.*`.
 */
const filter = condition.map(([column, operator, value]) => [column, `${operator}.${value}`]);
/**
 * Inside a group the column is joined with a dot as well, as in `or=(id.eq.-1,name.like.*)`.
 */
const group = fc
  .tuple(known('or', 'and', 'not.or'), fc.array(condition, { minLength: 1, maxLength: 3 }))
  .map(([join, parts]) => [join, `(${parts.map((part) => part.join('.')).join(',')})`]);
const option = fc.oneof(
  fc.tuple(fc.constantFrom('select', 'columns', 'on_conflict'), column),
  fc.tuple(
    fc.constant('order'),
    fc.tuple(column, known('asc', 'desc.nullslast')).map((parts) => parts.join('.')),
  ),
  fc.tuple(fc.constantFrom('limit', 'offset'), known('0', '1', '5')),
);
/**
 * URLSearchParams escapes the pairs, so a `&` or `#` within a value reaches the server as part of
 * that value.
 */
const query = fc
  .array(fc.oneof(filter, group, option), { maxLength: 3 })
  .map((pairs) => new URLSearchParams(pairs as [string, string][]).toString());

/**
 * Column names are mixed with arguments such as `p_name`, because the same bodies go to tables and
 * procedures.
 */
const row = fc.dictionary(
  known('name', 'quantity', 'tags', 'details', 'p_name', 'p_minimum'),
  fc.jsonValue({ maxDepth: 1 }),
);
/**
 * Four bodies in six are a single row and one is a list of rows; the last is arbitrary JSON or
 * text that need not be JSON at all.
 */
const json = fc.oneof(
  { weight: 4, arbitrary: row.map((row) => JSON.stringify(row)) },
  { weight: 1, arbitrary: fc.array(row, { maxLength: 3 }).map((rows) => JSON.stringify(rows)) },
  { weight: 1, arbitrary: fc.oneof(fc.json(), text) },
);
const prefer = fc.constantFrom(
  '',
  'return=representation',
  'count=exact',
  'resolution=merge-duplicates,return=representation',
  'rubbish',
);
const accept = fc.constantFrom('*/*', 'application/vnd.pgrst.object+json', 'text/csv');

const endpoints = fc.oneof(
  fc.constantFrom(
    '/rest/v1/goods',
    '/rest/v1/ledger',
    '/rest/v1/rpc/total_quantity',
    '/rest/v1/rpc/goods_named',
    '/rest/v1/rpc/describe_goods',
  ),
  fc.constantFrom(
    '/auth/v1/signup',
    '/auth/v1/token',
    '/auth/v1/verify',
    '/auth/v1/user',
    '/auth/v1/recover',
    '/auth/v1/resend',
    '/auth/v1/authorize',
    '/auth/v1/callback',
    '/auth/v1/logout',
  ),
  fc.constantFrom(
    '/storage/v1/object/avatars',
    '/storage/v1/object/sign/avatars/a',
    '/storage/v1/object/public/avatars/a',
    '/storage/v1/object/avatars/..%2F..%2Fsecrets.json',
  ),
  fc.constantFrom('/realtime/v1/api/broadcast', '/functions/v1/jobs', '/mail', '/'),
);
/**
 * About one path in nine gets a further, escaped segment after a real endpoint.
 */
const path = fc.oneof(
  { weight: 8, arbitrary: endpoints },
  {
    weight: 1,
    arbitrary: fc.tuple(endpoints, text).map(([endpoint, more]) => `${endpoint}/${encodeURIComponent(more)}`),
  },
);

test('rubbish is refused at every endpoint, and brings nobody the rows of others', async () => {
  const request = fc.record({
    path,
    query,
    body: json,
    prefer,
    accept,
    method: fc.constantFrom('GET', 'POST', 'PATCH', 'PUT', 'DELETE', 'HEAD'),
    type: fc.constantFrom('application/json', 'multipart/form-data', 'multipart/form-data; boundary=x', 'text/plain'),
  });
  await fc.assert(
    fc.asyncProperty(request, async ({ path, query, body, prefer, accept, method, type }) => {
      // Redirects are not followed, so that the status and text checked below are the server's
      // own. The body is left out for GET and HEAD because `fetch` throws when they have one.
      const answer = await fetch(`${server.url}${path}?${query}`, {
        method,
        redirect: 'manual',
        headers: { apikey: server.anonKey, authorization: `Bearer ${token}`, prefer, accept, 'content-type': type },
        body: method === 'GET' || method === 'HEAD' ? undefined : body,
      });
      // Success is allowed too, since some generated requests are valid; only a failure of the
      // server itself counts against it.
      expect(answer.status).toBeLessThan(500);
      expect(await answer.text()).not.toContain(SECRET);
      // A logout may have ended the session behind `token`, and the remaining runs are to go on as
      // a signed-in user.
      if (path.startsWith('/auth/v1/logout')) await signInAgain();
    }),
    { numRuns: 1500 },
  );
});

test.each([
  ['no HTTP at all', '\x16\x03\x01\x00\xff'],
  ['a half-sent row', `POST /rest/v1/goods HTTP/1.1\r\nHost: x\r\nContent-Length: 1000\r\n\r\n{"name":`],
  ['a half-sent file', `POST /storage/v1/object/avatars/a.png HTTP/1.1\r\nHost: x\r\nContent-Length: 1000\r\n\r\nPNG`],
  ['an endless header', `GET /rest/v1/goods HTTP/1.1\r\nHost: x\r\nX-Long: ${'x'.repeat(100_000)}`],
  ['a broken address', 'GET //%zz/%%% HTTP/1.1\r\nHost: [\r\n\r\n'],
])('the server survives %s', async (_, bytes) => {
  // A bare socket, because `fetch` would not send requests that are broken or incomplete.
  const socket = connect(Number(new URL(server.url).port), 'localhost');
  // Without a listener, a connection reset by the server would be thrown as an uncaught error and
  // fail the run.
  socket.on('error', () => {});
  // In latin1 each character is one byte, so `\xff` arrives as 0xFF. The 50 ms give the server
  // time to read before the connection is torn down.
  await new Promise<void>((resolve) => socket.write(bytes, 'latin1', () => setTimeout(resolve, 50)));
  socket.destroy();
  expect((await fetch(`${server.url}/rest/v1/goods`, { headers: { apikey: server.serviceKey } })).status).toBe(200);
});

test('whoever sends more than fits is put off, and nobody else is', async () => {
  const other = await signUpUser(server);
  const { access_token: otherToken } = await server.openSession(other.user.id);
  const store = (apikey: string) =>
    fetch(`${server.url}/rest/v1/goods`, {
      method: 'POST',
      headers: { apikey },
      body: `{"name":"${'a'.repeat(1e6)}"}`,
    });
  // Announces 5.2 MB and sends a single byte of it, so the request stays open. Twenty of these
  // announce 104 MB together, all in the name of `token`.
  const head = `POST /rest/v1/goods HTTP/1.1\r\nHost: x\r\nApikey: ${token}\r\nContent-Length: 5200000\r\n\r\n{`;
  const sockets: Socket[] = [];
  const beginLongRow = () => {
    const socket = connect(Number(new URL(server.url).port), 'localhost');
    socket.on('error', () => {}).write(head);
    sockets.push(socket);
  };
  for (let count = 0; count < 20; count++) beginLongRow();
  // Repeated, because the server may not have read all the heads yet when the first `store`
  // arrives.
  await vi.waitFor(async () => {
    // A row that got in before the last of them has taken its place.
    beginLongRow();
    expect((await store(token)).status).toBe(503);
  });
  // Checked while the sockets are still open: the same row from another account must get through.
  expect((await store(otherToken)).status).toBe(201);
  for (const socket of sockets) socket.destroy();
  // The server notices the closed connections a little later, and only then is there room again
  // for this account.
  await vi.waitFor(async () => expect((await store(token)).status).toBe(201));
});

/**
 * Valid JSON, nested 20,000 deep but only 40,000 characters long, so it is the depth and not the
 * size that gets it refused.
 */
const ABYSS = '['.repeat(20_000) + ']'.repeat(20_000);
const TOO_LONG = ' '.repeat(41 * 1024 * 1024);

test.each([
  { path: '/rest/v1/goods', body: `{"name":"x","details":${ABYSS}}`, status: 400 },
  { path: '/auth/v1/signup', body: `{"email":"a@example.com","password":"123456","data":{"a":${ABYSS}}}`, status: 400 },
  {
    path: '/realtime/v1/api/broadcast',
    body: `{"messages":[{"topic":"a","event":"b","payload":${ABYSS}}]}`,
    status: 422,
  },
  { path: '/realtime/v1/api/broadcast/hall/events/news', body: ABYSS, status: 422 },
  { path: '/rest/v1/goods', body: TOO_LONG, status: 413 },
  { path: '/auth/v1/signup', body: TOO_LONG, status: 413 },
  { path: '/storage/v1/object/sign/avatars/a', body: TOO_LONG, status: 413 },
  { path: '/realtime/v1/api/broadcast', body: TOO_LONG, status: 413 },
])('a body too deep or too long for $path gets $status', async ({ path, body, status }) => {
  const answer = await fetch(server.url + path, { method: 'POST', headers: { apikey: token }, body });
  expect(answer.status).toBe(status);
  // Browsers hide an answer without this header from a page of another origin, so refusals need it
  // as much as successes do.
  expect(answer.headers.get('access-control-allow-origin')).toBe('*');
});

/**
 * Never closed, hence not valid JSON: it travels as plain text in a filter or a string, where
 * parsing the request body does not reveal its depth.
 */
const DEEP = '['.repeat(15_000);

test.each([
  ['a condition', `/rest/v1/goods?details=eq.${DEEP}`],
  ['a list', `/rest/v1/goods?details=in.("{}","${DEEP}")`],
  ['a group of conditions', `/rest/v1/goods?or=(id.eq.1,not.and(details.neq.${DEEP}))`],
  ['a text', '/rest/v1/goods', { name: 'x', details: DEEP }],
  ['a text within a text', '/rest/v1/rpc/goods_named', { p_name: JSON.stringify({ name: ` ${DEEP}` }) }],
])('the database never reads what would exhaust its stack: %s', async (_, path, body?) => {
  // The status alone would not show a failure that was logged and then turned into a 400, so
  // nothing may be logged as an error either.
  const complaints = vi.spyOn(console, 'error');
  const answer = await fetch(server.url + path, {
    method: body ? 'POST' : 'GET',
    headers: { apikey: token },
    body: JSON.stringify(body),
  });
  expect(answer.status).toBe(400);
  expect(complaints).not.toHaveBeenCalled();
});

/**
 * 200,001 empty objects in about 600 KB: flat and fairly short, but many values.
 */
const SWARM = `[${'{},'.repeat(200_000)}{}]`;

// An array in a template is joined with commas, so `Array(3).fill(1)` gives `1,1,1`. The cases
// with 200 and 201 guard against limits that are too eager: a long name with only a trailing `*`,
// a small number with an exponent, and brackets within a string, where the escaped quote must not
// be taken for its end. `1e131071` is eight characters long but has 131,072 digits when written
// out.
test.each([
  { what: 'a long search', path: `/rest/v1/goods?name=like.*${'a'.repeat(300)}b`, status: 400 },
  { what: 'many searches', path: `/rest/v1/goods?or=(${Array(9).fill(`name.ilike.*${'a'.repeat(99)}`)})`, status: 400 },
  { what: 'a long name without a search', path: `/rest/v1/goods?name=ilike.${'a'.repeat(900)}*`, status: 200 },
  { what: 'many conditions', path: `/rest/v1/goods?or=(${Array(200).fill('details->>a.eq.b')})`, status: 400 },
  { what: 'many looks into JSON', path: `/rest/v1/goods?or=(${Array(6).fill('details->>a.eq.b')})`, status: 400 },
  {
    what: 'a long list for a procedure',
    path: '/rest/v1/rpc/missing_entries',
    body: `{"p_ids":[${Array(5001).fill(1)}]}`,
    status: 400,
  },
  {
    what: 'such a list within another',
    path: '/rest/v1/rpc/missing_entries',
    body: `{"p_ids":[[${Array(5001).fill(1)}]]}`,
    status: 400,
  },
  { what: 'a huge row', path: '/rest/v1/goods', body: `{"name":"${'a'.repeat(6_000_000)}"}`, status: 413 },
  { what: 'many steps into JSON', path: `/rest/v1/goods?details${'->a'.repeat(3000)}=is.null`, status: 400 },
  { what: 'a long order', path: `/rest/v1/goods?order=${Array(500).fill('details->a')}`, status: 400 },
  { what: 'a swarm of values', path: '/rest/v1/goods', body: `{"name":"x","details":${SWARM}}`, status: 400 },
  {
    what: 'a number of endless digits',
    path: '/rest/v1/goods',
    body: '{"name":"x","details":[1e131071]}',
    status: 400,
  },
  { what: 'such a number in a filter', path: '/rest/v1/goods?details=eq.[-2E%2B99999]', status: 400 },
  { what: 'an ordinary small number', path: '/rest/v1/goods', body: '{"name":"x","details":[1e-7,true]}', status: 201 },
  { what: 'a swarm within a text', path: '/rest/v1/goods', body: `{"name":"\\"${SWARM}"}`, status: 201 },
  { what: 'many rows', path: '/rest/v1/goods', body: `[${Array(1001).fill('{"name":"x"}')}]`, status: 400 },
  { what: "a guest's long body", path: '/rest/v1/goods', body: SWARM, isGuest: true, status: 413 },
  { what: 'a long sign-in', path: '/auth/v1/token', body: SWARM, isGuest: true, status: 413 },
  {
    what: 'many broadcasts',
    path: '/realtime/v1/api/broadcast',
    body: `{"messages":[${Array(101).fill('{"topic":"a","event":"b"}')}]}`,
    status: 422,
  },
])('what could keep everybody else waiting is bounded: $what gets $status', async ({ path, body, isGuest, status }) => {
  // The key matters to the limit: `SWARM` alone is too long for a guest (413), while a signed-in
  // user's row containing it gets past the size check and is refused with 400.
  const headers = { apikey: isGuest ? server.anonKey : token };
  expect((await fetch(server.url + path, { method: body ? 'POST' : 'GET', headers, body })).status).toBe(status);
});

test.each([
  { what: 'one long text', rows: 1, letters: 1_000_000 },
  { what: 'many shorter ones', rows: 300, letters: 200_000 },
])('a costly search through $what is broken off, and costs others nothing', async ({ rows, letters }) => {
  const [hoarder, other] = [await signUpUser(server), await signUpUser(server)];
  // Written directly to the database, as rows of this size and number are more than a request may
  // bring. The second case stores 300 × 200,000 = 60 million letters.
  await server.database.query(
    `insert into public.goods (owner_id, name) select $1, repeat('a', $2) from generate_series(1, $3)`,
    [hoarder.user.id, letters, rows],
  );
  // The pattern wants 199 times `a` and then `b`, but the rows hold only `a`. So nearly every
  // position matches for 199 letters before it fails: some 199 million comparisons for a text of a
  // million letters.
  const search = ({ client }: typeof other) =>
    client
      .from('goods')
      .select('id')
      .like('name', `%${'a'.repeat(199)}b`);
  expect(await search(hoarder)).toMatchObject({ status: 400, error: { code: '54000' } });
  expect(await search(other)).toMatchObject({ status: 200, data: [] });
});

test('a change of very many rows is broken off once it takes too long, and others go through', async () => {
  const { client, user } = await signUpUser(server);
  await server.database.query(
    `insert into public.goods (owner_id, name) select $1, 'x' from generate_series(1, 1200)`,
    [user.id],
  );
  // The same change runs twice. It passes at normal speed, and with 3 ms added per row it would
  // need at least 1200 × 0.003 = 3.6 seconds.
  const rename = (name: string) => client.from('goods').update({ name }).eq('owner_id', user.id);
  expect(await rename('quick')).toMatchObject({ status: 204 });
  await server.database.query(`
    create function public.take_time() returns trigger language plpgsql as $$ begin perform pg_sleep(0.003); return new; end $$;
    create trigger take_time before update on public.goods for each row execute function public.take_time();
  `);
  expect(await rename('slow')).toMatchObject({ error: { code: '54R00' } });
  // `cascade` removes the trigger along with its function. If they stayed, later updates would be
  // slow and the next test could not create a function of this name.
  await server.database.query('drop function public.take_time cascade');
  // Still the earlier name: a change that is broken off leaves none of its rows altered.
  const { data } = await client.from('goods').select('name').eq('owner_id', user.id).limit(1);
  expect(data).toEqual([{ name: 'quick' }]);
});

test.each<[string, (client: SignedUpUser['client'], ids: string[], text: string) => PromiseLike<unknown>]>([
  ['get a long text', (client, ids, text) => client.from('goods').update({ details: { text } }).in('id', ids)],
  ['hold a long text', (client, ids) => client.from('goods').update({ quantity: 1 }).in('id', ids)],
  [
    'hold a long text and are sent again',
    (client, ids) => client.from('goods').upsert(ids.map((id) => ({ id, name: 'x' }))),
  ],
])('ten rows that %s are as many as a thousand others', async (_, change) => {
  const { client, user } = await signUpUser(server);
  // Four million letters of hex. They are random because Postgres compresses long values, and a
  // repeated letter would shrink to very little.
  const text = randomBytes(2_000_000).toString('hex');
  const { rows } = await server.database.query<{ id: string }>(
    `insert into public.goods (owner_id, name, details)
     select $1, 'x', jsonb_build_object('text', $2::text) from generate_series(1, 10) returning id`,
    [user.id, text],
  );
  await server.database.query(`
    create function public.take_time() returns trigger language plpgsql as $$ begin perform pg_sleep(0.45); return new; end $$;
    create trigger take_time before update on public.goods for each row execute function public.take_time();
  `);
  const ids = rows.map(({ id }) => id);
  // With 0.45 seconds per row, ten rows would take 4.5 seconds and one row 0.45. The single row
  // shows that it is the number of such rows that gets the change broken off, not the long text as
  // such.
  const [many, one] = [await change(client, ids, text), await change(client, ids.slice(1, 2), text)];
  // Dropped before the checks, so that a failing one does not leave the trigger behind for the
  // tests that follow.
  await server.database.query('drop function public.take_time cascade');
  expect(many).toMatchObject({ error: { code: '54R00' } });
  expect(one).toMatchObject({ error: null });
});

test('rows that bring about very many others are broken off as well', async () => {
  const { client, user } = await signUpUser(server);
  await server.database.query(`
    create function public.announce() returns trigger language plpgsql security definer as $$ begin
      insert into public.announcements select coalesce(max(id), 0) + 1, new.name from public.announcements;
      perform pg_sleep(0.007);
      return new;
    end $$;
    create trigger announce after insert on public.goods for each row execute function public.announce();
  `);
  // Each new row makes the trigger add another one elsewhere and wait 7 ms, so 600 rows would take
  // at least 4.2 seconds, although the request itself is small.
  const add = (count: number) => client.from('goods').insert(Array(count).fill({ name: 'x' }));
  expect(await add(600)).toMatchObject({ error: { code: '54R00' } });
  expect(await add(1)).toMatchObject({ status: 201 });
  await server.database.query('drop function public.announce cascade');
  // Only the single row is left: the 600 were undone together.
  expect((await client.from('goods').select('id').eq('owner_id', user.id)).data).toHaveLength(1);
});

test('a crowd that pretends to be one person is not told to everybody again and again', async () => {
  const address = `${server.url.replace('http', 'ws')}/realtime/v1/websocket?apikey=${server.anonKey}`;
  // The fields are join reference, reference, topic, event and payload. A reply repeats both
  // references, which is how `enter` recognises the answer to its message `"2"`.
  const join = '["1","1","realtime:crowd","phx_join",{"config":{"presence":{"enabled":true,"key":"one"}}}]';
  const enter = async () => {
    const socket = new WebSocket(address);
    const heard: string[] = [];
    socket.on('message', (data) => heard.push(String(data)));
    await once(socket, 'open');
    socket.send(join);
    socket.send('["1","2","realtime:crowd","presence",{"event":"track","payload":{}}]');
    // Waits until the presence is acknowledged, so that the connections enter one after another
    // and the last one finds 34 before it.
    await vi.waitFor(() => expect(heard.some((text) => text.startsWith('["1","2"'))).toBe(true));
    return { socket, heard };
  };
  const crowd = [];
  for (let count = 0; count < 35; count++) crowd.push(await enter());
  const state = crowd.at(-1)?.heard.find((text) => text.includes('presence_state'));
  // Each presence carries one `phx_ref`, so counting them counts the entries: 30, although more
  // connections are present under the same key.
  expect(state?.match(/phx_ref/g)).toHaveLength(30);
  for (const { socket } of crowd) socket.terminate();
});

test('a presence too deep to be told to others ends its connection, not the server', async () => {
  const socket = new WebSocket(`${server.url.replace('http', 'ws')}/realtime/v1/websocket?apikey=${server.anonKey}`);
  await once(socket, 'open');
  socket.send('["1","1","realtime:hall","phx_join",{}]');
  await once(socket, 'message');
  socket.send(`["1","2","realtime:hall","presence",{"event":"track","payload":{"a":${ABYSS}}}]`);
  // The first argument of `close` is the code; 1007 is the WebSocket code for a payload that is
  // not acceptable.
  expect((await once(socket, 'close'))[0]).toBe(1007);
});

test.each([
  { what: 'a public file', method: 'GET', path: '/storage/v1/object/public/avatars/nobody' },
  { what: 'a removal', method: 'DELETE', path: '/storage/v1/object/avatars', body: { prefixes: ['nobody'] } },
  { what: 'a new token', method: 'POST', path: '/auth/v1/token?grant_type=refresh_token', isRenewal: true },
])('a hundred requests at once for $what are no queue before the others', async ({ method, path, body, isRenewal }) => {
  // Opened before the database is wrapped, so that these preparations are not counted.
  const { refresh_token } = await server.openSession((await signUpUser(server)).user.id);
  const { database } = server;
  let waiting = 0;
  let mostWaiting = 0;
  // What the server asks for itself takes no turns.
  for (const way of ['query', 'transaction'] as const) {
    // The original is fetched before the spy takes its place; otherwise the wrapper would call
    // itself.
    const work = database[way] as (...values: unknown[]) => Promise<unknown>;
    vi.spyOn(database, way).mockImplementation(((...values: unknown[]) => {
      // Counts the calls that have begun and not yet ended. Each is held for 50 ms, so calls made
      // at the same time overlap and show up in the maximum.
      mostWaiting = Math.max(mostWaiting, ++waiting);
      return pause(50)
        .then(() => work(...values))
        .finally(() => waiting--);
    }) as never);
  }
  const init = {
    method,
    headers: { apikey: server.anonKey },
    body: isRenewal ? JSON.stringify({ refresh_token }) : body && JSON.stringify(body),
  };
  await Promise.all(Array.from({ length: 100 }, async () => (await fetch(server.url + path, init)).text()));
  vi.restoreAllMocks();
  // A hundred requests without turns could have up to a hundred calls waiting at once.
  expect(mostWaiting).toBeLessThan(10);
});
