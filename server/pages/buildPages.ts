import { spawn } from 'node:child_process';
import { createHash } from 'node:crypto';
import { once } from 'node:events';
import {
  existsSync,
  mkdirSync,
  readdirSync,
  readFileSync,
  renameSync,
  rmSync,
  statSync,
  utimesSync,
  writeFileSync,
} from 'node:fs';
import { join, resolve } from 'node:path';
import { setTimeout as wait } from 'node:timers/promises';
import { isAlive } from '../runningServer.ts';

const SOURCES = [
  'index.html',
  'package-lock.json',
  'vite.config.ts',
  'scripts/contentPolicy.ts',
  'scripts/licenseNotices.ts',
  'scripts/serviceWorkerBuild.ts',
  'server/pages/inlineScripts.ts',
  'src',
  'public',
];
const BUILDS = resolve('.cache/builds');
/** Names the process that builds at the moment. */
const TURN = join(BUILDS, 'turn');
const HOUR = 3_600_000;

/**
 * Builds the application as it stands now and gives the folder. Each version is built once, for the server and all
 * tests: who asks for it in the meantime waits.
 */
export async function buildPages(): Promise<string> {
  const folder = join(BUILDS, fingerprint());
  mkdirSync(BUILDS, { recursive: true });
  if (!existsSync(folder)) {
    await takeTurn();
    try {
      if (!existsSync(folder)) await build(folder);
    } finally {
      rmSync(TURN, { force: true });
    }
  }
  // What was used lately is not cleared away.
  utimesSync(folder, new Date(), new Date());
  return folder;
}

async function build(folder: string): Promise<void> {
  console.log('Building the application…');
  removeOldBuilds();
  const unfinished = `${folder}.unfinished`;
  // A process of its own gives the memory back, and knows nothing of a test around it.
  const vite = spawn(
    process.execPath,
    [
      'node_modules/vite/bin/vite.js',
      'build',
      '--bypass-lock',
      ...['--logLevel', 'warn', '--outDir', unfinished, '--emptyOutDir'],
    ],
    { stdio: 'inherit', env: { ...process.env, NODE_ENV: 'production' } },
  );
  const [status] = await once(vite, 'exit');
  if (status !== 0) throw new Error('The application cannot be built; the reason stands above.');
  renameSync(unfinished, folder);
}

/** A process that was killed in its turn is not waited for. */
async function takeTurn(): Promise<void> {
  for (;;) {
    try {
      return writeFileSync(TURN, String(process.pid), { flag: 'wx' });
    } catch (error) {
      if ((error as NodeJS.ErrnoException).code !== 'EEXIST') throw error;
    }
    const builder = whoseTurn();
    if (builder && !isAlive(builder)) rmSync(TURN, { force: true });
    else await wait(200);
  }
}

/** Nobody's when it ends just now: its file goes at any moment. */
function whoseTurn(): number | undefined {
  try {
    return Number(readFileSync(TURN, 'utf8'));
  } catch (error) {
    if ((error as NodeJS.ErrnoException).code !== 'ENOENT') throw error;
  }
}

/** The same for the same sources and settings. All settings are public: the build puts them into the pages. */
function fingerprint(): string {
  const hash = createHash('sha256');
  for (const path of SOURCES.flatMap(filesIn)) hash.update(path).update(readFileSync(path));
  const settings = Object.entries(process.env).filter(([name, value]) => name.startsWith('VITE_') && value);
  return hash.update(JSON.stringify(settings.sort())).digest('hex').slice(0, 16);
}

function filesIn(source: string): string[] {
  if (statSync(source).isFile()) return [source];
  const files = readdirSync(source, { recursive: true, withFileTypes: true }).filter((entry) => entry.isFile());
  return files
    .map(({ parentPath, name }) => join(parentPath, name))
    .filter((path) => !/\.test\.tsx?$/.test(path))
    .sort();
}

/** Everything that has not been used for an hour. */
function removeOldBuilds(): void {
  for (const name of readdirSync(BUILDS)) {
    const path = join(BUILDS, name);
    if (path !== TURN && statSync(path).mtimeMs < Date.now() - HOUR) rmSync(path, { recursive: true, force: true });
  }
}
