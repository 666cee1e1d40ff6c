import { readFileSync } from 'node:fs';
import { join } from 'node:path';

/** Adds that many spaces to a new database, within a transaction. */
export const fillSpaces = (spaces: number): string =>
  `set local bench.spaces = ${spaces}; ${readFileSync(join(import.meta.dirname, 'spaces.sql'), 'utf8')}`;
