import { createHash } from 'node:crypto';
import { existsSync, readdirSync, readFileSync } from 'node:fs';
import { basename, join } from 'node:path';
import { hasTable } from './hasTable.ts';
import { DAY } from './transactionLimit.ts';
import type { Database, Statements } from './types.ts';

interface Script {
  name: string;
  sql: string;
}

export interface Schema {
  /** Run at every start: what the platform and the APIs of this server need. */
  foundation: Script[];
  /** Run once each, in the order of their names. */
  migrations: Script[];
}

const SERVER_FOLDER = join(import.meta.dirname, '..');
const APIS = ['auth', 'mail', 'rest', 'storage', 'realtime', 'functions'];

// Any number does, as long as all servers of one database take the same.
const MIGRATION_LOCK = 7_062_019;

function readScript(path: string): Script {
  return { name: basename(path), sql: readFileSync(path, 'utf8') };
}

export function readSchema(backendFolder: string): Schema {
  const tables = APIS.map((api) => join(SERVER_FOLDER, api, 'tables.sql')).filter(existsSync);
  const folder = join(backendFolder, 'migrations');
  const migrations = readdirSync(folder).filter((name) => /^\d+_.+\.sql$/.test(name));
  return {
    foundation: [join(import.meta.dirname, 'platform.sql'), ...tables].map(readScript),
    migrations: migrations.sort().map((name) => readScript(join(folder, name))),
  };
}

/** The same for two databases that the same scripts have made. */
export function fingerprint(schema: Schema): string {
  return createHash('sha256').update(JSON.stringify(schema)).digest('hex').slice(0, 16);
}

/** Brings the database to the state that the scripts describe. Each is one transaction: it happens whole or not at all. */
export async function migrate(database: Database, schema: Schema): Promise<void> {
  refuseSharedVersions(schema.migrations);
  await database.transaction(async (statements) => {
    await statements.query('select pg_advisory_xact_lock($1)', [MIGRATION_LOCK]);
    for (const script of schema.foundation) await run(script, (sql) => statements.query(sql));
    await statements.query(`
      create schema if not exists supabase_migrations;
      create table if not exists supabase_migrations.schema_migrations (version text primary key, name text);
    `);
  }, DAY);
  for (const script of schema.migrations) {
    const [version, name] = versionAndName(script);
    await database.transaction(async (statements) => {
      await statements.query('select pg_advisory_xact_lock($1)', [MIGRATION_LOCK]);
      const claimed = await statements.query(
        'insert into supabase_migrations.schema_migrations (version, name) values ($1, $2) on conflict do nothing returning 1',
        [version, name],
      );
      if (claimed.rows.length > 0) await run(script, (sql) => statements.query(sql));
    }, DAY);
  }
}

const versionAndName = ({ name }: Script): string[] => name.replace(/\.sql$/, '').split(/_(.*)/, 2);
export const versionOf = (script: Script): string => versionAndName(script)[0];

/** None in a new database. */
export async function appliedMigrations(statements: Statements): Promise<string[]> {
  const table = 'supabase_migrations.schema_migrations';
  if (!(await hasTable(statements, table))) return [];
  return (await statements.query<{ version: string }>(`select version from ${table}`, [])).rows.map(
    (row) => row.version,
  );
}

/** Two people may number their migrations alike, and the second would pass for one that has been run. */
function refuseSharedVersions(migrations: readonly Script[]): void {
  const versions = migrations.map(versionOf);
  const shared = versions.find((version, index) => versions.indexOf(version) !== index);
  if (shared) throw new Error(`Two migrations have the number ${shared}. Give one of them another.`);
}

async function run(script: Script, query: (sql: string) => Promise<unknown>): Promise<void> {
  try {
    await query(script.sql);
  } catch (error) {
    throw new Error(`${script.name}: ${describe(error, script.sql)}`, { cause: error });
  }
}

function describe(error: unknown, sql: string): string {
  const { message, position, where } = error as { message: string; position?: string; where?: string };
  const line = position ? ` (line ${sql.slice(0, Number(position)).split('\n').length})` : '';
  return `${message}${line}${where ? `\n${where}` : ''}`;
}
