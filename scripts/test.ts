import { spawnSync } from 'node:child_process';
import { findBrowser, findProgram } from '../e2e/findBrowser.ts';
import { findPostgres } from '../server/testing/ordinaryPostgres.ts';

/** `npm test`: everything that must hold, in the order in which a fault shows soonest. */
const STEPS: [what: string, command: string][] = [
  ['Types, format, import order, translations', 'npm run -s check'],
  ['Rules, components and the backend', 'vitest run --project rules --project components --project backend'],
  ['Journeys in a browser', 'vitest run --project journeys'],
];

/** What npm cannot install, by the names of Debian's packages. */
const PROGRAMS: Record<string, () => unknown> = {
  chromium: findBrowser,
  postgresql: findPostgres,
  coturn: () => findProgram('turnserver'),
  'poppler-utils': () => findProgram('pdftotext'),
  'espeak-ng': () => findProgram('espeak-ng'),
};

function isMissing(find: () => unknown): boolean {
  try {
    return !find();
  } catch {
    return true;
  }
}

const missing = Object.keys(PROGRAMS).filter((name) => isMissing(PROGRAMS[name]));
if (missing.length > 0) {
  console.error(`The tests need programs of this system that are missing: sudo apt-get install ${missing.join(' ')}`);
  process.exit(1);
}

const failed: string[] = [];
for (const [what, command] of STEPS) {
  const started = Date.now();
  console.log(`\n${what}`);
  const { status } = spawnSync(command, { stdio: 'inherit', shell: true });
  console.log(`${status === 0 ? 'Passed' : 'FAILED'} in ${Math.round((Date.now() - started) / 1000)} s: ${what}`);
  if (status !== 0) failed.push(what);
}
if (failed.length > 0) {
  console.error(`\nFailed: ${failed.join('; ')}`);
  process.exitCode = 1;
}
