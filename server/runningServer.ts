import { existsSync, readFileSync, writeFileSync } from 'node:fs';
import { connect } from 'node:net';
import { join } from 'node:path';
import type { ServerContext } from './context.ts';

/** Names as the platform's own tool prints them. */
export interface ServerFacts {
  APP_URL: string;
  API_URL: string;
  ANON_KEY: string;
  SERVICE_ROLE_KEY: string;
  MAIL_URL: string;
}

interface Entry {
  pid: number;
  url: string;
  facts: ServerFacts;
}

function fileIn(dataDir: string): string {
  return join(dataDir, 'server.json');
}

function readEntry(dataDir: string): Entry | undefined {
  const file = fileIn(dataDir);
  return existsSync(file) ? JSON.parse(readFileSync(file, 'utf8')) : undefined;
}

/** What the server of this folder last said about itself. */
export function readFacts(dataDir: string): ServerFacts | undefined {
  return readEntry(dataDir)?.facts;
}

export function writeFacts({ settings, secrets, url, appOrigin }: ServerContext): ServerFacts {
  const facts = {
    APP_URL: appOrigin,
    API_URL: url,
    ANON_KEY: secrets.anonKey,
    SERVICE_ROLE_KEY: secrets.serviceKey,
    MAIL_URL: `${url}/mail`,
  };
  const entry: Entry = { pid: process.pid, url, facts };
  writeFileSync(fileIn(settings.dataDir), JSON.stringify(entry, null, 2), { mode: 0o600 });
  return facts;
}

/** Two servers in one folder would destroy the database. A server that was killed leaves its entry, but not its port. */
export async function refuseSecondServer(dataDir: string): Promise<void> {
  const entry = readEntry(dataDir);
  if (entry && isAlive(entry.pid) && (await answers(entry.url))) {
    throw new Error(`${entry.url} works in ${dataDir} already. Stop that server, or name another folder in DATA_DIR.`);
  }
}

export function isAlive(pid: number): boolean {
  if (pid === process.pid) return false;
  try {
    process.kill(pid, 0);
    return true;
  } catch (error) {
    return (error as NodeJS.ErrnoException).code === 'EPERM';
  }
}

function answers(url: string): Promise<boolean> {
  return new Promise((resolve) => {
    const socket = connect(Number(new URL(url).port), 'localhost');
    socket.once('connect', () => resolve(true)).once('error', () => resolve(false));
    socket.once('connect', () => socket.destroy());
  });
}
