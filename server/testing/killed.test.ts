/*
 * Starts a server in a process of its own, kills it twice while eight writers insert rows, and
 * checks after a third start that no acknowledged row is missing. The data folder and the list of
 * acknowledged ids outlive each process, and `start` replaces `server`, so the cleanup kills the
 * latest one.
 */
import { type ChildProcess, fork } from 'node:child_process';
import { once } from 'node:events';
import { mkdtempSync, rmSync } from 'node:fs';
import { tmpdir } from 'node:os';
import { join } from 'node:path';
import { afterAll, expect, test, vi } from 'vitest';
import { connectClient } from './testServer.ts';

const backendDir = join(import.meta.dirname, 'backend');
const dataDir = mkdtempSync(join(tmpdir(), 'duroz-killed-'));
const WRITERS = 8;

let server: ChildProcess;
afterAll(() => {
  server.kill('SIGKILL');
  rmSync(dataDir, { recursive: true, force: true });
});

async function start() {
  server = fork(join(import.meta.dirname, 'serverProcess.ts'), [dataDir, backendDir], {
    execArgv: ['--import', 'tsx'],
  });
  const [{ url, anonKey, serviceKey }] = (await once(server, 'message')) as [
    Record<'url' | 'anonKey' | 'serviceKey', string>,
  ];
  return connectClient({ url, anonKey }, { key: serviceKey });
}

test('a server killed in the middle of writing has everything that it acknowledged', async () => {
  const acknowledged: number[] = [];
  let next = 0;

  for (const enough of [30, 150]) {
    const client = await start();
    let isRunning = true;
    const writers = Array.from({ length: WRITERS }, async () => {
      while (isRunning) {
        // Ids go on counting across writers and restarts: a row whose answer was lost cannot
        // collide with a later one.
        const id = ++next;
        const { error } = await client.from('ledger').insert({ id, amount: id });
        if (!error) acknowledged.push(id);
      }
    });
    await vi.waitFor(() => expect(acknowledged.length).toBeGreaterThan(enough), 60_000);
    // Killed before the flag changes, so that inserts are still under way; those that fail stay
    // out of `acknowledged`.
    server.kill('SIGKILL');
    isRunning = false;
    await Promise.all([once(server, 'exit'), ...writers]);
  }

  const client = await start();
  const { count } = await client.from('ledger').select('*', { count: 'exact', head: true });
  const { data } = await client.rpc('missing_entries', { p_ids: acknowledged });
  expect(data).toEqual([]);
  // There may be more rows than acknowledged ones: a row can be stored and its answer lost.
  expect(count).toBeGreaterThanOrEqual(acknowledged.length);
  expect(await client.from('ledger').insert({ id: 1_000_000, amount: 1 })).toMatchObject({ status: 201 });
});
