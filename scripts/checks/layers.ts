import { dirname, join } from 'node:path';
import { isTestCode, type Sources } from './sources.ts';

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

/** Runs inside an edge function as well, so nothing that it reaches may draw, load or store. */
const RUNS_ON_THE_SERVER = 'assistant/engine';
const BROWSER_PACKAGE = /^(react|react-dom|@supabase|@capacitor|idb|idb-keyval|lucide-react)(\/|$)/;

const IMPORT = /(?:\bfrom|\bimport)\s*\(?\s*'([^']+)'/g;
const TYPE_IMPORT = /^(?:import|export) type [^;]+;/gm;

export function findLayerFaults(sources: Sources): string[] {
  return [...sources.keys()].flatMap((path) => {
    const here = layerOf(path);
    if (!here) return [`${path}: stands in no known folder`];
    const faults = importsOf(path, sources.get(path)!).flatMap((target) => {
      const there = layerOf(target);
      const isHigher = there && LAYERS.indexOf(there) > LAYERS.indexOf(here);
      return isHigher ? [`${path}: ${here} may not import from ${there} (${target})`] : [];
    });
    const chain = here === RUNS_ON_THE_SERVER && !isTestCode(path) && findBrowserImport(path, sources);
    return chain ? [...faults, `${path}: the engine reaches browser code by ${chain.join(' → ')}`] : faults;
  });
}

/** The chain of imports that ends at a component or a browser's package; types alone load nothing. */
function findBrowserImport(path: string, sources: Sources, seen = new Set<string>()): string[] | undefined {
  for (const target of importsOf(path, sources.get(path)?.replace(TYPE_IMPORT, '') ?? '')) {
    if (target.endsWith('.tsx') || BROWSER_PACKAGE.test(target)) return [target];
    if (seen.has(target)) continue;
    seen.add(target);
    const rest = findBrowserImport(target, sources, seen);
    if (rest) return [target, ...rest];
  }
  return undefined;
}

/** Files by their path, packages by their name. */
function importsOf(path: string, source: string): string[] {
  return [...source.matchAll(IMPORT)].map(([, target]) =>
    target.startsWith('.') ? join(dirname(path), target) : target,
  );
}

function layerOf(path: string): string | undefined {
  return LAYERS.find((layer) => path.startsWith(`src/${layer}/`));
}
