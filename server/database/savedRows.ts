/*
 * Moves the rows of one database into another by way of a folder with a compressed file for each
 * table and an `about.json`. Saving writes `about.json` last, so its presence means that the copy
 * is complete. Loading first runs the migrations the copy was taken at, then fills all tables in
 * one transaction that also records the copy's id, by which a later start recognises that the work
 * is done.
 */
import { randomUUID } from 'node:crypto';
import { createReadStream, createWriteStream, existsSync, mkdirSync, readFileSync, rmSync } from 'node:fs';
import { join } from 'node:path';
import { pipeline as chain } from 'node:stream';
import { pipeline } from 'node:stream/promises';
import { createGunzip, createGzip } from 'node:zlib';
import { writeWhole } from '../writeWhole.ts';
import { hasTable } from './hasTable.ts';
import { appliedMigrations, migrate, type Schema, versionOf } from './migrate.ts';
import { DAY } from './transactionLimit.ts';
import type { Database, Statements } from './types.ts';

/**
 * All rows of a database as texts, which every Postgres reads, whatever its version. Tables, rights and procedures are
 * not among them: the migrations make those anew.
 */
interface SavedRows {
  id: string;
  /** Those that had run. The later ones find the rows as they would have in the old place. */
  migrations: string[];
  tables: Table[];
  sequences: Sequence[];
}

interface Table {
  /**
   * Quoted for SQL already, as in `public."Order"`, so it goes into statements as it is; it names
   * the file too.
   */
  name: string;
  columns: { name: string; type: string }[];
}

interface Sequence {
  name: string;
  last: string;
}

/**
 * Columns come in table order, by which `linesOf` and `insert` match values to them. Generated
 * columns are left out because Postgres accepts no values for them, and so are tables that belong
 * to an extension.
 */
const TABLES = `
  select format('%I.%I', nspname, relname) as name, jsonb_agg(jsonb_build_object(
    'name', quote_ident(attname), 'type', format_type(atttypid, atttypmod)
  ) order by attnum) as columns
  from pg_class join pg_namespace on pg_namespace.oid = relnamespace join pg_attribute on attrelid = pg_class.oid
  where relkind = 'r' and nspname !~ '^pg_' and nspname not in ('information_schema', 'supabase_migrations')
    and not exists (select from pg_depend where objid = pg_class.oid and classid = 'pg_class'::regclass and deptype = 'e')
    and attnum > 0 and not attisdropped and attgenerated = ''
  group by 1 order by 1`;

const SEQUENCES = `
  select format('%I.%I', schemaname, sequencename) as name, last_value::text as last from pg_sequences
  where last_value is not null and schemaname !~ '^pg_'`;

/** References, whose rows may come later, and checks that only newer rows have to meet. */
const SET_ASIDE = `
  select conrelid::regclass as table, quote_ident(conname) as name, pg_get_constraintdef(oid) as definition
  from pg_constraint where contype = 'f' or contype = 'c' and not convalidated`;

const ROWS_AT_ONCE = 100;
const TEXT_AT_ONCE = 1_000_000;

const aboutIn = (folder: string) => join(folder, 'about.json');
const rowsIn = (folder: string, table: Table) => join(folder, `${table.name}.gz`);

export const holdsRows = (folder: string): boolean => existsSync(aboutIn(folder));

/** A removal that breaks off leaves nothing that could be taken for rows. */
export function removeRows(folder: string): void {
  rmSync(aboutIn(folder));
  rmSync(folder, { recursive: true });
}

/** Nobody else may write meanwhile. */
export async function saveRows(database: Database, folder: string): Promise<void> {
  mkdirSync(folder, { recursive: true, mode: 0o700 });
  await database.transaction(async (statements) => {
    const { rows: tables } = await statements.query<Table>(TABLES, []);
    const { rows: sequences } = await statements.query<Sequence>(SEQUENCES, []);
    for (const table of tables) {
      // `flush` brings the rows to disk before `about.json` vouches for them.
      const file = createWriteStream(rowsIn(folder, table), { mode: 0o600, flush: true });
      // One table after the other, as they share the cursor name `saved`. Rows are fetched only as
      // fast as the file takes them.
      await pipeline(linesOf(statements, table), createGzip(), file);
    }
    const saved: SavedRows = { id: randomUUID(), migrations: await appliedMigrations(statements), tables, sequences };
    writeWhole(aboutIn(folder), JSON.stringify(saved, null, 2));
  }, DAY);
}

/**
 * Makes each row one line of JSON texts: 7, null and a text with a line break become `["7", null,
 * "a\nb"]`. The break is escaped, so a line end is always the end of a row. `only` leaves out the
 * rows of inheriting tables.
 */
async function* linesOf(statements: Statements, { name, columns }: Table): AsyncGenerator<string> {
  const values = columns.map((column) => `${column.name}::text`);
  await statements.query(
    `declare saved cursor for select to_jsonb(array[${values}]::text[])::text as line from only ${name}`,
    [],
  );
  for (;;) {
    const { rows } = await statements.query<{ line: string }>(`fetch ${ROWS_AT_ONCE} from saved`, []);
    if (rows.length === 0) break;
    yield rows.map(({ line }) => `${line}\n`).join('');
  }
  await statements.query('close saved', []);
}

/** Fills a new database. A start that broke off after the last step has nothing left to do. */
export async function loadRows(database: Database, schema: Schema, folder: string): Promise<void> {
  const saved: SavedRows = JSON.parse(readFileSync(aboutIn(folder), 'utf8'));
  const known = schema.migrations.map(versionOf);
  if (saved.migrations.some((version) => !known.includes(version))) {
    throw new Error(`The copy in ${folder} comes from a later version of Duroz. Start it with that one.`);
  }
  // Has to come before the check for emptiness, which could turn away a database that this very
  // copy has filled.
  if (await hasLoaded(database, saved)) return;
  const applied = await appliedMigrations(database);
  // Migrations that the copy knows may have run already, so a start that broke off before the rows
  // were in can go on. One that the copy lacks could have changed the tables its rows have to fit.
  if (applied.some((version) => !saved.migrations.includes(version)) || (await hasAccounts(database))) {
    throw new Error(`The copy in ${folder} needs an empty database. Name a new one as DATABASE_URL.`);
  }

  console.log('Loading the copied records…');
  const migrations = schema.migrations.filter((script) => saved.migrations.includes(versionOf(script)));
  await migrate(database, { ...schema, migrations });
  await database.transaction((statements) => fill(statements, saved, folder), DAY);
  await database.query('analyze');
}

async function hasLoaded(database: Database, { id }: SavedRows): Promise<boolean> {
  // Two commands in one text are possible only because no values go with them.
  await database.query(`
    create schema if not exists supabase_migrations;
    create table if not exists supabase_migrations.loaded_copies (id uuid primary key);
  `);
  return (await database.query('select from supabase_migrations.loaded_copies where id = $1', [id])).count > 0;
}

async function hasAccounts(database: Database): Promise<boolean> {
  if (!(await hasTable(database, 'auth.users'))) return false;
  return (await database.query('select from auth.users limit 1', [])).count > 0;
}

/** The rows come as they were, so nothing may react to them; what refers to others is checked once all are there. */
async function fill(statements: Statements, saved: SavedRows, folder: string): Promise<void> {
  const names = saved.tables.map(({ name }) => name);
  const { rows: rules } = await statements.query<Record<'table' | 'name' | 'definition', string>>(SET_ASIDE, []);
  for (const rule of rules) await statements.query(`alter table ${rule.table} drop constraint ${rule.name}`);
  // Migrations may have put in rows of their own, which would collide with the copied ones.
  await statements.query(`truncate ${names}`);
  for (const table of saved.tables) {
    await statements.query(`alter table ${table.name} disable trigger user`);
    for await (const lines of batchesOf(rowsIn(folder, table))) await insert(statements, table, lines);
    await statements.query(`alter table ${table.name} enable trigger user`);
  }
  // A reference is checked against all rows as it is added. A check that was not validated has
  // `NOT VALID` in its definition, so older rows pass again.
  for (const rule of rules)
    await statements.query(`alter table ${rule.table} add constraint ${rule.name} ${rule.definition}`);
  // With a last value of 41 and steps of one, the next number given out is 42.
  for (const { name, last } of saved.sequences) await statements.query('select setval($1, $2)', [name, last]);
  await statements.query('insert into supabase_migrations.loaded_copies values ($1)', [saved.id]);
}

/**
 * Each line is a JSON array already, so commas and brackets around them make one array of rows. A
 * first column of type integer is read as `(line ->> 0)::integer`, and null stays null.
 * `overriding system value` lets identity columns keep their saved numbers.
 */
function insert(statements: Statements, { name, columns }: Table, lines: string[]): Promise<unknown> {
  const values = columns.map(({ type }, index) => `(line ->> ${index})::${type}`);
  return statements.query(
    `insert into ${name} (${columns.map((column) => column.name)}) overriding system value
     select ${values} from jsonb_array_elements($1::text::jsonb) as line`,
    [`[${lines}]`],
  );
}

async function* batchesOf(file: string): AsyncGenerator<string[]> {
  let rest = '';
  // Whoever reads the text is told what went wrong on the way to it.
  const text = chain(createReadStream(file), createGunzip(), () => {}).setEncoding('utf8');
  for await (const piece of text) {
    rest += piece;
    if (rest.length < TEXT_AT_ONCE) continue;
    const lines = rest.split('\n');
    // The last part is a line still unfinished, or empty after a line break, and waits for the
    // next piece.
    rest = lines.pop() ?? '';
    // A single row can exceed the limit: then no line is whole yet, and reading goes on.
    if (lines.length > 0) yield lines;
  }
  if (rest) yield rest.split('\n').slice(0, -1);
}
