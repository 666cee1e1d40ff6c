/*
 * Installs and runs a temporary Postgres from Debian's programs, for tests that need an ordinary
 * one. Starting it finds the newest programs, creates the data folder, picks a port, spawns the
 * server and returns once a query succeeds. Each caller then gets a new database on that one
 * server, and `close` stops the server before its folder is deleted.
 */
import { execFileSync, spawn } from 'node:child_process';
import { chownSync, existsSync, mkdtempSync, readdirSync, rmSync } from 'node:fs';
import { createServer } from 'node:net';
import { tmpdir } from 'node:os';
import { join } from 'node:path';
import { Client } from 'pg';

const DEBIAN_FOLDER = '/usr/lib/postgresql';

/** Its input closes when this process ends, however it ends: a test that is killed leaves no Postgres running. */
const UNTIL_WE_END = '"$@" & server=$!; cat; kill -INT $server; wait $server';

export interface OrdinaryPostgres {
  /** Address of a database of its own for each caller. */
  createDatabase(): Promise<string>;
  close(): Promise<void>;
}

/** Folder of the programs, or undefined when the package `postgresql` is missing. */
export function findPostgres(): string | undefined {
  if (!existsSync(DEBIAN_FOLDER)) return undefined;
  // Compared as numbers, since as text "9" would come before "15" in descending order.
  const versions = readdirSync(DEBIAN_FOLDER).sort((a, b) => Number(b) - Number(a));
  return versions
    .map((version) => join(DEBIAN_FOLDER, version, 'bin'))
    .find((bin) => existsSync(join(bin, 'postgres')));
}

/** A throw-away installation of Debian's Postgres, gone after `close`. */
export async function startOrdinaryPostgres(): Promise<OrdinaryPostgres> {
  const programs = findPostgres();
  if (!programs) throw new Error("Debian's package postgresql is missing: apt-get install postgresql");

  const account = accountForPostgres();
  const folder = mkdtempSync(join(tmpdir(), 'duroz-postgres-'));
  // `initdb` runs under the account `postgres` when the tests run as root, and could not write to
  // a folder that root owns.
  if (account.uid !== undefined) chownSync(folder, account.uid, account.gid as number);
  const data = join(folder, 'data');
  execFileSync(join(programs, 'initdb'), ['-D', data, '-U', 'postgres', '-A', 'trust', '-E', 'UTF8', '--no-sync'], {
    ...account,
    stdio: 'pipe',
    cwd: folder,
  });

  const port = await freePort();
  // The Unix socket goes into the same folder (`-k`), so the server needs no rights to a system
  // folder for it.
  const options = ['-D', data, '-p', String(port), '-h', '127.0.0.1', '-k', folder, '-c', 'max_connections=200'];
  // The second `sh` becomes `$0` of the script, so `"$@"` begins with the path of `postgres`.
  // Standard input has to be a pipe, because its end is the signal to stop.
  const server = spawn('sh', ['-c', UNTIL_WE_END, 'sh', join(programs, 'postgres'), ...options], {
    ...account,
    stdio: ['pipe', 'ignore', 'ignore'],
    cwd: folder,
  });
  // Listened for from the start: if the server exits early, `close` still finds the promise
  // resolved.
  const gone = new Promise((resolve) => server.once('exit', resolve));
  const address = (database: string) => `postgres://postgres@127.0.0.1:${port}/${database}`;
  await connectable(address('postgres'));

  let databases = 0;
  return {
    async createDatabase() {
      const name = `duroz_${++databases}`;
      await withClient(address('postgres'), (client) => client.query(`create database ${name}`));
      return address(name);
    },
    async close() {
      // Ends `cat` in the script, which then sends SIGINT, Postgres's fast shutdown: open
      // connections are cut instead of waited for.
      server.stdin.end();
      await gone;
      rmSync(folder, { recursive: true, force: true });
    },
  };
}

/** Postgres refuses to run as root. */
function accountForPostgres(): { uid?: number; gid?: number } {
  if (process.getuid?.() !== 0) return {};
  const id = (flag: string) => Number(execFileSync('id', [flag, 'postgres'], { encoding: 'utf8' }));
  return { uid: id('-u'), gid: id('-g') };
}

function freePort(): Promise<number> {
  return new Promise((resolve, reject) => {
    const probe = createServer();
    probe.once('error', reject);
    probe.listen(0, '127.0.0.1', () => {
      const address = probe.address();
      // Answers only after the probe has closed, as the port is taken until then.
      probe.close(() => resolve(typeof address === 'object' && address ? address.port : 0));
    });
  });
}

async function withClient(address: string, work: (client: Client) => Promise<unknown>): Promise<void> {
  const client = new Client({ connectionString: address });
  await client.connect();
  try {
    await work(client);
  } finally {
    await client.end();
  }
}

/**
 * Tries every 50 ms while Postgres is starting. After 20 seconds the next failure is thrown as it
 * is, so the caller sees the real reason.
 */
async function connectable(address: string): Promise<void> {
  const deadline = Date.now() + 20_000;
  for (;;) {
    try {
      return await withClient(address, (client) => client.query('select 1'));
    } catch (error) {
      if (Date.now() > deadline) throw error;
      await new Promise((resolve) => setTimeout(resolve, 50));
    }
  }
}
