/*
 * Fills a small disk under a running server and expects the upload, the insert and the next start
 * to name the lack of room. Then the disk grows, and the rows that were confirmed before must be
 * there. The mount happens while the module loads, because `runIf` needs the answer when the test
 * is declared.
 */
import { execFileSync } from 'node:child_process';
import { randomBytes } from 'node:crypto';
import { mkdtempSync, rmSync, statfsSync, writeFileSync } from 'node:fs';
import { tmpdir } from 'node:os';
import { join } from 'node:path';
import { afterAll, expect, test } from 'vitest';
import { describeError } from '../../src/core/errors/describeError.ts';
import { NO_ROOM } from '../failure.ts';
import { connectClient, startTestServer } from './testServer.ts';

const disk = mkdtempSync(join(tmpdir(), 'duroz-disk-'));
const run = (program: string, ...values: string[]) => execFileSync(program, values, { stdio: 'ignore' });

/** A disk of its own takes root. */
const isMounted = (() => {
  try {
    run('mount', '-t', 'tmpfs', '-o', 'size=80m', 'duroz', disk);
    return true;
  } catch {
    // Without the right to mount, the test is skipped and does not fail.
    return false;
  }
})();
afterAll(() => {
  // `--lazy` detaches the disk even if something still holds a file on it.
  if (isMounted) run('umount', '--lazy', disk);
  rmSync(disk, { recursive: true });
});

test.runIf(isMounted)('a full disk is called that, and with room again all records are there', async () => {
  const options = { dataDir: disk, backendDir: join(import.meta.dirname, 'backend') };
  const server = await startTestServer(options);

  const { bavail, bsize } = statfsSync(disk);
  // Leaves 1 MiB free, too little for the photo of 2 MiB below.
  writeFileSync(join(disk, 'others'), Buffer.alloc(bavail * bsize - 2 ** 20));
  await server.database.query("insert into storage.buckets (id, name) values ('photos', 'photos')");
  const client = connectClient(server, { key: server.serviceKey });
  const { error } = await client.storage.from('photos').upload('roof.jpg', Buffer.alloc(2 ** 21));
  expect(describeError(error)).toBe(NO_ROOM);
  rmSync(join(disk, 'others'));

  await server.database.query('create table lines (text text)');
  const write = () =>
    server.database.query('insert into lines select repeat(md5(random()::text), 30) from generate_series(1, 2000)');
  // Counts only the inserts that succeeded; the first refused one ends the loop. Each adds 2000
  // rows of 960 characters, so three successes would mean 6000 rows after the restart.
  let written = 0;
  for (; await write().then(Boolean, () => false); written++);
  const refused = await client.from('announcements').insert({ id: 1, text: randomBytes(2 ** 21).toString('hex') });
  expect(describeError(refused.error)).toBe(NO_ROOM);
  await server.close();
  await expect(startTestServer(options)).rejects.toThrow('the disk is full');

  // A remount raises the limit and keeps the files.
  run('mount', '-o', 'remount,size=400m', disk);
  const again = await startTestServer(options);
  expect((await again.database.query<{ count: number }>('select count(*) from lines', [])).rows).toEqual([
    { count: written * 2000 },
  ]);
  await again.close();
});
