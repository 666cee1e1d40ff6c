import { mkdirSync } from 'node:fs';
import { join } from 'node:path';
import type { Settings } from '../settings.ts';
import { openEmbedded } from './embedded.ts';
import { migrate, readSchema } from './migrate.ts';
import { openPool } from './pooled.ts';
import type { Database } from './types.ts';

export async function openDatabase({ databaseUrl, dataDir, backendDir }: Settings): Promise<Database> {
  const schema = readSchema(backendDir);
  const database = databaseUrl ? openPool(databaseUrl) : await openFolder(join(dataDir, 'database'));
  await migrate(database, schema);
  return database;
}

async function openFolder(folder: string): Promise<Database> {
  mkdirSync(folder, { recursive: true });
  return openEmbedded({ folder }).catch((cause: Error) => {
    throw new Error(`The database in ${folder} cannot be opened: ${cause.message}`, { cause });
  });
}
