import { mkdirSync } from 'node:fs';
import { join } from 'node:path';
import type { Client } from 'pg';
import type { Settings } from '../settings.ts';
import { openEmbedded } from './embedded.ts';
import { migrate, readSchema } from './migrate.ts';
import { openPool } from './pooled.ts';
import { connectSteadily } from './steadyConnection.ts';
import type { Database } from './types.ts';

// Any number does but that of the migrations, as long as all servers take the same.
const SERVER_LOCK = 7_062_020;
const LOCK_NOT_AVAILABLE = '55P03';

export async function openDatabase({ databaseUrl, dataDir, backendDir }: Settings): Promise<Database> {
  const schema = readSchema(backendDir);
  const database = databaseUrl ? await openAlone(databaseUrl) : await openFolder(join(dataDir, 'database'));
  await migrate(database, schema);
  return database;
}

/** Channels live in a server's memory and files in its folder: a second server would miss half of both. */
async function openAlone(address: string): Promise<Database> {
  const unlock = await connectSteadily(address, lockDatabase);
  const database = openPool(address);
  return { ...database, close: () => database.close().finally(unlock) };
}

/** Waits a little, since the database may not have noticed yet that the last server is gone. */
async function lockDatabase(client: Client): Promise<void> {
  await client.query(`set lock_timeout = '3s'; select pg_advisory_lock(${SERVER_LOCK})`).catch((cause) => {
    if (cause.code !== LOCK_NOT_AVAILABLE) throw cause;
    throw new Error('Another server works on the database of DATABASE_URL already. Stop it first.', { cause });
  });
}

async function openFolder(folder: string): Promise<Database> {
  mkdirSync(folder, { recursive: true });
  return openEmbedded({ folder }).catch((cause: Error) => {
    throw new Error(`The database in ${folder} cannot be opened: ${cause.message}`, { cause });
  });
}
