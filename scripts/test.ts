import { spawn } from 'node:child_process';
import { once } from 'node:events';
import { existsSync, readFileSync, rmSync } from 'node:fs';
import { relative } from 'node:path';
import { findBrowser, findProgram } from '../e2e/findBrowser.ts';
import { buildPages } from '../server/pages/buildPages.ts';
import { readSettings } from '../server/settings.ts';
import { findPostgres } from '../server/testing/ordinaryPostgres.ts';
import { migratedCopy } from '../server/testing/testServer.ts';

/** Where vitest leaves its results for us, beside what it prints. */
const RESULTS = '.cache/results.json';
const TO_RESULTS = `--reporter=default --reporter=json --outputFile=${RESULTS}`;

// `npm test`: everything that must hold.
const CHECKS = 'Types, format, import order, translations';
/** One run for all keeps the cores busy to the end: the rules come last and fill in small pieces what the journeys leave. */
const TESTS = 'The backend, components, journeys in a browser and rules';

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

interface FileResult {
  name: string;
  status: string;
  assertionResults: { fullName: string; status: string }[];
}

/** A file that could not be read has no tests to name. */
function failedTests(): string[] {
  if (!existsSync(RESULTS)) return [];
  const { testResults } = JSON.parse(readFileSync(RESULTS, 'utf8')) as { testResults: FileResult[] };
  return testResults
    .filter(({ status }) => status === 'failed')
    .flatMap(({ name, assertionResults }) => {
      const tests = assertionResults.filter(({ status }) => status === 'failed');
      return (tests.length > 0 ? tests : [{ fullName: 'the whole file' }]).map(
        ({ fullName }) => `${relative('.', name)}: ${fullName}`,
      );
    });
}

const failed: string[] = [];

/** Gives what the command printed, unless it went straight to the terminal. */
async function run(what: string, command: string, output: 'inherit' | 'pipe'): Promise<string> {
  const started = Date.now();
  const program = spawn(command, { stdio: ['inherit', output, output], shell: true });
  const printed: Buffer[] = [];
  for (const stream of [program.stdout, program.stderr]) stream?.on('data', (part: Buffer) => printed.push(part));
  const [status] = await once(program, 'close');
  console.log(`\n${status === 0 ? 'Passed' : 'FAILED'} in ${Math.round((Date.now() - started) / 1000)} s: ${what}\n`);
  if (status !== 0) failed.push(what);
  return Buffer.concat(printed).toString();
}

const checks = run(CHECKS, 'npm run -s check', 'pipe');
// Many test files need these at their start. Whichever can't be made fails there, with its reason.
await Promise.allSettled([buildPages(), migratedCopy(readSettings({}).backendDir)]);
rmSync(RESULTS, { force: true });
await run(TESTS, `vitest run ${TO_RESULTS}`, 'inherit');
// In the midst of the tests' lines nobody would find what the checks say.
const found = await checks;

if (failed.length > 0) {
  if (failed.includes(CHECKS)) console.error(found);
  console.error(`\nFailed:\n${[...failed, ...failedTests()].join('\n')}`);
  process.exitCode = 1;
}
