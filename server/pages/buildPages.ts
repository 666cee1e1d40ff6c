import { existsSync, readdirSync, statSync } from 'node:fs';
import { join } from 'node:path';

const SOURCES = ['index.html', 'package-lock.json', 'vite.config.ts', 'src', 'public'];

/** Builds the application when it was never built, or was changed since. */
export async function buildPages(pagesDir: string): Promise<void> {
  const built = timeOf(join(pagesDir, 'index.html'));
  if (built > 0 && SOURCES.every((source) => newestIn(source) <= built)) return;
  console.log('Building the application…');
  const { build } = await import('vite');
  await build({ logLevel: 'warn' });
}

function timeOf(path: string): number {
  return statSync(path, { throwIfNoEntry: false })?.mtimeMs ?? 0;
}

function newestIn(source: string): number {
  if (!existsSync(source) || !statSync(source).isDirectory()) return timeOf(source);
  const names = readdirSync(source, { recursive: true, encoding: 'utf8' });
  return names.reduce((newest, name) => Math.max(newest, timeOf(join(source, name))), 0);
}
