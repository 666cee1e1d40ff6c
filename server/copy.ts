import { once } from 'node:events';
import { cpSync, existsSync, readdirSync, renameSync, rmSync } from 'node:fs';
import { createServer } from 'node:http';
import type { AddressInfo } from 'node:net';
import { join, relative } from 'node:path';
import { openAsItIs, savedRowsIn } from './database/open.ts';
import { holdsRows, saveRows } from './database/savedRows.ts';
import { lockDataDir } from './lockDataDir.ts';
import { readSettings, type Settings } from './settings.ts';

/** A server makes these anew. The database goes along as rows, which every other one takes. */
const LEFT_BEHIND = ['database', 'database-id', 'claims', 'pages', 'server.json', join('files', 'unfinished')];

/** `npm run copy -- <new folder>`: accounts, records, files, mails and keys, for a server with any database. */
async function copyInstallation(settings: Settings, target: string): Promise<void> {
  const { dataDir } = settings;
  if (!existsSync(join(dataDir, 'secrets.json'))) throw new Error(`No server has worked in ${dataDir} yet.`);
  if (holdsRows(savedRowsIn(dataDir))) throw new Error(`${dataDir} is such a copy itself: copy the folder as it is.`);
  if (!relative(dataDir, target).startsWith('..')) throw new Error(`The copy cannot lie in ${dataDir} itself.`);
  if (existsSync(target) && readdirSync(target).length > 0) throw new Error(`${target} is not empty.`);

  const unfinished = `${target}.unfinished`;
  const release = await holdDataDir(dataDir);
  try {
    rmSync(unfinished, { recursive: true, force: true });
    const belongs = (path: string) => !LEFT_BEHIND.includes(relative(dataDir, path));
    cpSync(dataDir, unfinished, { recursive: true, preserveTimestamps: true, filter: belongs });
    const database = await openAsItIs(settings);
    await saveRows(database, savedRowsIn(unfinished)).finally(() => database.close());
    renameSync(unfinished, target);
  } finally {
    rmSync(unfinished, { recursive: true, force: true });
    release();
  }
}

/** No server may start in the folder meanwhile, and it knows others by the port on which they answer. */
async function holdDataDir(dataDir: string): Promise<() => void> {
  const listener = createServer().listen(0);
  await once(listener, 'listening');
  const close = () => void listener.close();
  const unlock = await lockDataDir(dataDir, (listener.address() as AddressInfo).port).catch((error) => {
    close();
    throw error;
  });
  return () => {
    unlock();
    close();
  };
}

try {
  const [folder] = process.argv.slice(2);
  if (!folder) throw new Error('Name the new folder: npm run copy -- <new folder>');
  // It will be a data folder, so the same rules hold for it.
  const target = readSettings({ DATA_DIR: folder }).dataDir;
  await copyInstallation(readSettings(process.env), target);
  console.log(`Everything but the settings is in ${target}. To start from it: DATA_DIR=${target} npm start`);
} catch (error) {
  console.error((error as Error).message);
  process.exitCode = 1;
}
