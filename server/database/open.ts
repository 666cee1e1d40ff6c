import { mkdirSync } from 'node:fs';
import { join } from 'node:path';
import type { Settings } from '../settings.ts';
import { openEmbedded } from './embedded.ts';
import { migrate, readSchema } from './migrate.ts';
import { openPool } from './pooled.ts';
import type { Database } from './types.ts';

export async function openDatabase({ databaseUrl, dataDir, backendDir }: Settings): Promise<Database> {
  const folder = join(dataDir, 'database');
  if (!databaseUrl) mkdirSync(folder, { recursive: true });
  const database = databaseUrl ? openPool(databaseUrl) : await openEmbedded({ folder });
  await migrate(database, readSchema(backendDir));
  return database;
}
