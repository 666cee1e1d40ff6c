/*
 * Runs whole exchanges between a team's records and a peer that plays 1C or Bitrix24. A test calls
 * connect, changes records on either side, runs a cycle and then compares both sides with the
 * report. The connection remembers state between cycles, so the order of edits and cycles within a
 * test matters. The tests share one server and database, but connect makes a new team each time
 * and removes its connections afterwards. Some tests skip the cycle and ask the database directly
 * which connection is due next.
 */
import { resolve } from 'node:path';
import { afterAll, describe, expect, onTestFinished, test, vi } from 'vitest';
import { startJobs } from '../../../server/functions/jobs.ts';
import { connectClient, startTestServer } from '../../../server/testing/testServer.ts';
import { call, dataOf, makeTeam, type Person, signUp } from '../../tests/people.ts';
import { startBitrix } from '../_shared/exchange/testing/bitrixPeer.ts';
import { startOneC } from '../_shared/exchange/testing/oneCPeer.ts';
import type { Peer } from '../_shared/exchange/testing/peerTrouble.ts';
import { runExchanges } from '../jobs/runExchanges.ts';
import { handleWithin } from './handler.ts';

const server = await startTestServer();
afterAll(() => server.close());
/**
 * Works with the service key. It runs the cycles and takes due connections, while the records of
 * the team are read and written as its owner.
 */
const backend = connectClient(server, { key: server.serviceKey });

/**
 * Text of this form stays in our descriptions: the tests expect it to be absent from what the peer
 * gets and still present here after an edit from there.
 */
const MARKS = '<!--zv:[{"n":"Цемент"}]--><!--ztc:1:%7B%7D-->';
const task = (title: string) => ({ title, description: '', status: 'todo', priority: 'normal', due_date: null });
const titles = (records: Record<string, unknown>[]) => records.map(({ title }) => title).sort();

/**
 * Starts a peer and saves a connection to it through the handler, as an owner would. The source is
 * given with spaces around it, and the tests later expect it trimmed. A saved connection is
 * paused, so nothing is exchanged until cycle resumes it.
 */
async function connect<Some extends Peer>(start: () => Promise<Some>, { direction = 'both', entity = 'tasks' } = {}) {
  const peer = await start();
  const { owner, editor } = await signUp(server, 'owner', 'editor');
  const workspaceId = await makeTeam(owner, editor);
  // The peer runs on this machine with a certificate of its own, so the tests allow its address
  // and pass the certificate along.
  const reach = { allows: () => true, certificate: peer.certificate };
  const form = { ...peer.form, source: ' Основная ', entity, direction };
  // The workspace condition is appended here, so a statement must stop before its where clause. It
  // then touches the rows of this team alone.
  const sql = (text: string) => server.database.query(`${text} where workspace_id = $1`, [workspaceId]);
  // Due connections are looked for across the whole database. One that stayed behind could be
  // taken by the cycle of a later test.
  onTestFinished(async () => {
    await sql('delete from public.exchange_connections');
    await peer.close();
  });

  // Calls the handler directly, since `reach` has to be passed in. The JSON is returned whatever
  // the status, so a refusal shows up as `error`. As `extra` is spread last, a test can also name
  // another workspace.
  async function ask(action: string, extra: object = {}, person: Person = owner) {
    const { data } = await person.client.auth.getSession();
    const headers = { Authorization: `Bearer ${data.session?.access_token}` };
    const body = JSON.stringify({ action, workspaceId, ...extra });
    return (await handleWithin(reach)(new Request(server.url, { method: 'POST', headers, body }))).json();
  }
  const state = async () => (await ask('list')).connections[0];
  expect(await ask('save', form)).toEqual({});

  // Resuming queues the connection, and runExchanges then works in this process until it is done.
  // A test can pass another client to make a run break off, or a time limit to cut it short.
  async function cycle(client = backend, cycleMs?: number) {
    await ask('resume', { id: (await state()).id });
    await runExchanges(client, reach, cycleMs);
    return state();
  }

  const table = () => owner.client.from(entity);
  // Tasks are known by their title and assets by their name, so ordering and matching have to use
  // the right column.
  const name = entity === 'tasks' ? 'title' : 'name';
  const ours = {
    records: () => dataOf(table().select().eq('workspace_id', workspaceId).order(name)),
    add: (row: object) => dataOf(table().insert({ ...row, workspace_id: workspaceId })),
    edit: (title: string, row: object) =>
      dataOf(
        table()
          .update(row)
          .match({ [name]: title, workspace_id: workspaceId }),
      ),
  };
  return { peer, ours, cycle, ask, state, form, sql, owner, editor, workspaceId };
}

describe.each([
  ['1C', startOneC],
  ['Bitrix24', startBitrix],
])('%s', (_name, start: () => Promise<Peer>) => {
  test('records and edits travel both ways, marks stay here, and a quiet cycle writes nothing', async () => {
    const { peer, ours, cycle } = await connect(start);
    for (let number = 0; number < 120; number++) peer.add(task(`Заказ ${number}`));
    peer.add(task('Стяжка'));
    const due_date = '2026-03-05T00:00:00Z';
    // The peer has a task of the same title. Equal titles alone must not join the two, so both are
    // carried over as separate records.
    await ours.add({ title: 'Стяжка', description: `Второй этаж${MARKS}`, priority: 'critical', due_date });
    await ours.add({ title: 'В корзине', is_archived: true });
    // The 120 orders and the peer's own "Стяжка" make 121 imports. Of our two tasks one is
    // exported, because the archived one stays here, and the peer ends up with 122.
    expect(await cycle()).toMatchObject({ status: 'ready', pending: false, report: { imported: 121, exported: 1 } });
    expect(peer.records()).toHaveLength(122);
    expect(peer.records().at(-1)).toMatchObject({ title: 'Стяжка', description: 'Второй этаж' });

    peer.remove('Стяжка');
    // The copy that is left at the peer is the one we exported. Its new text contains the
    // beginning of a mark, which must arrive with a space inside it, so that it is not taken for a
    // mark, and with our real marks behind it.
    peer.edit('Стяжка', { description: 'Третий этаж <!--zv:', status: 'review' });
    await ours.edit('Заказ 7', { status: 'done', due_date });
    expect((await cycle()).report).toMatchObject({ imported: 1, exported: 1, conflicts: [] });
    expect(peer.records()[7]).toMatchObject({ status: 'done', due_date: expect.stringContaining('2026-03-05') });
    expect(await ours.records()).toContainEqual(
      expect.objectContaining({
        description: `Третий этаж <!-- zv:${MARKS}`,
        status: 'review',
        priority: 'critical',
        due_date: '2026-03-05T00:00:00+00:00',
      }),
    );

    expect((await cycle()).report).toMatchObject({ imported: 0, exported: 0, error: '', conflicts: [] });
    // Here there are 121 imported tasks and two of our own, one of them archived. The peer had 122
    // and lost one. The removal there has deleted nothing here.
    expect([(await ours.records()).length, peer.records().length]).toEqual([123, 121]);
  });

  test('a task finished there takes its materials here, and is reported while they are missing', async () => {
    const { peer, ours, cycle, owner, workspaceId } = await connect(start);
    const items = () => owner.client.from('assets');
    const row = { workspace_id: workspaceId, name: 'Цемент', quantity: 3 };
    const [{ id }] = await dataOf(items().insert(row).select('id'));
    // The task asks for 4 of an asset of which 3 are in stock, so finishing it would go below
    // zero.
    const line = { op: 'issued', qty: 4, n: 'Цемент', id, s: 'Склад', t: 'Лесная' };
    await ours.add({ title: 'Стяжка', description: `<!--zv:${JSON.stringify(line)}-->` });
    await cycle();
    peer.edit('Стяжка', { status: 'done' });
    expect((await cycle()).report.conflicts).toEqual([expect.stringMatching(/^«Стяжка»: Нельзя уйти в минус/)]);
    // The whole change is held back, not just the movement of stock: the task keeps its old
    // status.
    expect(await ours.records()).toMatchObject([{ status: 'todo' }]);

    await dataOf(items().update({ quantity: 10 }).eq('id', id).select('id'));
    // Nobody edits the task again. The held-back change is tried anew, and 10 minus 4 leaves 6.
    expect((await cycle()).report).toMatchObject({ imported: 1, conflicts: [] });
    expect(await ours.records()).toMatchObject([{ status: 'done' }]);
    expect(await dataOf(items().select('quantity').eq('id', id))).toEqual([{ quantity: 6 }]);
    const told = owner.client.from('comments').select('content').eq('workspace_id', workspaceId);
    // A single comment shows that the failed attempt left none behind.
    expect(await dataOf(told)).toEqual([{ content: 'Ресурсы обновлены: 4 × Цемент · Выдача.' }]);
  });

  test.each([
    ['in', ['Их, правка', 'Наша'], ['Их, правка']],
    ['out', ['Наша, правка'], ['Их, правка', 'Наша, правка']],
  ])('direction %s writes one side only', async (direction, here, there) => {
    // Both sides begin with one record. With "in" ours never reaches the peer while their edit
    // arrives; with "out" their record and its edit never reach us.
    const { peer, ours, cycle } = await connect(start, { direction });
    peer.add(task('Их'));
    await ours.add({ title: 'Наша' });
    await cycle();
    peer.edit('Их', { title: 'Их, правка' });
    if (direction === 'out') await ours.edit('Наша', { title: 'Наша, правка' });
    expect((await cycle()).status).toBe('ready');
    expect([titles(await ours.records()), titles(peer.records())]).toEqual([here, there]);
  });

  test('lost answers and a killed job double nothing, and an edit made meanwhile arrives', async () => {
    const { peer, ours, cycle, sql } = await connect(start);
    for (const title of ['А', 'Б', 'В']) await ours.add({ title });
    peer.trouble.lostAnswers = 2;
    // Two of the three exports get no answer, so they count as remaining and the connection stays
    // pending. The following cycles must not create them at the peer a second time.
    expect(await cycle()).toMatchObject({ status: 'error', pending: true, report: { remaining: 2 } });
    expect(titles(await ours.records())).toEqual(['А', 'Б', 'В']);

    await ours.add({ title: 'Г' });
    await cycle();
    await ours.add({ title: 'Д' });
    await ours.edit('А', { description: 'от нас' });
    // Calls whose names contain settle or finish fail and the others go through. The run therefore
    // stops before its results are recorded, as if the process had died midway.
    const killed = {
      rpc: (name: string, values: object) =>
        /settle|finish/.test(name) ? Promise.reject(new Error('killed')) : backend.rpc(name, values),
    };
    vi.spyOn(console, 'error').mockImplementationOnce(() => {});
    await expect(cycle(killed as never)).rejects.toThrow();
    // The broken run still holds its lease. Resuming puts the connection back in the queue, but
    // the cycle cannot take it yet.
    expect((await cycle()).status).toBe('queued');

    peer.edit('Б', { description: 'от них' });
    // Moves the end of the lease into the past, so that the next cycle may take the connection
    // over.
    await sql("update public.exchange_connections set lease_until = now() - interval '1 second'");
    expect(await cycle()).toMatchObject({ status: 'ready', pending: false });
    const texts = (records: Record<string, unknown>[]) =>
      records.map((row) => `${row.title} ${row.description}`).sort();
    // Each title appears once, and the edits from both sides are there. The trailing space stands
    // before an empty description.
    expect(texts(peer.records())).toEqual(['А от нас', 'Б от них', 'В ', 'Г ', 'Д ']);
    expect(texts(await ours.records())).toEqual(texts(peer.records()));
  });

  test('a record changed on both sides is reported and kept on both, until they agree', async () => {
    const { peer, ours, cycle } = await connect(start);
    for (const title of ['Спор', 'Гонка']) await ours.add({ title });
    await cycle();
    peer.edit('Спор', { description: 'их' });
    for (const title of ['Спор', 'Гонка']) await ours.edit(title, { description: 'наше' });
    // This edit lands after the cycle has read the record and just before it writes. "Спор" is in
    // conflict before the cycle starts, while "Гонка" becomes one in the middle of it.
    peer.trouble.beforeWrite = () => peer.edit('Гонка', { description: 'их' });

    // The second round shows that a reported conflict is not settled by waiting: neither side is
    // overwritten, and it is reported again.
    for (const _ of [1, 2]) {
      const { status, report } = await cycle();
      expect([status, report.conflicts.map((text: string) => text.slice(0, 5)).sort()]).toEqual([
        'conflict',
        ['«Гонк', '«Спор'],
      ]);
      expect(peer.records().map(({ description }) => description)).toEqual(['их', 'их']);
      expect((await ours.records()).map(({ description }) => description)).toEqual(['наше', 'наше']);
    }
    // One record takes our text and the other takes theirs. Once both sides hold the same text,
    // there is no conflict left.
    peer.edit('Спор', { description: 'наше' });
    await ours.edit('Гонка', { description: 'их' });
    expect((await cycle()).status).toBe('ready');
  });

  test('a name of several lines is one name, and the conflict of a record names its fields', async () => {
    const { peer, ours, cycle } = await connect(start);
    // The line break and the tab become one space, and the soft hyphen disappears.
    const theirs = 'Крыша\n\tдом\u00ad 8';
    const stored = 'Крыша дом 8';
    peer.add(task(theirs));
    await cycle();
    peer.edit(theirs, { status: 'review' });
    // No export here: the tidied name is not taken for an edit of ours and sent back.
    expect((await cycle()).report).toMatchObject({ imported: 1, exported: 0, conflicts: [] });
    await ours.edit(stored, { description: 'Шифер' });
    expect((await cycle()).report).toMatchObject({ imported: 0, exported: 1, conflicts: [] });
    expect(await ours.records()).toMatchObject([{ title: stored, status: 'review', description: 'Шифер' }]);

    await ours.edit(stored, { due_date: '2026-03-05T00:00:00Z', status: 'done' });
    // The title is read from the peer, since the export before may have changed how it is written
    // there.
    peer.edit(peer.records()[0]!.title as string, { description: 'Черепица' });
    // The conflict names the fields changed on either side: the description there, the status and
    // the deadline here.
    expect((await cycle()).report.conflicts).toEqual([expect.stringMatching(/\(Описание, Статус, Срок\)/)]);
  });

  test.each([
    [400, { status: 'conflict', pending: false, report: { conflicts: [expect.stringMatching(/^«Плохая»: /)] } }],
    [500, { status: 'error', pending: true, report: { remaining: 1 } }],
  ])('a record that gets %i holds up no other', async (status, expected) => {
    // The two answers are treated differently. A 400 is reported as a conflict with nothing
    // pending, while a 500 is an error that stays pending. In both cases the other record goes
    // through.
    const { peer, ours, cycle } = await connect(start);
    peer.trouble.failing = { title: 'Плохая', status };
    await ours.add({ title: 'Плохая' });
    await cycle();
    await ours.add({ title: 'Хорошая' });
    expect(await cycle()).toMatchObject(expected);
    expect(titles(peer.records())).toEqual(['Хорошая']);
    peer.trouble.failing = undefined;
    // The record goes out without another edit once the peer accepts it, after the 400 as well.
    expect((await cycle()).status).toBe('ready');
    expect(titles(peer.records())).toEqual(['Плохая', 'Хорошая']);
  });
});

test('many records that always get 500 hold up neither what they send nor the rest of ours', async () => {
  const { peer, ours, cycle } = await connect(startOneC);
  peer.trouble.failing = { title: 'Плохая', status: 500 };
  for (const number of [1, 2, 3, 4, 5]) await ours.add({ title: `Плохая ${number}` });
  await cycle();
  peer.add(task('Их'));
  await ours.add({ title: 'Хорошая' });
  // All five failing records remain, yet in the same cycle their record comes in and our good one
  // goes out.
  expect(await cycle()).toMatchObject({ status: 'error', pending: true, report: { imported: 1, remaining: 5 } });
  expect(titles(peer.records())).toEqual(['Их', 'Хорошая']);
});

test('what a portal cuts off or cannot tell apart is no edit of anybody', async () => {
  const { peer, ours, cycle } = await connect(startBitrix);
  // The phrase has 15 characters with its space, so 32 of them make 479 after trimming, more than
  // the portal keeps of a title.
  const title = 'Заменить трубы '.repeat(32).trim();
  await ours.add({ title, priority: 'critical' });
  await ours.add({ title: 'Кран' });
  await cycle();
  await ours.edit('Кран', { priority: 'critical' });
  // The portal cannot tell "critical" from "high", so this is no change to import, and our
  // "critical" must survive.
  peer.edit('Кран', { priority: 'high' });
  for (const _ of [1, 2]) expect((await cycle()).report).toMatchObject({ imported: 0, exported: 0, conflicts: [] });
  expect(await ours.records()).toMatchObject([
    { title, priority: 'critical' },
    { title: 'Кран', priority: 'critical' },
  ]);

  await ours.edit(title, { status: 'review' });
  expect((await cycle()).report).toMatchObject({ imported: 0, exported: 1, conflicts: [] });
  // "normal" does differ from what was sent, so this one is imported.
  peer.edit('Кран', { priority: 'normal' });
  expect((await cycle()).report).toMatchObject({ imported: 1, exported: 0, conflicts: [] });
  // Our title is still whole after an export whose copy at the portal is shorter.
  expect(await ours.records()).toMatchObject([{ title, status: 'review' }, { priority: 'normal' }]);
});

test('a person with several connections runs one at a time', async () => {
  const { ask, form } = await connect(startOneC);
  await ask('save', { ...form, entity: 'assets' });
  for (const { id } of (await ask('list')).connections) await ask('resume', { id });
  // Takes the next due connection from the database without running it, so it stays marked as
  // running.
  const take = async () => (await backend.rpc('take_due_exchange', { p_done: [] })).data;
  const first = await take();
  // The second connection is queued too, but nothing is handed out while the first one of the same
  // person is running.
  expect([first.status, await take()]).toEqual(['running', null]);
  // Clearing the lease ends the hold of the first, and a connection can be taken again.
  await server.database.query('update public.exchange_connections set lease_until = null where id = $1', [first.id]);
  expect((await take()).status).toBe('running');
});

test('whoever had a run last waits for the others, however many connections wait', async () => {
  const [many, one] = [await connect(startOneC), await connect(startOneC)];
  await many.ask('save', { ...many.form, entity: 'assets' });
  // `minutes` is put into the statement as SQL, so it can be an expression that differs from row
  // to row.
  const ranBefore = (minutes: string) =>
    `update public.exchange_connections set enabled = true, status = 'ready', last_run = now() - (${minutes}) * interval '1 minute'`;
  // The first team ran its tasks 5 minutes ago and its assets 60 minutes ago; the other team ran
  // 10 minutes ago. Although the assets have waited longest, the other team goes first, because
  // its latest run lies further back than 5 minutes.
  await many.sql(ranBefore("case entity when 'tasks' then 5 else 60 end"));
  await one.sql(ranBefore('10'));
  const take = async () => (await backend.rpc('take_due_exchange', { p_done: [] })).data.workspace_id;
  expect([await take(), await take()]).toEqual([one.workspaceId, many.workspaceId]);
});

test('a cycle that runs out of time or of requests goes on in the next', async () => {
  const { peer, ours, cycle } = await connect(startBitrix);
  for (const title of ['А', 'Б', 'В']) await ours.add({ title });
  // With a limit below zero the time is up at once: three records remain, and that is not reported
  // as an error.
  expect(await cycle(backend, -1)).toMatchObject({ pending: true, report: { remaining: 3, error: '' } });
  peer.limitRequests(3);
  // Three requests are enough to export one record. The other two wait for the next cycle.
  expect(await cycle()).toMatchObject({ pending: true, report: { exported: 1, remaining: 2 } });
  peer.limitRequests(50);
  expect(await cycle()).toMatchObject({ status: 'ready', pending: false });
  expect(titles(peer.records())).toEqual(['А', 'Б', 'В']);
});

test('stock changes by movements, money stays out, and an exported file makes no connection lose a sale', async () => {
  const { peer, ours, cycle, owner, workspaceId } = await connect(startOneC, { entity: 'assets' });
  peer.add({ name: 'Цемент', description: '', unit: 'мешок', quantity: 10 });
  peer.add({ name: 'Их касса', description: '', unit: 'руб', quantity: 900 });
  peer.add({ name: 'Касса букв', description: '', unit: 'шт', quantity: 30 });
  await ours.add({ name: 'Касса', unit: '₽', quantity: 5000 });
  // The unit decides what is money, not the name: "Их касса" in "руб" is reported, while "Касса
  // букв" in "шт" comes over like any other asset.
  expect((await cycle()).report.conflicts).toEqual([expect.stringContaining('«Их касса»')]);
  peer.edit('Цемент', { quantity: 7.5 });
  await cycle();

  const cement = (await ours.records()).find(({ name }) => name === 'Цемент')!;
  const sale = { workspace_id: workspaceId, asset_id: cement.id, event_type: 'issued', quantity_change: 2 };
  await dataOf(owner.client.from('inventory_events').insert(sale));
  const scope = { p_workspace_id: workspaceId, p_provider: '1c', p_source: 'Основная', p_entity: 'assets' };
  // The file is exported between the sale and the next cycle. It must not mark the sale as sent,
  // or the peer would never hear of it.
  await call(owner, 'team_exchange', { ...scope, p_mode: 'export', p_request_id: crypto.randomUUID() });
  await cycle();

  // Cement went from 10 to 7.5 at the peer, and our sale of 2 leaves 5.5 on both sides. Our own
  // cash in "₽" is not among the peer's records.
  expect(peer.records().map(({ quantity }) => quantity)).toEqual([5.5, 900, 30]);
  expect((await ours.records()).map(({ quantity }) => quantity)).toEqual([5000, 30, 5.5]);
  const movements = await dataOf(
    owner.client.from('inventory_events').select().eq('asset_id', cement.id).order('created_at'),
  );
  // Changes of quantity from the peer are booked as movements: 10 received, then the drop to 7.5
  // as 2.5 written off. Just these two carry the name of the connection as their note.
  expect(movements.map((row) => [row.event_type, row.quantity_change, row.note])).toEqual([
    ['received', 10, 'Обмен: Основная'],
    ['written_off', 2.5, 'Обмен: Основная'],
    ['issued', 2, ''],
  ]);
});

test.each([
  ['both', false],
  ['out', false],
  ['both', true],
])('what a base keeps in its own way is no edit of anybody (%s, upgraded: %s)', async (direction, isUpgraded) => {
  const { peer, ours, cycle, sql, owner, workspaceId } = await connect(startOneC, { entity: 'assets', direction });
  const name = 'Цемент М500 в мешках по 50 кг';
  const [cement] = await dataOf(
    owner.client.from('assets').insert({ workspace_id: workspaceId, name, unit: 'мешок', quantity: 10.12345 }).select(),
  );
  await cycle();
  // Earlier versions remembered what they had sent, and an upgrade forgets it.
  if (isUpgraded) await sql('update public.exchange_links set remote_state = null');
  const sale = { workspace_id: workspaceId, asset_id: cement.id, event_type: 'issued', quantity_change: 2 };
  await dataOf(owner.client.from('inventory_events').insert(sale));
  expect((await cycle()).report).toMatchObject({ imported: 0, exported: 1, conflicts: [] });
  // The base keeps 25 characters of the name, three of the unit and three decimals. 10.12345 less
  // 2 is 8.12345 here and 8.123 there.
  expect(peer.records()).toEqual([{ name: name.slice(0, 25), description: '', unit: 'меш', quantity: 8.123 }]);
  expect((await cycle()).report).toMatchObject({ imported: 0, exported: 0, conflicts: [] });

  if (direction === 'both') {
    peer.edit(name.slice(0, 25), { quantity: 5 });
    await cycle();
  }
  const quantity = direction === 'both' ? 5 : 8.12345;
  // A real edit there changes the quantity alone; the full name and unit survive. With "out" it
  // stays at 8.12345, decimals included.
  expect(await ours.records()).toMatchObject([{ name, unit: 'мешок', quantity }]);
});

test('the empty date of a base is no deadline', async () => {
  const { peer, ours, cycle } = await connect(startOneC);
  peer.add(task('Их'));
  await ours.add({ title: 'Наша', due_date: '2026-03-05T00:00:00Z' });
  await cycle();
  await ours.edit('Наша', { due_date: null });
  expect((await cycle()).report).toMatchObject({ exported: 1, conflicts: [] });
  // The base has no null for dates and keeps this value instead. It must come back to us as null,
  // or each cycle would see a deadline that nobody set.
  expect(peer.records().map(({ due_date }) => due_date)).toEqual(['0001-01-01T00:00:00', '0001-01-01T00:00:00']);
  expect((await cycle()).report).toMatchObject({ imported: 0, exported: 0, conflicts: [] });
  expect((await ours.records()).map(({ due_date }) => due_date)).toEqual([null, null]);
});

test('records that a file has brought over under another name of the base are not copied again', async () => {
  const { peer, ours, cycle } = await connect(startOneC);
  for (const title of ['Кровля', 'Стяжка']) await ours.add({ title });
  const [roof, floor] = await ours.records();
  // These rows already carry the ids of our records, though this connection has not exchanged
  // anything yet. The ids are what must join them to ours.
  peer.loadRow(roof.id, task('Кровля'));
  peer.loadRow(floor.id, task('Стяжка пола'));
  // The first pair is equal and needs nothing. The second differs, and with no earlier exchange to
  // show which side changed, it is reported and both titles stay.
  expect((await cycle()).report).toMatchObject({ conflicts: [expect.stringContaining('«Стяжка пола»')] });
  expect([titles(await ours.records()), titles(peer.records())]).toEqual([
    ['Кровля', 'Стяжка'],
    ['Кровля', 'Стяжка пола'],
  ]);
});

test.each([
  ['1C', startOneC, { entity: 'assets' }],
  ['Bitrix24', startBitrix, { groupId: '999' }],
])('%s is not connected a second time under another name', async (_name, start, otherRecords) => {
  const { ask, form } = await connect<Peer>(start);
  const second = { ...form, source: 'Вторая', direction: 'in' };
  expect((await ask('save', second)).error).toContain('уже подключена');
  // Another entity, or another project of the portal, is a different place and may have a
  // connection of its own.
  expect(await ask('save', { ...second, ...otherRecords })).toEqual({});
  // Under its own name the connection can be saved again, which replaces its settings.
  expect(await ask('save', { ...form, direction: 'in' })).toEqual({});
});

test.each([
  ['Bitrix24', startBitrix, { groupId: '999' }],
  ['1C', startOneC, { endpoint: 'https://1c.example.com/other/hs/doroz/' }],
])('%s: a name that has exchanged records stays with its place', async (_name, start, otherPlace) => {
  const { ask, form, ours, cycle } = await connect<Peer>(start);
  // Nothing has been exchanged yet, so the name can still move to another place and back.
  expect(await ask('save', { ...form, ...otherPlace })).toEqual({});
  expect(await ask('save', form)).toEqual({});
  await ours.add({ title: 'Наша' });
  await cycle();
  // After a cycle the links hold ids of the first place, so moving is refused, while saving the
  // same place again still works.
  expect((await ask('save', { ...form, ...otherPlace })).error).toContain('другое название');
  expect(await ask('save', form)).toEqual({});
});

test('only the owner gets in, and neither the answers nor the table show address or token', async () => {
  const { ask, form, editor, state, peer } = await connect(startOneC);
  const { id } = await state();
  for (const action of ['list', 'verify', 'save', 'pause', 'resume', 'sync']) {
    expect(await ask(action, { ...form, id }, editor)).toEqual({ error: 'Обмен настраивает владелец команды.' });
  }
  const ownTeam = await makeTeam(editor);
  // The editor owns this other team, but the id belongs to a connection of the first. Both must
  // match, so it is not found.
  expect(await ask('resume', { id, workspaceId: ownTeam }, editor)).toEqual({ error: 'Подключение не найдено.' });

  const { rows } = await server.database.query('select * from public.exchange_connections');
  // The raw rows are searched along with the answer, because address and token are sealed before
  // they are stored.
  const everything = JSON.stringify([rows, await ask('list')]);
  for (const secret of [peer.form.token, '/hs/doroz']) expect(everything).not.toContain(secret);
  expect(await state()).toMatchObject({ source: 'Основная', status: 'paused', enabled: false, last_run: '' });
});

test('verifying says what is wrong and follows no redirect', async () => {
  const { ask, form, peer } = await connect(startOneC);
  const verify = async (changes: object) => (await ask('verify', { ...form, ...changes })).error;
  const { endpoint } = form as Record<string, string>;
  expect(await verify({})).toBeUndefined();
  // This token has a valid form, so the refusal comes from the peer. The short one below fails the
  // form check, which mentions the 16 characters.
  expect(await verify({ token: 'another-long-enough-token' })).toBe(
    'Нет доступа к внешней системе. Проверьте адрес и токен.',
  );
  expect(await verify({ token: 'short' })).toContain('16');
  expect(await verify({ endpoint: endpoint.replace('https', 'http') })).toContain('https://');
  expect(await verify({ endpoint: endpoint.replace('/hs/doroz/', '/moved/') })).toContain('перенаправляет');
  expect(await verify({ provider: 'bitrix24', groupId: 'семь' })).toContain('целые числа');
  await peer.close();
  expect(await verify({})).toContain('прервалась');
});

test("resuming wakes the server's own job, which calls no address of this machine", async () => {
  const { ask, state, ours, peer } = await connect(startOneC);
  // The server's own job does not get the `reach` of these tests, so the rule for addresses
  // applies in full and the local peer is out of bounds.
  const jobs = await startJobs(server, resolve('supabase'));
  onTestFinished(jobs.close);
  const { id } = await state();
  await ours.add({ title: 'Секрет' });
  // A sync matches enabled connections only, and a newly saved one is not enabled.
  expect(await ask('sync', { id })).toEqual({ error: 'Сначала включите обмен.' });
  await ask('resume', { id });
  // The job runs on its own after the connection is queued, so the state is polled until the
  // refused address shows up in the report.
  await expect.poll(state).toMatchObject({ status: 'error', report: { error: expect.stringContaining('публичный') } });
  expect(peer.records()).toEqual([]);
  await ask('pause', { id });
  expect(await state()).toMatchObject({ status: 'paused', enabled: false });
});
