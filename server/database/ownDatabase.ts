import { randomUUID } from 'node:crypto';
import { existsSync, readFileSync } from 'node:fs';
import { join } from 'node:path';
import { readFacts } from '../runningServer.ts';
import type { Settings } from '../settings.ts';
import { writeWhole } from '../writeWhole.ts';
import { hasTable } from './hasTable.ts';
import { appliedMigrations } from './migrate.ts';
import type { Database } from './types.ts';

/** Folder and database hold one id: rows and files of two installations must not meet. */
const ID_FILE = 'database-id';
const ID_TABLE = 'supabase_migrations.installation';

/** From now on the folder starts with this database only, and the database with this folder. */
export async function claimDatabase(database: Database, dataDir: string): Promise<void> {
  const id = (await idOf(database)) ?? randomUUID();
  // The folder first: should the start break off in between, it still has a right to the database.
  writeWhole(join(dataDir, ID_FILE), id);
  await database.query(`
    create table if not exists ${ID_TABLE} (id uuid primary key);
    insert into ${ID_TABLE} select '${id}' where not exists (select from ${ID_TABLE});
  `);
}

/** People would find an application without their records, or records without their files. */
export async function refuseForeignDatabase(database: Database, settings: Settings): Promise<void> {
  const { dataDir, databaseUrl } = settings;
  const file = join(dataDir, ID_FILE);
  const known = existsSync(file) ? readFileSync(file, 'utf8') : undefined;
  const id = await idOf(database);
  const isEmpty = (await appliedMigrations(database)).length === 0;
  // Folders and dumps from earlier versions have no id.
  const hasWorked = known || readFacts(dataDir);
  if (databaseUrl && id && !hasWorked) {
    throw new Error(
      `The database of DATABASE_URL has worked with another DATA_DIR than ${dataDir}, which holds its files and keys. ` +
        'Start with that one, or name a new, empty database. ' +
        `Should the folder be lost, the database takes another after "drop table ${ID_TABLE}".`,
    );
  }
  const isForeign = isEmpty ? hasWorked : known && known !== (id ?? known);
  if (!isForeign) return;
  const other = databaseUrl ? 'another database than that of DATABASE_URL' : 'a DATABASE_URL, which is not set now';
  throw new Error(
    `${dataDir} has worked with ${other}. To move, run this with the settings that you had: ` +
      'npm run copy -- <new folder>. To begin anew, name another DATA_DIR.',
  );
}

async function idOf(database: Database): Promise<string | undefined> {
  if (!(await hasTable(database, ID_TABLE))) return undefined;
  return (await database.query<{ id: string }>(`select id from ${ID_TABLE}`, [])).rows[0]?.id;
}

/** Whoever restores a dump that names no owners, or names unknown ones, owns what is in it. */
export async function refuseOthersTables(database: Database): Promise<void> {
  const { rows } = await database.query<{ owner: string }>(
    `select pg_get_userbyid(nspowner) as owner from pg_namespace
     where nspname = 'supabase_migrations' and not pg_has_role(nspowner, 'usage')`,
    [],
  );
  if (rows.length === 0) return;
  throw new Error(
    `The tables in the database of DATABASE_URL belong to the role "${rows[0].owner}", which restored them. Run ` +
      '"npm run copy -- <new folder>" with a DATABASE_URL of that role, then start with DATA_DIR=<new folder> and a new, empty database.',
  );
}

/** Roles are no part of a database's dump. Restored without them it has all rows, but nobody has a right to any. */
export async function refuseLostRights(database: Database): Promise<void> {
  if ((await appliedMigrations(database)).length === 0) return;
  const { rows } = await database.query<{ holds: boolean }>(
    `select count(*) = 3 and bool_and(has_table_privilege(rolname, 'storage.objects', 'select')) as holds
     from pg_roles where rolname in ('anon', 'authenticated', 'service_role')`,
    [],
  );
  if (rows[0].holds) return;
  throw new Error(
    'The database of DATABASE_URL was restored without its roles, so nobody has any rights in it. Its rows are whole: ' +
      'run "npm run copy -- <new folder>", then start with DATA_DIR=<new folder> and a new, empty database.',
  );
}
