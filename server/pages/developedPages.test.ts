/*
 * Starts a real server whose pages come straight from the sources, then asks it over HTTP for what
 * it should serve and for what it must keep back. The data folder lies within the project, so the
 * bundler could reach its keys by path.
 */
import { mkdirSync, mkdtempSync, rmSync } from 'node:fs';
import { relative, resolve } from 'node:path';
import { afterAll, expect, test } from 'vitest';
import { openEmbedded } from '../database/embedded.ts';
import { migrate, readSchema } from '../database/migrate.ts';
import { readSettings } from '../settings.ts';
import { startServer } from '../start.ts';
import { developedPages } from './developedPages.ts';

// Inside the project, as the default folder is.
mkdirSync('.cache', { recursive: true });
const dataDir = mkdtempSync(resolve('.cache/data-'));
/**
 * Port 0 lets the system pick a free one, which `read` takes from the context's `url`.
 */
const server = await startServer(readSettings({ DATA_DIR: dataDir, PORT: '0' }), {
  openPages: developedPages,
  async openDatabase({ backendDir }) {
    const database = await openEmbedded();
    await migrate(database, { ...readSchema(backendDir), migrations: [] });
    return database;
  },
});
afterAll(async () => {
  await server.close();
  rmSync(dataDir, { recursive: true });
});

const read = async (path: string) => (await fetch(server.context.url + path)).text();

test('the sources are served, and at no address anything of the data folder', async () => {
  expect(await read('/')).toContain(server.context.secrets.anonKey);
  expect(await read('/src/core/appIdentity.ts')).toContain('export');

  const file = `${relative('.', dataDir)}/secrets.json`;
  // `fetch` would resolve a plain `/../` before sending; with `%2f` the step upwards reaches the
  // server as written.
  const paths = [`/${file}`, `/src/..%2f${file}`, `/@fs${resolve(file)}`, `/@id/${resolve(file)}`];
  // Four paths with four queries each make 16 addresses.
  for (const path of paths.flatMap((path) => ['', '?import', '?raw', '?import&raw'].map((query) => path + query))) {
    expect(await read(path), path).not.toContain(server.context.secrets.jwtSecret);
  }
});
