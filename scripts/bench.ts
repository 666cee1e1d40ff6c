import { spawnSync } from 'node:child_process';
import { readdirSync } from 'node:fs';
import { join } from 'node:path';

/**
 * `npm run bench` measures all subjects, `npm run bench server` one. A subject is a file in scripts/bench/ that measures
 * when it is loaded, or exports functions that do and answer false when something is slower than it may be.
 */
const folder = join(import.meta.dirname, 'bench');
const subjects = readdirSync(folder).flatMap((name) => name.match(/^(\w+)\.ts$/)?.[1] ?? []);
const [asked] = process.argv.slice(2);

if (asked) {
  if (!subjects.includes(asked)) throw new Error(`Measured are: ${subjects.join(', ')}`);
  const exported = Object.values(await import(join(folder, `${asked}.ts`)));
  for (const measure of exported.filter((value) => typeof value === 'function')) {
    if ((await measure()) === false) process.exitCode = 1;
  }
} else {
  // Each in a process of its own: what one leaves in memory must not slow down the next.
  for (const subject of subjects) {
    console.log(`\n${subject}`);
    const { status } = spawnSync(process.execPath, [...process.execArgv, import.meta.filename, subject], {
      stdio: 'inherit',
    });
    if (status !== 0) process.exitCode = 1;
  }
}
