/*
 * Runs the installed Deno over each function that has an `index.ts`: first its type check, then a
 * comparison of the packages it imports with its import map. All runs share one temporary folder
 * whose `deno.json` is overwritten each time, so they must follow one another.
 */
import { execFile } from 'node:child_process';
import { existsSync, mkdtempSync, readdirSync, readFileSync, rmSync, symlinkSync, writeFileSync } from 'node:fs';
import { tmpdir } from 'node:os';
import { join, resolve } from 'node:path';
import { promisify } from 'node:util';
import { afterAll, expect, test } from 'vitest';

const FUNCTIONS = import.meta.dirname;
const names = readdirSync(FUNCTIONS).filter((name) => existsSync(join(FUNCTIONS, name, 'index.ts')));

// Deno looks for installed packages beside its settings. With copies of those here, it needs no network.
const folder = mkdtempSync(join(tmpdir(), 'duroz-deno-'));
// Resolved from the working directory, as is the path of the binary below, so the tests must start
// where `node_modules` lies.
symlinkSync(resolve('node_modules'), join(folder, 'node_modules'));
// This removes the link, not the packages behind it.
afterAll(() => rmSync(folder, { recursive: true }));

async function deno(command: string[], settings: string, file: string): Promise<string> {
  // The settings now lie elsewhere, so paths to the parent folder are made absolute:
  // `"../_shared/` becomes `"<FUNCTIONS>/_shared/`.
  writeFileSync(join(folder, 'deno.json'), settings.replaceAll('"../', `"${FUNCTIONS}/`));
  const options = ['--no-lock', '--node-modules-dir=manual', '--config', join(folder, 'deno.json')];
  // A failing command rejects, and that fails the test. The larger buffer is for the module list,
  // which can outgrow the default of 1 MB.
  const { stdout } = await promisify(execFile)('node_modules/.bin/deno', [...command, ...options, file], {
    env: { ...process.env, NO_COLOR: '1', DENO_NO_UPDATE_CHECK: '1', DENO_DIR: join(folder, 'cache') },
    maxBuffer: 64 * 2 ** 20,
  });
  return stdout;
}

interface Module {
  specifier: string;
  dependencies?: { specifier: string }[];
}

/** The packages that our own files ask for. */
function packagesOf(modules: Module[]): string[] {
  // What installed packages import among themselves need not stand in our import map.
  const own = modules.filter(({ specifier }) => !specifier.includes('/node_modules/'));
  const asked = own.flatMap(({ dependencies = [] }) => dependencies.map(({ specifier }) => specifier));
  return [...new Set(asked)].filter((specifier) => !/^(\.|node:)/.test(specifier));
}

test.each(names)('%s passes the check of Deno and names all its packages', async (name) => {
  const settings = readFileSync(join(FUNCTIONS, name, 'deno.json'), 'utf8');
  const file = join(FUNCTIONS, name, 'index.ts');
  await deno(['check'], settings, file);
  // Here Deno finds whatever is installed; on the platform only what the import map names.
  const { modules } = JSON.parse(await deno(['info', '--json'], settings, file));
  // The map may name more than is used, but not less.
  expect(Object.keys(JSON.parse(settings).imports)).toEqual(expect.arrayContaining(packagesOf(modules)));
  // Keeps the line above from passing on an empty list.
  expect(packagesOf(modules)).toContain('@supabase/supabase-js');
});
