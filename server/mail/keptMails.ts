import { randomUUID } from 'node:crypto';
import { existsSync, mkdirSync, readdirSync, readFileSync, rmSync } from 'node:fs';
import { join } from 'node:path';
import { writeWhole } from '../writeWhole.ts';
import type { Mail } from './outbox.ts';

export interface KeptMail extends Mail {
  id: string;
  sentAt: string;
}

const KEPT_AT_MOST = 100;

function folderOf(dataDir: string): string {
  return join(dataDir, 'mails');
}

/** Names begin with the time, so that their order is the order of the mails. */
function namesIn(folder: string): string[] {
  return existsSync(folder)
    ? readdirSync(folder)
        .filter((name) => name.endsWith('.json'))
        .sort()
    : [];
}

/** Stands in for a mail server: the mail can be read on the mail page. */
export function keepMail(dataDir: string, mail: Mail): void {
  const folder = folderOf(dataDir);
  mkdirSync(folder, { recursive: true, mode: 0o700 });
  const sentAt = new Date().toISOString();
  const id = `${sentAt.replace(/\D/g, '')}-${randomUUID()}`;
  writeWhole(join(folder, `${id}.json`), JSON.stringify({ id, sentAt, ...mail }));
  for (const name of namesIn(folder).slice(0, -KEPT_AT_MOST)) rmSync(join(folder, name), { force: true });
}

/** The newest first. */
export function readMails(dataDir: string): KeptMail[] {
  const folder = folderOf(dataDir);
  return namesIn(folder)
    .reverse()
    .flatMap((name) => readMail(join(folder, name)));
}

/** Earlier versions left half a mail behind when the disk was full. */
function readMail(file: string): KeptMail[] {
  try {
    return [JSON.parse(readFileSync(file, 'utf8'))];
  } catch {
    return [];
  }
}
