import { existsSync, readFileSync } from 'node:fs';
import { join } from 'node:path';
import type { ServerContext } from './context.ts';
import { writeWhole } from './writeWhole.ts';

/** Names as the platform's own tool prints them. */
export interface ServerFacts {
  APP_URL: string;
  API_URL: string;
  ANON_KEY: string;
  SERVICE_ROLE_KEY: string;
  MAIL_URL: string;
}

function fileIn(dataDir: string): string {
  return join(dataDir, 'server.json');
}

/** What the server of this folder last said about itself. */
export function readFacts(dataDir: string): ServerFacts | undefined {
  const file = fileIn(dataDir);
  return existsSync(file) ? JSON.parse(readFileSync(file, 'utf8')).facts : undefined;
}

export function writeFacts({ settings, secrets, url, appOrigin }: ServerContext): ServerFacts {
  const facts = {
    APP_URL: appOrigin,
    API_URL: url,
    ANON_KEY: secrets.anonKey,
    SERVICE_ROLE_KEY: secrets.serviceKey,
    MAIL_URL: `${url}/mail/${secrets.mailKey}`,
  };
  writeWhole(fileIn(settings.dataDir), JSON.stringify({ pid: process.pid, facts }, null, 2));
  return facts;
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
