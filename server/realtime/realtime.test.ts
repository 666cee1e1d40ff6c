/*
 * Tries the realtime service from outside, through the Supabase client and, where single frames
 * matter, through bare websockets. All tests share one server and two users, Anna and Boris, so
 * each uses channels of its own or removes what would disturb the next. Since messages arrive at
 * some later time, the tests wait until a list has the expected content. That something is not
 * delivered mostly shows in such a list holding exactly the expected entries.
 */
import { on, once } from 'node:events';
import { mkdirSync, mkdtempSync, rmSync, writeFileSync } from 'node:fs';
import type { Socket } from 'node:net';
import { tmpdir } from 'node:os';
import { join } from 'node:path';
import type { RealtimeChannel, SupabaseClient } from '@supabase/supabase-js';
import { afterAll, beforeAll, expect, test, vi } from 'vitest';
import { WebSocket } from 'ws';
import { connectClient, signUpUser, startTestServer, type TestServer } from '../testing/testServer.ts';

/**
 * Notes are visible to their owner alone, reads to every signed-in user, which lets one test tell
 * the two cases apart. In the policies for messages `and` binds more tightly than `or`: anyone
 * signed in may send anything to a `room-…`, but only presence to the hall. Hearing is limited to
 * one's own room and the hall.
 */
const TABLES = `
  create table public.notes (
    id uuid primary key default gen_random_uuid(),
    owner uuid not null, room text not null, text text not null default '', price numeric, marks text[] not null default '{}',
    written_at timestamptz not null default now()
  );
  alter table public.notes enable row level security;
  create policy "people see their notes" on public.notes for select to authenticated using (owner = auth.uid());
  create table public.reads (note uuid, person uuid, primary key (note, person));
  alter table public.reads enable row level security;
  create policy "all see reads" on public.reads for select to authenticated using (true);
  grant all on public.notes, public.reads to authenticated, service_role;
  alter publication supabase_realtime add table public.notes, public.reads;

  create policy "guests hear" on realtime.messages for select to authenticated
    using (realtime.topic() = 'room-' || auth.uid() or realtime.topic() = 'hall');
  create policy "guests speak" on realtime.messages for insert to authenticated
    with check (realtime.topic() like 'room-%' or realtime.topic() = 'hall' and extension = 'presence');
`;

const backendDir = mkdtempSync(join(tmpdir(), 'duroz-realtime-'));
let server: TestServer;
let anna: { client: SupabaseClient; user: { id: string } };
let boris: typeof anna;
beforeAll(async () => {
  // The migration has to be in place before the server starts with this directory.
  mkdirSync(join(backendDir, 'migrations'));
  writeFileSync(join(backendDir, 'migrations', '1_notes.sql'), TABLES);
  server = await startTestServer({ backendDir });
  anna = await signUpUser(server);
  boris = await signUpUser(server);
});
afterAll(async () => {
  // The clients leave while the server is still there to hear it.
  await Promise.all([anna, boris].map(({ client }) => client.removeAllChannels()));
  await server.close();
  rmSync(backendDir, { recursive: true });
});

function joined(channel: RealtimeChannel): Promise<string> {
  return new Promise((resolve) => {
    // Only the first status counts, as a promise settles once. A refusal resolves as well, with
    // its message, so that tests can compare it as text.
    channel.subscribe((status, error) => resolve(error ? `${status}: ${error.message}` : status));
  });
}

async function addNote(owner: string, room: string, text = ''): Promise<string> {
  const { rows } = await server.database.query<{ id: string }>(
    `insert into notes (owner, room, text, price, marks) values ($1, $2, $3, 12.5, '{a,"b,c"}') returning id`,
    [owner, room, text],
  );
  return rows[0].id;
}

test('people hear of the rows that they may see and asked for', async () => {
  const heard: Record<string, unknown[]> = { anna: [], boris: [] };
  // Both ask for the same, so any difference in what they hear comes from the access rules.
  for (const [name, { client }] of Object.entries({ anna, boris })) {
    const channel = client
      .channel('notes')
      .on('postgres_changes', { event: '*', schema: 'public', table: 'notes', filter: 'room=eq.кухня' }, (change) =>
        heard[name].push(change),
      )
      .on('postgres_changes', { event: 'INSERT', schema: 'public', table: 'reads' }, ({ new: row }) =>
        heard[name].push(row),
      );
    expect(await joined(channel)).toBe('SUBSCRIBED');
  }
  // In UTF-8 these are 18,000 bytes, more than the 8000 that a Postgres notification can hold.
  const long = 'я'.repeat(9000);
  const id = await addNote(anna.user.id, 'кухня', long);
  // Anna may see this one too, but its room doesn't match her filter. Were it told, the counts
  // below would be wrong.
  await addNote(anna.user.id, 'зал');
  await vi.waitFor(() => expect(heard.anna).toHaveLength(1));
  const { data } = await anna.client.from('notes').select().eq('id', id).single();
  expect(heard.anna[0]).toMatchObject({
    eventType: 'INSERT',
    schema: 'public',
    table: 'notes',
    new: data,
    errors: null,
  });

  await server.database.query("update notes set text = 'новый' where id = $1", [id]);
  await vi.waitFor(() => expect(heard.anna).toHaveLength(2));
  // Of the former row only the key is told.
  expect(heard.anna[1]).toMatchObject({ eventType: 'UPDATE', new: { text: 'новый' }, old: { id } });

  await server.database.query('insert into reads values ($1, $2)', [id, anna.user.id]);
  // Exactly one entry: neither the insertion nor the update of Anna's note has reached Boris.
  await vi.waitFor(() => expect(heard.boris).toEqual([{ note: id, person: anna.user.id }]));
  await vi.waitFor(() => expect(heard.anna).toHaveLength(3));
});

test('a long row travels compressed', async () => {
  // With the service key the connection may see Anna's note without signing in as her.
  const address = `${server.url.replace('http', 'ws')}/realtime/v1/websocket?apikey=${server.serviceKey}&vsn=2.0.0`;
  const socket = new WebSocket(address);
  await once(socket, 'open');
  const heard: string[] = [];
  socket.on('message', (data) => heard.push(String(data)));
  const config = { postgres_changes: [{ event: '*', schema: 'public', table: 'notes' }] };
  socket.send(JSON.stringify(['1', '1', 'realtime:notes', 'phx_join', { config }]));
  // A join that asks for rows is followed by two frames. Only after both is the note written.
  await vi.waitFor(() => expect(heard).toHaveLength(2));
  const text = 'Доска обрезная '.repeat(1000);
  await addNote(anna.user.id, 'двор', text);
  await vi.waitFor(() => expect(heard.at(-1)).toContain(text));
  // The socket beneath counts bytes as they came over the network, before they are unpacked. The
  // text has 15,000 characters, or 28,000 bytes in UTF-8, and fewer than 7500 may arrive, the
  // handshake included.
  const { bytesRead } = (socket as unknown as { _socket: Socket })._socket;
  expect(bytesRead).toBeLessThan(text.length / 2);
  socket.terminate();
});

test('messages reach the others, and the sender only on request', async () => {
  const heard: unknown[] = [];
  const quiet = anna.client.channel('talk').on('broadcast', { event: 'msg' }, () => heard.push('echo'));
  // `self` brings the sender its own messages, and `ack` makes `send` wait for the server's
  // answer.
  const listening = boris.client.channel('talk', { config: { broadcast: { self: true, ack: true } } });
  listening.on('broadcast', { event: 'msg' }, ({ payload }) => heard.push(payload));
  await Promise.all([joined(quiet), joined(listening)]);
  await quiet.send({ type: 'broadcast', event: 'msg', payload: { text: 'Привет 👋' } });
  await vi.waitFor(() => expect(heard).toEqual([{ text: 'Привет 👋' }]));
  // The payload is a bare number, as it needn't be an object.
  expect(await listening.send({ type: 'broadcast', event: 'msg', payload: 1 })).toBe('ok');
  // Two connections, of which either may be the first to hear.
  await vi.waitFor(() => expect(heard).toHaveLength(3));
  // The echo stems from Boris's message. Had Anna's channel heard its own as well, there would be
  // a fourth entry.
  expect(heard).toEqual(expect.arrayContaining(['echo', 1]));
});

test('presence shows who is there, and forgets whoever leaves', async () => {
  const channel = (client: SupabaseClient, key: string) =>
    client.channel('office', { config: { presence: { key } } }).on('presence', { event: 'sync' }, () => {});
  const here = channel(anna.client, 'anna');
  const there = channel(boris.client, 'boris');
  await joined(here);
  await here.track({ at: 1 });
  // Boris joins after Anna has shown herself, so he must learn of her from the list that a
  // newcomer gets, not from a change.
  await joined(there);
  await vi.waitFor(() => expect(there.presenceState()).toMatchObject({ anna: [{ at: 1 }] }));
  await there.track({ at: 2 });
  // Tracking again replaces the entry: one with `at: 3` remains, not two.
  await here.track({ at: 3 });
  const both = { anna: [{ at: 3 }], boris: [{ at: 2 }] };
  for (const place of [here, there]) await vi.waitFor(() => expect(place.presenceState()).toMatchObject(both));

  // A second device of the same person comes, tells news and goes.
  const phone = (await signUpUser(server)).client;
  const pocket = channel(phone, 'anna');
  await joined(pocket);
  await pocket.track({ at: 4 });
  await here.track({ at: 5 });
  await pocket.track({ at: 6 });
  // Arrays must agree in length here, so a left-over entry with `at: 4` would fail the test.
  await vi.waitFor(() => expect(there.presenceState().anna).toMatchObject([{ at: 5 }, { at: 6 }]));
  await phone.removeChannel(pocket);
  await vi.waitFor(() => expect(there.presenceState().anna).toMatchObject([{ at: 5 }]));
  await anna.client.removeChannel(here);
  // With the last device the key itself goes, rather than staying with an empty list.
  await vi.waitFor(() => expect(Object.keys(there.presenceState())).toEqual(['boris']));
});

test('private channels obey their policies, also for those who send without joining', async () => {
  const room = `room-${anna.user.id}`;
  const config = { private: true };
  const heard: unknown[] = [];
  const own = anna.client
    .channel(room, { config })
    .on('broadcast', { event: '*' }, ({ payload }) => heard.push(payload));
  expect(await joined(own)).toBe('SUBSCRIBED');
  // The policy lets Boris speak in this room but not hear it, so joining fails while the sending
  // below succeeds.
  const intruder = boris.client.channel(room, { config });
  expect(await joined(intruder)).toMatch(/^CHANNEL_ERROR: Unauthorized/);
  await boris.client.removeChannel(intruder);

  const bell = boris.client.channel(room, { config });
  // Sent over HTTP. The `send` that follows is on a channel never joined, too.
  await bell.httpSend('ring', { from: 'boris' });
  expect(await bell.send({ type: 'broadcast', event: 'ring', payload: 2 })).toBe('ok');
  // In the hall the policy admits presence alone, so a broadcast is refused.
  await expect(boris.client.channel('hall', { config }).httpSend('ring', {})).rejects.toThrow('permissions');
  // A public channel of the same name is another one.
  const stranger = (await signUpUser(server)).client;
  const pretender = stranger.channel(room);
  expect(await joined(pretender)).toBe('SUBSCRIBED');
  // The exact list expected below shows that this never reached the private channel.
  await pretender.send({ type: 'broadcast', event: 'ring', payload: 'false alarm' });
  await stranger.removeAllChannels();

  await vi.waitFor(() => expect(heard).toEqual([{ from: 'boris' }, 2]));
  const hall = anna.client.channel('hall', { config: { ...config, broadcast: { ack: true } } });
  await joined(hall);
  // Anna may hear the hall and so joins it, yet the right to send is asked for each kind of
  // message: a broadcast fails, presence passes.
  expect(await hall.send({ type: 'broadcast', event: 'x', payload: 1 })).toBe('error');
  expect(await hall.track({ at: 1 })).toBe('ok');
  // Checking the policies must leave no messages behind in the table.
  const { rows } = await server.database.query('select from realtime.messages', []);
  expect(rows).toHaveLength(0);
});

test('a channel whose token has run out comes back with the next one', async () => {
  const client = connectClient(server, {
    auth: { persistSession: false, autoRefreshToken: false },
    realtime: { transport: WebSocket as never, heartbeatIntervalMs: 100 },
  });
  await client.auth.setSession(await server.openSession(anna.user.id));
  const states: string[] = [];
  client.channel(`room-${anna.user.id}`, { config: { private: true } }).subscribe((state) => states.push(state));
  await vi.waitFor(() => expect(states).toEqual(['SUBSCRIBED']));
  // Only the date jumps, by 3601 seconds. Timers stay real, so the heartbeat goes on every 100 ms.
  vi.useFakeTimers({ toFake: ['Date'], now: Date.now() + 3_601_000 });
  await vi.waitFor(() => expect(states).toContain('CHANNEL_ERROR'));
  // Asking for a session that has run out makes the client renew it, and the channel can join with
  // the new token.
  await client.auth.getSession();
  await vi.waitFor(() => expect(states.at(-1)).toBe('SUBSCRIBED'));
  vi.useRealTimers();
  await client.removeAllChannels();
});

test('a page that was opened before the signing key changed hears of changes once its person is back', async () => {
  // The outdated key doesn't prevent the connection, only the joining. Thus the same page can go
  // on once it has a valid token.
  const page = connectClient(server, { key: 'outdated', auth: { persistSession: false } });
  const asStranger = await joined(page.channel('anybody'));
  await page.realtime.setAuth((await anna.client.auth.getSession()).data.session?.access_token);
  const asAnna = await joined(page.channel(`room-${anna.user.id}`, { config: { private: true } }));
  expect([asStranger, asAnna]).toEqual(['CHANNEL_ERROR: Invalid JWT', 'SUBSCRIBED']);
  await page.removeAllChannels();
});

test('rubbish closes its own connection and no other', async () => {
  const address = `${server.url.replace('http', 'ws')}/realtime/v1/websocket`;
  const open = async (key: string) => {
    const socket = new WebSocket(`${address}?apikey=${key}&vsn=2.0.0`);
    await new Promise((resolve, reject) => socket.on('open', resolve).on('error', reject));
    return socket;
  };
  // An address that can't be parsed must fail for this connection alone; the server has to go on
  // for those that follow.
  const elsewhere = new WebSocket(`${server.url.replace('http', 'ws')}//[`);
  await new Promise((resolve) => elsewhere.on('error', resolve));
  // In turn: nothing, no array, too few parts, broken JSON, a broadcast that ends before its
  // payload form, and an unknown kind of bytes.
  const frames = [
    '',
    '{}',
    '[1,2]',
    '[null,null,"realtime:a","phx_join"',
    Buffer.from([3, 255, 255]),
    Buffer.from([9]),
  ];
  for (const frame of frames) {
    const socket = await open(server.anonKey);
    socket.send(frame);
    // 1007 is the websocket code for data that doesn't fit its message type.
    expect(await new Promise((resolve) => socket.on('close', resolve))).toBe(1007);
  }
  const socket = await open(server.anonKey);
  const answers: string[] = [];
  socket.on('message', (data) => answers.push(data.toString()));
  // From here on the frames are well formed and only their contents are nonsense, which must not
  // close the connection. Postgres texts can't hold the zero character, so it is tried in a table
  // name and in a topic.
  socket.send(
    '["1","1","realtime:a","phx_join",{"config":{"postgres_changes":[5,{"table":"notes\\u0000"}],"presence":7}}]',
  );
  socket.send('["1","2","realtime:a","phx_join",{"access_token":"x"}]');
  socket.send('["1","3","realtime:b\\u0000","phx_join",{"config":{"private":true}}]');
  socket.send('[null,"4","phoenix","heartbeat",null]');
  // The heartbeat was sent last, so its answer shows that the connection has outlived the others.
  await vi.waitFor(() => expect(answers.at(-1)).toContain('"4","phoenix","phx_reply",{"status":"ok"'));
  socket.terminate();
});

test('a connection gets far more than a page asks for, but not without end', async () => {
  const socket = new WebSocket(`${server.url.replace('http', 'ws')}/realtime/v1/websocket?apikey=${server.anonKey}`);
  // The iterator keeps frames that come before anyone asks for them, so none is lost between two
  // calls of `next`.
  const frames = on(socket, 'message');
  await once(socket, 'open');
  /** The status of the next frame that comes. */
  const next = async () => JSON.parse((await frames.next()).value?.[0])[4].status;
  const ask = (channel: string, payload: object, event = 'phx_join') => {
    socket.send(JSON.stringify(['1', '1', `realtime:${channel}`, event, payload]));
    // Gives the first answer only. Where rows were asked for, a second frame has to be fetched
    // with `next`, or it would be taken for the answer to the following question.
    return next();
  };
  const notes = (filter: string, times = 1) => ({
    config: { postgres_changes: Array(times).fill({ event: '*', schema: 'public', table: 'notes', filter }) },
  });

  // Thirty bindings are just allowed, and one more has the whole join refused.
  expect([await ask('a', notes('room=eq.a', 30)), await next()]).toEqual(['ok', 'ok']);
  expect(await ask('a', notes('room=eq.a', 31))).toBe('error');
  // Thirteen filters of some 4000 letters each make 52,000 together, and the join itself is
  // refused.
  expect(await ask('a', notes(`room=in.(${'a'.repeat(4000)})`, 13))).toBe('error');
  // A list of 201 values, like the long single value after it, lets the channel be joined; the
  // error comes in the second frame.
  expect([await ask('a', notes(`room=in.(${'a,'.repeat(200)}a)`)), await next()]).toEqual(['ok', 'error']);
  expect([await ask('a', notes(`room=eq.${'a'.repeat(5000)}`)), await next()]).toEqual(['ok', 'error']);
  expect(await ask('a', { event: 'track', payload: { name: 'a'.repeat(5000) } }, 'presence')).toBe('error');
  // Channel `a` is still joined, so these 99 bring the connection to 100 and the next is one too
  // many.
  for (let channel = 1; channel < 100; channel++) expect(await ask(`${channel}`, {})).toBe('ok');
  expect(await ask('one more', {})).toBe('error');

  // More than the 262,144 bytes of `LONGEST_FRAME`; 1009 is the code for a message that is too
  // big.
  socket.send('x'.repeat(300_000));
  expect((await once(socket, 'close'))[0]).toBe(1009);
});

test('the oldest page of a person makes room for the hundred-and-first, and nobody else does', async () => {
  const address = `${server.url.replace('http', 'ws')}/realtime/v1/websocket?apikey=${server.anonKey}`;
  const open = async ({ client }: typeof anna) => {
    // All pages connect with the same key, so only the token in the join tells whose they are.
    const access_token = (await client.auth.getSession()).data.session?.access_token;
    const socket = new WebSocket(address);
    await once(socket, 'open');
    socket.send(JSON.stringify(['1', '1', 'realtime:a', 'phx_join', { access_token }]));
    // Waiting for the answer makes the pages join one after the other, which settles which is the
    // oldest.
    await once(socket, 'message');
    return socket;
  };
  const pages = [await open(boris)];
  // Counting from 0 to 100 opens 101 pages for Anna. The first of them, `pages[1]`, must close,
  // while the still older page of Boris stays open.
  for (let count = 0; count <= 100; count++) pages.push(await open(anna));
  await vi.waitFor(() => expect(pages.filter(({ readyState }) => readyState !== WebSocket.OPEN)).toEqual([pages[1]]));
  for (const page of pages) page.terminate();
});
