import { existsSync, readdirSync, readFileSync, statSync, utimesSync, writeFileSync } from 'node:fs';
import { join } from 'node:path';

const SOURCES = ['index.html', 'package-lock.json', 'vite.config.ts', 'src', 'public'];

/** Builds the application when it was never built, was changed since, or was built for another backend. */
export async function buildPages(pagesDir: string): Promise<void> {
  const note = join(pagesDir, 'built-with.json');
  const settings = JSON.stringify(buildSettings());
  const builtWith = existsSync(note) ? readFileSync(note, 'utf8') : undefined;
  if (builtWith === settings && SOURCES.every((source) => newestIn(source) <= timeOf(note))) return;

  console.log('Building the application…');
  const started = new Date();
  const { build } = await import('vite');
  await build({ logLevel: 'warn' });
  writeFileSync(note, settings);
  // What was changed during the build may have come too late for it.
  utimesSync(note, started, started);
}

/** All of them are public: the build puts them into the pages. */
function buildSettings(): Record<string, string | undefined> {
  return Object.fromEntries(
    Object.entries(process.env)
      .filter(([name]) => name.startsWith('VITE_'))
      .sort(),
  );
}

function timeOf(path: string): number {
  return statSync(path, { throwIfNoEntry: false })?.mtimeMs ?? 0;
}

function newestIn(source: string): number {
  if (!existsSync(source) || !statSync(source).isDirectory()) return timeOf(source);
  const names = readdirSync(source, { recursive: true, encoding: 'utf8' });
  return names.reduce((newest, name) => Math.max(newest, timeOf(join(source, name))), 0);
}
