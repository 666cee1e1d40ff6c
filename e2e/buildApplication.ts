import { execFileSync } from 'node:child_process';
import { existsSync, mkdirSync, readdirSync, renameSync, rmSync, statSync } from 'node:fs';
import { join, resolve } from 'node:path';

const SOURCES = ['index.html', 'vite.config.ts', 'package-lock.json', 'src', 'public'];
const BUILDS = resolve('.cache/builds');
const HOUR = 3_600_000;

/**
 * Builds the application as it stands now, once for all tests that run on the same sources, and gives its folder. It is
 * not `dist`, which somebody may be using.
 */
export function buildApplication(): string {
  const folder = join(BUILDS, String(Math.max(...SOURCES.map(newestIn))));
  if (existsSync(folder)) return folder;
  mkdirSync(BUILDS, { recursive: true });
  removeOldBuilds();
  const unfinished = `${folder}.${process.pid}`;
  // In a process of its own: in this one everything would be built for testing.
  execFileSync(
    process.execPath,
    ['node_modules/vite/bin/vite.js', 'build', '--logLevel', 'warn', '--outDir', unfinished, '--emptyOutDir'],
    { stdio: 'inherit', env: { ...process.env, NODE_ENV: 'production' } },
  );
  // Another test may have been faster.
  if (existsSync(folder)) rmSync(unfinished, { recursive: true });
  else renameSync(unfinished, folder);
  return folder;
}

function newestIn(source: string): number {
  const names = statSync(source).isDirectory() ? readdirSync(source, { recursive: true, encoding: 'utf8' }) : [''];
  return names.reduce((newest, name) => Math.max(newest, timeOf(join(source, name))), 0);
}

function timeOf(path: string): number {
  return Math.round(statSync(path, { throwIfNoEntry: false })?.mtimeMs ?? 0);
}

function removeOldBuilds(): void {
  for (const name of readdirSync(BUILDS)) {
    if (timeOf(join(BUILDS, name)) < Date.now() - HOUR) rmSync(join(BUILDS, name), { recursive: true, force: true });
  }
}
