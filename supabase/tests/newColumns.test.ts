/*
 * Reads PostgreSQL's catalogue to check that columns and tables have the triggers that the rules
 * depend on, and then tries two of the database functions directly. The catalogue checks compare
 * with exact lists of exceptions, so a new column or table without its trigger fails here until it
 * gets one or is listed. All queries go to the database of one shared server, past the clients.
 * The last test alters a table for good, so it belongs after those that read the catalogue.
 */
import { afterAll, expect, test } from 'vitest';
import { startTestServer } from '../../server/testing/testServer.ts';

const server = await startTestServer();
afterAll(() => server.close());

/** Cards that several people edit: a save over a row that was stamped since is refused. */
const CARDS = ['asset_sections', 'assets', 'profiles', 'tasks'];

/** The columns of the cards that clients write and no trigger of that name watches. */
async function unwatched(trigger: string, ofType = ''): Promise<Record<string, string[]>> {
  // A star in the trigger's name stands for the column, so `a_limit_*` is looked up as
  // `a_limit_title` for a column `title`. The trigger must also list the column in its own `update
  // of` clause, which is what `tgattr` holds; one without a column list does not count as
  // watching. `ofType` is a pattern matched against the name of the column's type.
  const { rows } = await server.database.query<{ card: string; columns: string[] }>(
    `select relname as card, json_agg(attname order by attname) as columns
     from pg_attribute a join pg_class c on c.oid = a.attrelid
     where relnamespace = 'public'::regnamespace and relname = any ($1) and attnum > 0 and not attisdropped
       and has_column_privilege('authenticated', attrelid, attnum, 'update')
       and format_type(atttypid, atttypmod) ~ $3
       and not exists (
         select from pg_trigger where tgrelid = attrelid and tgname = replace($2, '*', attname) and attnum = any (tgattr)
       )
     group by relname order by relname`,
    [CARDS, trigger, ofType],
  );
  // A card whose columns are all watched yields no row and hence no key, so its absence from an
  // expected object means that nothing is missing.
  return Object.fromEntries(rows.map(({ card, columns }) => [card, columns]));
}

test('an edit of any column of a card is noticed by whoever saves another one', async () => {
  expect(await unwatched('stamp_change')).toEqual({
    asset_sections: ['created_at', 'id', 'sort_order', 'workspace_id'],
    // `told_at` is written with a quantity.
    assets: [
      'corrections',
      'created_at',
      'id',
      'kind',
      'section_id',
      'sort_order',
      'told_at',
      'user_id',
      'workspace_id',
    ],
    profiles: ['last_seen_at'],
    tasks: ['assignee_id', 'created_at', 'id', 'repeat_source_id', 'status', 'user_id', 'workspace_id'],
  });
});

test('every text of a card has a limit, or a rule for what it says', async () => {
  expect(await unwatched('a_limit_*', '^(text|jsonb)')).toEqual({
    assets: ['corrections', 'kind'],
    profiles: ['invite_code'],
    tasks: ['status'],
  });
});

test('what is written to a table counts towards the limits of whoever writes it', async () => {
  // Each ordinary table needs at least two triggers that call `count_stored`. One with a single
  // trigger is listed just like one with none.
  const { rows } = await server.database.query(
    `select relname from pg_class c where relnamespace = 'public'::regnamespace and relkind = 'r'
       and (select count(*) from pg_trigger where tgrelid = c.oid and tgfoid = 'public.count_stored()'::regprocedure) < 2`,
    [],
  );
  expect(rows).toEqual([{ relname: 'account_uses' }]);
});

test('no trigger reads a text before its size is known to be right', async () => {
  // PostgreSQL fires triggers of the same kind in the order of their names. The bits in `tgtype &
  // 3 = 3` pick row triggers that run before the write, and the query looks for any whose name
  // sorts ahead of the size check on the same table.
  const { rows } = await server.database.query(
    `select other.tgrelid::regclass as card, other.tgname from pg_trigger size join pg_trigger other using (tgrelid)
     where size.tgfoid = 'public.refuse_long_text()'::regprocedure and other.tgfoid <> size.tgfoid
       and other.tgtype & 3 = 3 and other.tgname < size.tgname`,
    [],
  );
  expect(rows).toEqual([]);
});

test('hidden marks that nothing closes are passed over at once', async () => {
  const hold = `doroz-hold:${crypto.randomUUID()}`;
  const began = performance.now();
  // The text has 10,000 openings, then the hold, one closed mark and a last opening. Everything
  // from the first opening to the only `-->` is kept as one mark, hence 1 + 9999 openings in the
  // result, and the unclosed one at the end is dropped.
  const { rows } = await server.database.query(
    "select public.replace_visible_description(repeat('<!--zv:', 10000) || $1, 'Текст') as description",
    [`${hold}<!--zv:{}--><!--zv:`],
  );
  expect(rows).toEqual([{ description: `Текст<!--zv:${'<!--zv:'.repeat(9999)}${hold}<!--zv:{}-->` }]);
  // Starting a new search to the end from each opening would make the work grow with the square of
  // their number, which the time limit is there to catch.
  expect(performance.now() - began).toBeLessThan(2000);
});

test('limit_text keeps a text from growing past its size, and leaves one that was longer before', async () => {
  const { database } = server;
  await database.query('alter table public.asset_sections add column remark text');
  const space = await database.query<{ id: string }>(
    `with account as (select id from public.profiles where id = $1)
     insert into public.workspaces (owner_id, type, name) select id, 'team', 'Лавка' from account returning id`,
    [await server.createAccount('anna@example.com', 'Анна')],
  );
  const [{ id }] = space.rows;
  // The row gets its 200 characters before the limit of 100 exists, so it stands for a text that
  // was longer before.
  await database.query(
    "insert into public.asset_sections (workspace_id, name, remark) values ($1, 'Полка', repeat('а', 200))",
    [id],
  );
  await database.query("call public.limit_text('asset_sections', 'remark', 100)");
  // The long remark is written back unchanged beside a new name, and that has to pass.
  await database.query("update public.asset_sections set remark = remark, name = 'Витрина'");
  // A new row with 200 characters is refused, and so is a different text of the same length in the
  // old row: being over the limit already gives no right to write another long text.
  for (const write of [
    `insert into public.asset_sections (workspace_id, name, remark) values ('${id}', 'Ящик', repeat('а', 200))`,
    "update public.asset_sections set remark = repeat('б', 200)",
  ]) {
    await expect(database.query(write)).rejects.toThrow('Текст слишком длинный');
  }
});
