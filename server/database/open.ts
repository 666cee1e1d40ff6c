import { existsSync, mkdirSync, readFileSync } from 'node:fs';
import { join } from 'node:path';
import { setTimeout as wait } from 'node:timers/promises';
import type { Client } from 'pg';
import type { Settings } from '../settings.ts';
import { openEmbedded } from './embedded.ts';
import { migrate, readSchema } from './migrate.ts';
import { claimDatabase, refuseForeignDatabase, refuseLostRights, refuseOthersTables } from './ownDatabase.ts';
import { openPool } from './pooled.ts';
import { findNoRoom } from './roomOnDisk.ts';
import { holdsRows, loadRows, removeRows } from './savedRows.ts';
import { connectSteadily } from './steadyConnection.ts';
import type { Database } from './types.ts';

// Any number does but that of the migrations, as long as all servers take the same.
const SERVER_LOCK = 7_062_020;
const LOCK_NOT_AVAILABLE = '55P03';

/** A machine that starts brings up its network and its Postgres while we start already. */
const NOT_UP_YET = ['ECONNREFUSED', 'ENOENT', 'ETIMEDOUT', 'EHOSTUNREACH', 'ENETUNREACH', 'EAI_AGAIN', '57P03'];

/** Where `npm run copy` puts the rows, for the first start to load. */
export const savedRowsIn = (dataDir: string): string => join(dataDir, 'rows');

export async function openDatabase(settings: Settings): Promise<Database> {
  const schema = readSchema(settings.backendDir);
  const savedRows = savedRowsIn(settings.dataDir);
  const database = await openAsItIs(settings);
  return closingOnFailure(database, async () => {
    if (holdsRows(savedRows)) {
      await loadRows(database, schema, savedRows);
      removeRows(savedRows);
    }
    await refuseLostRights(database);
    await migrate(database, schema);
    await claimDatabase(database, settings.dataDir);
  });
}

/** The database of this installation, before the migrations that it lacks. */
export async function openAsItIs(settings: Settings): Promise<Database> {
  const { databaseUrl, dataDir } = settings;
  const database = await (databaseUrl ? openAlone(databaseUrl) : openFolder(join(dataDir, 'database')));
  return closingOnFailure(database, async () => {
    await refuseOthersTables(database);
    await refuseForeignDatabase(database, settings);
  });
}

async function closingOnFailure(database: Database, prepare: () => Promise<void>): Promise<Database> {
  try {
    await prepare();
    return database;
  } catch (error) {
    await database.close();
    throw error;
  }
}

/** Channels live in a server's memory and files in its folder: a second server would miss half of both. */
async function openAlone(address: string): Promise<Database> {
  const unlock = await lockOnceUp(address);
  const database = openPool(address);
  return { ...database, close: () => database.close().finally(unlock) };
}

async function lockOnceUp(address: string): Promise<() => Promise<void>> {
  for (let isFirst = true; ; isFirst = false) {
    try {
      return await connectSteadily(address, lockDatabase);
    } catch (cause) {
      const { code = '', message } = cause as NodeJS.ErrnoException;
      if (!NOT_UP_YET.includes(code)) throw new Error(`DATABASE_URL: ${message}`, { cause });
      if (isFirst) console.log(`Waiting for the Postgres of DATABASE_URL (${message || code})…`);
      await wait(1000);
    }
  }
}

/** Waits a little, since the database may not have noticed yet that the last server is gone. */
async function lockDatabase(client: Client): Promise<void> {
  await client.query(`set lock_timeout = '3s'; select pg_advisory_lock(${SERVER_LOCK})`).catch((cause) => {
    if (cause.code !== LOCK_NOT_AVAILABLE) throw cause;
    throw new Error('another server works on this database already. Stop it first.', { cause });
  });
}

async function openFolder(folder: string): Promise<Database> {
  mkdirSync(folder, { recursive: true });
  return openEmbedded({ folder }).catch(async (cause: Error) => {
    const reason = findNoRoom(folder) ?? (await describeVersions(folder)) ?? cause.message;
    throw new Error(`The database in ${folder} cannot be opened: ${reason}`, { cause });
  });
}

/** Postgres reads no folder of another major version, and the library doesn't say so. */
async function describeVersions(folder: string): Promise<string | undefined> {
  const file = join(folder, 'PG_VERSION');
  if (!existsSync(file)) return undefined;
  const written = readFileSync(file, 'utf8').trim();
  const engine = await openEmbedded();
  const { rows } = await engine.query<{ version: string }>(
    "select (current_setting('server_version_num')::int / 10000)::text as version",
    [],
  );
  await engine.close();
  if (rows[0].version === written) return undefined;
  return (
    `it was written by Postgres ${written}, and this version of Duroz has ${rows[0].version}. ` +
    'Run "npm run copy -- <new folder>" with the version that you had, and start this one with DATA_DIR=<new folder>.'
  );
}
