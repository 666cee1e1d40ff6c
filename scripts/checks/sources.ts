/*
 * Loads each `.ts` and `.tsx` file under `src` into one map, tests included. Paths are relative,
 * so the process must start in the project's root.
 */
import { readdirSync, readFileSync } from 'node:fs';
import { join } from 'node:path';

/** Source texts by their path from the project's root. */
export type Sources = ReadonlyMap<string, string>;

export function readSources(): Sources {
  const paths = readdirSync('src', { recursive: true, encoding: 'utf8' })
    .filter((name) => /\.tsx?$/.test(name))
    .map((name) => join('src', name));
  return new Map(paths.map((path) => [path, readFileSync(path, 'utf8')]));
}

export const isTestCode = (path: string): boolean => /\.test\.tsx?$|\/testing\//.test(path);
