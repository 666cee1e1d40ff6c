import { existsSync, mkdtempSync, rmSync } from 'node:fs';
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
    await migrate(database, schema('insert into boxes values (1);'));
    await migrate(database, schema('insert into boxes values (1);'));
    expect((await database.query('select id from boxes', [])).rows).toEqual([{ id: 1 }]);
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
    expect((await database.query('select * from orders', [])).rows).toEqual([]);
    goOn();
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

test('upkeep removes dead rows', async () => {
  const folder = mkdtempSync(join(tmpdir(), 'duroz-upkeep-'));
  const database = await openEmbedded({ folder });
  await database.query(
    'create table visits as select generate_series(1, 20000) as id; delete from visits where id > 10;',
  );
  const size = async () =>
    (await database.query<{ size: number }>("select pg_relation_size('visits') as size", [])).rows[0].size;
  const before = await size();
  await vi.waitFor(async () => {
    await tidyUp(database);
    expect(await size()).toBeLessThan(before / 10);
  }, 5000);
  await database.close();
  expect(existsSync(join(folder, 'PG_VERSION'))).toBe(true);
  rmSync(folder, { recursive: true });
});
