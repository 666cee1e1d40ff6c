import { readdirSync, readFileSync } from 'node:fs';
import { dirname, join, relative, resolve } from 'node:path';

/** From the ground up: a folder imports only from itself and from folders above it in this list. */
const LAYERS = [
  'core',
  'ui',
  'reports',
  'assistant/engine',
  'messaging',
  'calls',
  'push',
  'assistant/chat',
  'onboarding',
  'work/tasks',
  'work/area',
  'profile',
  'shell',
];

/** Runs inside an edge function as well, so nothing below it may draw, load or store. */
const RUNS_ON_THE_SERVER = 'assistant/engine';
const BROWSER_ONLY = /from '(react|react-dom|motion|@supabase|idb|idb-keyval|lucide-react)/;

const root = resolve('src');
const IMPORT = /(?:from|import)\s*\(?\s*'(\.[^']+)'/g;

function layerOf(file: string): string | undefined {
  const path = relative(root, file);
  return LAYERS.find((layer) => path.startsWith(`${layer}/`));
}

function findFaults(file: string): string[] {
  const text = readFileSync(file, 'utf8');
  const here = layerOf(file);
  const name = relative('.', file);
  const faults: string[] = [];
  if (!here) faults.push(`${name}: stands in no known folder`);
  if (here === RUNS_ON_THE_SERVER && BROWSER_ONLY.test(text))
    faults.push(`${name}: the engine is free of browser code`);
  for (const [, target] of text.matchAll(IMPORT)) {
    const there = layerOf(resolve(dirname(file), target));
    if (here && there && LAYERS.indexOf(there) > LAYERS.indexOf(here)) {
      faults.push(`${name}: ${here} may not import from ${there} (${target})`);
    }
  }
  return faults;
}

const files = readdirSync(root, { recursive: true, encoding: 'utf8' })
  .filter((name) => /\.tsx?$/.test(name))
  .map((name) => join(root, name));
const faults = files.flatMap(findFaults);
for (const fault of faults) console.error(fault);
console.log(`Import order: ${files.length} files, ${faults.length} faults`);
process.exitCode = faults.length > 0 ? 1 : 0;
