import { rmSync, writeFileSync } from 'node:fs';

/** The embedded Postgres begins with new segments of its log, of 16 MB each. */
const NEEDED_MB = 64;
/** What Postgres answers then. */
export const DISK_FULL = '53100';
const NO_ROOM = ['ENOSPC', 'EDQUOT'];

/**
 * Why nothing can be written beside the database, if so: the embedded Postgres fails then without saying why. A quota
 * shows itself only to somebody who writes.
 */
export function findNoRoom(folder: string): string | undefined {
  const attempt = `${folder}.room`;
  try {
    writeFileSync(attempt, Buffer.alloc(NEEDED_MB * 2 ** 20));
    return undefined;
  } catch (error) {
    const { code = '', message } = error as NodeJS.ErrnoException;
    if (!NO_ROOM.includes(code)) return message;
    return `the disk is full. Make room for at least ${NEEDED_MB} MB and start again: all records are still there`;
  } finally {
    rmSync(attempt, { force: true });
  }
}
