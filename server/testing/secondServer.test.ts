/*
 * Starts two servers at the same moment on one data folder, then on one database, and expects
 * exactly one of them to run. The refused one has to name the setting that they share. Afterwards
 * another server starts on the same data, which shows that the winner gave it free on closing.
 */
import { mkdtempSync, rmSync } from 'node:fs';
import { tmpdir } from 'node:os';
import { join } from 'node:path';
import { afterAll, expect, test } from 'vitest';
import { startOrdinaryPostgres } from './ordinaryPostgres.ts';
import { startTestServer, type TestServerOptions } from './testServer.ts';

const backendDir = join(import.meta.dirname, 'backend');
const dataDir = mkdtempSync(join(tmpdir(), 'duroz-twice-'));
const postgres = await startOrdinaryPostgres();
afterAll(async () => {
  await postgres.close();
  rmSync(dataDir, { recursive: true });
});

test.each<[string, TestServerOptions]>([
  ['DATA_DIR', { dataDir }],
  ['DATABASE_URL', { databaseUrl: await postgres.createDatabase() }],
])('of two servers that start together on one %s, one runs', async (setting, options) => {
  // `options` comes after the folder and may replace it: with DATA_DIR both share one folder, with
  // DATABASE_URL each has its own and only the database is shared.
  const start = () => startTestServer({ dataDir: mkdtempSync(join(dataDir, 'own-')), ...options, backendDir });
  const outcomes = await Promise.allSettled([start(), start()]);
  const running = outcomes.flatMap((outcome) => (outcome.status === 'fulfilled' ? outcome.value : []));
  const refusals = outcomes.flatMap((outcome) => (outcome.status === 'rejected' ? outcome.reason.message : []));
  await Promise.all(running.map((server) => server.close()));
  expect(refusals).toEqual([expect.stringContaining(setting)]);

  await (await startTestServer({ ...options, dataDir: running[0].dataDir, backendDir })).close();
});
