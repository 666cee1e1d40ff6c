/*
 * Puts `queryAs` through the same tests on the embedded Postgres and on a pool to an ordinary one,
 * as both have to answer alike. Each kind gets a database of its own, migrated once and emptied of
 * notes before each test. `run` and `write` act with a caller's rights while `allNotes` reads past
 * them, which shows what a statement really left behind. Two tests put `takingTurns` in front to
 * see who is served first.
 */
import { afterAll, beforeAll, beforeEach, describe, expect, test } from 'vitest';
import { type OrdinaryPostgres, startOrdinaryPostgres } from '../testing/ordinaryPostgres.ts';
import { openEmbedded } from './embedded.ts';
import { migrate, readSchema } from './migrate.ts';
import { openPool } from './pooled.ts';
import { takingTurns } from './takingTurns.ts';
import type { Caller, Database } from './types.ts';

const anna: Caller = { role: 'authenticated', claims: { sub: 'anna' } };
const boris: Caller = { role: 'authenticated', claims: { sub: 'boris' } };
const stranger: Caller = { role: 'anon', claims: {} };

/**
 * The unique id is checked only at commit, so a duplicate passes the insert and fails afterwards.
 * Visitors hold grants but no policy names them, so they see no rows instead of an error. As
 * `safe_code` is immutable, Postgres can work out 4711 while planning, and a shared plan would
 * give it away unasked.
 */
const TABLES = `
  create table notes (id int unique deferrable initially deferred, author text default auth.jwt() ->> 'sub');
  alter table notes enable row level security;
  grant all on notes to anon, authenticated;
  create policy own on notes to authenticated using (author = auth.jwt() ->> 'sub');
  create function safe_code() returns int language sql immutable as 'select 4711';
  revoke execute on function safe_code from public;
  grant execute on function safe_code to authenticated;`;

let postgres: OrdinaryPostgres;
beforeAll(async () => {
  postgres = await startOrdinaryPostgres();
});
afterAll(() => postgres.close());

describe.each(['embedded', 'ordinary'])("a caller's statement on the %s database", (kind) => {
  let database: Database;
  const run = async (caller: Caller, sql: string, ...values: string[]) =>
    (await database.queryAs(caller, { sql, values })).rows;
  const write = (caller: Caller, id: string) => run(caller, 'insert into notes (id) values ($1)', id);
  const allNotes = async () => (await database.query('select * from notes order by id')).rows;

  beforeAll(async () => {
    database = kind === 'embedded' ? await openEmbedded() : openPool(await postgres.createDatabase());
    const migrations = [{ name: '1_notes.sql', sql: TABLES }];
    await migrate(database, { foundation: readSchema('supabase').foundation, migrations });
  });
  beforeEach(() => database.query('delete from notes'));
  afterAll(() => database.close());

  test('shows each caller their own rows, however often others have asked the same', async () => {
    await Promise.all([write(anna, '1'), write(boris, '2')]);
    // From the sixth time on Postgres keeps the plan too.
    const callers = Array.from({ length: 40 }, () => [anna, boris, stranger]).flat();
    // Anna and Boris have the same role, so on one connection they share a prepared statement and
    // only the claims sent along tell them apart.
    const seen = await Promise.all(callers.map((caller) => run(caller, 'select author from notes where id > $1', '0')));
    expect(seen).toEqual(callers.map(({ claims }) => (claims.sub ? [{ author: claims.sub }] : [])));
  });

  test('lends nobody the right to a function that another has called', async () => {
    expect(await run(anna, 'select safe_code()')).toEqual([{ safe_code: 4711 }]);
    // The same text, but kept under the role `anon`, so it is planned anew and the right is asked
    // for.
    await expect(run(stranger, 'select safe_code()')).rejects.toMatchObject({ code: '42501' });
  });

  test('comes before most of what somebody else has asked for at once, who is turned away in the end', async () => {
    const fair = takingTurns(database, 2);
    let served = 0;
    const ask = async (caller: Caller) => {
      await fair.queryAs(caller, { sql: 'select 1', values: [] });
      served++;
    };
    // Connections take longer to open than all of this.
    await Promise.all([ask(anna), ask(stranger)]);
    served = 0;
    const flood = Promise.allSettled(Array.from({ length: 400 }, () => ask(stranger)));
    await ask(anna);
    // `served` counts Anna's own statement too, so at most 98 of the visitors' came before it.
    expect(served).toBeLessThan(100);
    const refused = (await flood).filter(({ status }) => status === 'rejected');
    // Visitors may have 300 waiting together; with two more under way, about 98 of the 400 are
    // refused.
    expect(refused.length).toBeGreaterThan(90);
    expect(refused[0]).toMatchObject({ reason: { code: '53300' } });
  });

  test.each(['onBehalfOf', 'workFor'] as const)('comes before most of what somebody else causes (%s)', async (way) => {
    const fair = takingTurns(database, 2);
    const done: string[] = [];
    const cause = (caller: Caller) =>
      way === 'workFor' ? fair.workFor(caller, () => 1) : fair.onBehalfOf(caller, ({ query }) => query('select 1'));
    const ask = (caller: Caller, name: string) => cause(caller).then(() => done.push(name));
    await Promise.all([ask(anna, 'warm'), ask(boris, 'warm')]);
    const flood = Array.from({ length: 50 }, () => ask(anna, 'anna'));
    await Promise.all([ask(boris, 'boris'), ...flood]);
    // The two `warm` entries stand first in `done`, so at most seven of Anna's fifty may finish
    // before Boris.
    expect(done.indexOf('boris')).toBeLessThan(10);
  });

  test('leaves no rights behind, and does not run when they cannot be taken', async () => {
    await write(anna, '1');
    const { rows } = await database.query('select current_user as who, auth.jwt() as claims');
    expect(rows).toEqual([{ who: 'postgres', claims: null }]);
    // The insert travels behind the taking of rights in one batch, so Postgres skips it when the
    // role is unknown.
    await expect(write({ role: 'nobody' as never, claims: {} }, '2')).rejects.toThrow('nobody');
    expect(await allNotes()).toEqual([{ id: 1, author: 'anna' }]);
  });

  test.each([
    ['a value', 'много', '22P02'],
    ['the commit', '1', '23505'],
  ])('writes nothing when %s is refused, and works the next time', async (_, id, code) => {
    await write(anna, '1');
    // The word fails as soon as it is read as an int. The second 1 gets through the insert and is
    // refused by the deferred check at the commit.
    await expect(write(anna, id)).rejects.toMatchObject({ code });
    await write(anna, '2');
    expect(await allNotes()).toMatchObject([{ id: 1 }, { id: 2 }]);
  });

  test('that could not be prepared is refused in the same words again', async () => {
    await expect(run(anna, 'select from nothing')).rejects.toMatchObject({ code: '42P01' });
    // The failed statement keeps its place but does not count as prepared. Bound by name alone, it
    // would be refused as an unknown prepared statement, not for the missing table.
    await expect(run(anna, 'select from nothing')).rejects.toMatchObject({ code: '42P01' });
  });

  test('is no part of a transaction that is open meanwhile', async () => {
    let written: Promise<unknown> = Promise.resolve();
    const undone = database.transaction(async (statements) => {
      // Not awaited here: where a transaction holds up everybody else, the write cannot finish
      // before this one ends.
      written = write(anna, '1');
      await new Promise((resolve) => setTimeout(resolve, 50));
      await statements.query('select 1 / 0');
    });
    await expect(undone).rejects.toMatchObject({ code: '22012' });
    await written;
    expect(await allNotes()).toEqual([{ id: 1, author: 'anna' }]);
  });

  test('is never mixed up with another one, and endless wordings do not pile up', async () => {
    const numbers = Array.from({ length: 300 }, (_, index) => index);
    for (const number of [...numbers, ...numbers.toReversed()]) {
      // Multiples of 7 become longer than the 4000 characters up to which statements are kept. The
      // other 257 wordings exceed the 100 places of a connection, so on the way back names are met
      // that have passed to other statements.
      const padding = ' '.repeat(number % 7 === 0 ? 5000 : 0);
      expect(await run(anna, `select ${number} as number${padding}`)).toEqual([{ number }]);
    }
    const kept = await run(anna, 'select length(statement) as length from pg_prepared_statements');
    expect(kept.length).toBeLessThan(150);
    expect(kept).not.toContainEqual({ length: expect.toSatisfy((length) => length > 5000) });
  });
});
