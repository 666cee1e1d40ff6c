/*
 * Holds the embedded database and a pool on an ordinary PostgreSQL to the same behaviour:
 * migrations, rights of a caller, time limits and notifications. After that come cases of one kind
 * alone, such as connections cut by the server or input that crashes the embedded one. One
 * ordinary server is started for the whole run, and each group that needs it creates its own
 * database there. Tests within a group share that database, so what one leaves behind is there for
 * the next.
 */
import { existsSync, mkdtempSync, readdirSync, rmSync } from 'node:fs';
import { tmpdir } from 'node:os';
import { join } from 'node:path';
import { afterAll, beforeAll, describe, expect, test, vi } from 'vitest';
import { type OrdinaryPostgres, startOrdinaryPostgres } from '../testing/ordinaryPostgres.ts';
import { openEmbedded } from './embedded.ts';
import { migrate, readSchema, type Schema } from './migrate.ts';
import { openPool } from './pooled.ts';
import { withinLimit } from './transactionLimit.ts';
import type { Caller, Database } from './types.ts';
import { tidyUp } from './upkeep.ts';

let postgres: OrdinaryPostgres;
beforeAll(async () => {
  postgres = await startOrdinaryPostgres();
});
afterAll(() => postgres.close());

describe.each(['embedded', 'ordinary'])('the %s database', (kind) => {
  let database: Database;
  beforeAll(async () => {
    database = kind === 'embedded' ? await openEmbedded() : openPool(await postgres.createDatabase());
  });
  afterAll(() => database.close());

  test('a migration that fails leaves nothing behind and is tried again at the next start', async () => {
    // Only the end of the second migration varies, so a failing and a working form of the same
    // file can be tried in turn.
    const schema = (last: string): Schema => ({
      foundation: [],
      migrations: [
        { name: '1_shelves.sql', sql: 'create table shelves (id int primary key);' },
        { name: '2_boxes.sql', sql: `create table boxes (id int);\n${last}` },
      ],
    });
    await expect(migrate(database, schema('insert into boxes\nvalues (nothing);'))).rejects.toThrow(
      /2_boxes\.sql: .*line 3/,
    );
    // Had the failed attempt left the table boxes behind, creating it again would fail here. The
    // repeated call after it must skip what is done: the single row below proves that the insert
    // ran once.
    await migrate(database, schema('insert into boxes values (1);'));
    await migrate(database, schema('insert into boxes values (1);'));
    expect((await database.query('select id from boxes', [])).rows).toEqual([{ id: 1 }]);

    const twins = ['3_lids.sql', '3_labels.sql'].map((name) => ({ name, sql: 'select 1' }));
    await expect(migrate(database, { foundation: [], migrations: twins })).rejects.toThrow('the number 3');
  });

  test('a failed transaction is undone, and the next one has no rights left over from it', async () => {
    const anna: Caller = { role: 'authenticated', claims: { sub: 'anna' } };
    await migrate(database, { foundation: readSchema('supabase').foundation, migrations: [] });
    const work = database.asCaller(anna, async (statements) => {
      const { rows } = await statements.query<{ who: string }>('select current_user as who', []);
      expect(rows[0].who).toBe('authenticated');
      await statements.query('select 1 / 0', []);
    });
    await expect(work).rejects.toMatchObject({ code: '22012' });
    // The second argument of current_setting makes an unknown setting yield null instead of an
    // error, as on a connection that has never carried any claims.
    const { rows } = await database.query(
      "select current_user as who, current_setting('request.jwt.claims', true) as claims",
      [],
    );
    expect(rows[0]).toMatchObject({ who: 'postgres' });
    expect((rows[0] as { claims: string }).claims || '').toBe('');
  });

  test('work that never ends lets the others in, and comes too late itself', async () => {
    await database.query('create table orders (id int)');
    let goOn = () => {};
    let late: Promise<unknown> = Promise.resolve();
    // The work inserts a row and then waits for goOn, which nobody calls before the limit of 50 ms
    // has passed. The test keeps the resolver and the late statement outside, to wake the work
    // after its transaction is over.
    const stuck = database.transaction((statements) =>
      withinLimit(
        statements,
        async (limited) => {
          await limited.query('insert into orders values (1)', []);
          await new Promise<void>((resolve) => {
            goOn = resolve;
          });
          late = limited.query('insert into orders values (2)', []);
          await late;
        },
        50,
      ),
    );
    await expect(stuck).rejects.toThrow('longer than 50 ms');
    // The first insert had succeeded, so an empty table shows that the transaction was undone.
    // That this query is answered at all shows that the stuck work no longer holds up others.
    expect((await database.query('select * from orders', [])).rows).toEqual([]);
    goOn();
    // Until the woken work has run on, `late` is still the resolved promise from the start, so the
    // check is repeated until the refused statement has taken its place.
    await vi.waitFor(() => expect(late).rejects.toThrow('ended already'));
  });

  test('notifications of finished transactions are heard', async () => {
    const heard: string[] = [];
    const end = await database.listen('deliveries', (payload) => heard.push(payload));
    await database.transaction((statements) => statements.query("select pg_notify('deliveries', $1)", ['цемент']));
    await vi.waitFor(() => expect(heard).toEqual(['цемент']));
    await end();
  });
});

test('a database that is down is told apart from a fault', async () => {
  const database = openPool('postgres://127.0.0.1:1/nothing');
  await expect(database.transaction(async () => {})).rejects.toMatchObject({ code: '08006' });
  await database.close();
});

describe('when an ordinary database ends its connections', () => {
  const anybody: Caller = { role: 'anon', claims: {} };
  const NAP = 'select pg_sleep(20)';
  let database: Database;
  beforeAll(async () => {
    database = openPool(await postgres.createDatabase());
    await migrate(database, { foundation: readSchema('supabase').foundation, migrations: [] });
  });
  afterAll(() => database.close());

  // Finds connections by the last statement they ran. The text is passed as $1, so the searching
  // query does not contain it and cannot find itself. With nothing selected, the count of rows is
  // the answer.
  const RUNNING = 'from pg_stat_activity where datname = current_database() and query = $1';
  const countConnections = async (lastSql: string) => (await database.query(`select ${RUNNING}`, [lastSql])).count;
  async function endConnection(lastSql: string): Promise<void> {
    // Waits until the statement has reached the server, since ending connections too early would
    // hit none. The 5000 below lets PostgreSQL wait up to five seconds for the process to be gone.
    await expect.poll(() => countConnections(lastSql)).toBe(1);
    await database.query(`select pg_terminate_backend(pid, 5000) ${RUNNING}`, [lastSql]);
  }

  test.each<[string, () => Promise<unknown>]>([
    ['a statement', () => database.queryAs(anybody, { sql: NAP, values: [] })],
    ['a transaction', () => database.asCaller(anybody, (statements) => statements.query(NAP))],
  ])('%s fails, and the server goes on', async (_, work) => {
    // Both start together, because the nap of 20 seconds has to be under way when its connection
    // is ended. The query afterwards needs a working connection from the same pool.
    await Promise.all([expect(work()).rejects.toMatchObject({ code: '57P01' }), endConnection(NAP)]);
    expect((await database.queryAs(anybody, { sql: 'select 1', values: [] })).count).toBe(1);
  });

  test('listening goes on, over one connection', async () => {
    const heard: string[] = [];
    const end = await database.listen('deliveries', (payload) => heard.push(payload));
    await endConnection('listen "deliveries"');
    // The old connection is gone by now, so the one counted here is new and has repeated the
    // listen. Notifying sooner could lose the message, as PostgreSQL keeps none for absent
    // listeners.
    await expect.poll(() => countConnections('listen "deliveries"')).toBe(1);
    await database.query("notify deliveries, 'цемент'");
    await vi.waitFor(() => expect(heard).toEqual(['цемент']));
    expect(await countConnections('')).toBe(0);
    await end();
  });
});

test('input that crashes the embedded database costs its own transaction and nothing else', async () => {
  const folder = mkdtempSync(join(tmpdir(), 'duroz-crash-'));
  const database = await openEmbedded({ folder });
  await migrate(database, { foundation: readSchema('supabase').foundation, migrations: [] });
  await database.query('create table notes (id int, details jsonb); grant insert on notes to anon;');
  const heard: string[] = [];
  await database.listen('notes', (payload) => heard.push(payload));
  const sql = 'insert into notes values ($1, $2::text::jsonb)';
  const write = (id: string, json: string) =>
    database.queryAs({ role: 'anon', claims: {} }, { sql, values: [id, json] });
  // Brackets nested 200,000 deep exceed the stack of the JSON parser. The value travels as text
  // and is cast in the statement, so the database itself has to parse it.
  const abyss = '['.repeat(200_000);
  const openFiles = () => readdirSync('/dev/fd').length;
  const filesBefore = openFiles();

  // All five are started without waiting for each other, so harmless work surrounds the two that
  // fail. Row 4 is valid but shares a transaction with row 5 and must vanish with it, which leaves
  // rows 1 and 3.
  const outcomes = await Promise.allSettled([
    write('1', '{}'),
    write('2', abyss),
    write('3', '{}'),
    database.transaction(async (statements) => {
      await statements.query(sql, [4, '{}']);
      await statements.query(sql, [5, abyss]);
    }),
    database.query("notify notes, 'снова'"),
  ]);

  const codes = outcomes.map((outcome) => (outcome.status === 'rejected' ? outcome.reason.code : 'done'));
  expect(codes).toEqual(['done', '54001', 'done', '54001', 'done']);
  expect((await database.query('select id from notes order by id')).rows).toEqual([{ id: 1 }, { id: 3 }]);
  await vi.waitFor(() => expect(heard).toEqual(['снова']));
  // Listing the folder costs the same in both counts, so a higher number would mean files left
  // open after the crashes.
  expect(openFiles()).toBeLessThanOrEqual(filesBefore);
  await database.close();
  rmSync(folder, { recursive: true });
});

test('upkeep removes dead rows', async () => {
  const folder = mkdtempSync(join(tmpdir(), 'duroz-upkeep-'));
  const database = await openEmbedded({ folder });
  await database.query(
    'create table visits as select generate_series(1, 20000) as id; delete from visits where id > 10;',
  );
  // The size on disk, which a delete alone does not reduce. The ten rows kept were written first,
  // so the pages behind them hold nothing but dead rows.
  const size = async () =>
    (await database.query<{ size: number }>("select pg_relation_size('visits') as size", [])).rows[0].size;
  const before = await size();
  // Tidying is repeated with each attempt, so one round that cannot yet free the space does not
  // fail the test.
  await vi.waitFor(async () => {
    await tidyUp(database);
    expect(await size()).toBeLessThan(before / 10);
  });
  await database.close();
  expect(existsSync(join(folder, 'PG_VERSION'))).toBe(true);
  rmSync(folder, { recursive: true });
});
