import { createHash } from 'node:crypto';
import { readdirSync, readFileSync } from 'node:fs';
import { join, resolve } from 'node:path';
import { type BuildEnvironmentOptions, build, type Plugin, type Rolldown } from 'vite';

/** What the application needs for a start without a network, its typefaces in the two alphabets of its texts. */
const KEPT =
  /^(index\.html|manifest\.webmanifest|favicon\.ico|icons\/.+|sounds\/.+\.wav|assets\/.+\.(js|css)|assets\/(onestJoined|unbounded-(latin|cyrillic)-wght)-.+\.woff2)$/;

/** The readers of PDF, Word and Excel files are large, and needed only for an upload, which needs the network. */
const READERS = /^assets\/(pdfText|pdf\.worker|docxWorker|spreadsheetWorker)-/;

const WRITERS = '/src/reports/export/writers.ts';

/** Builds the service worker after the application, since it has to name that one's files. */
export function serviceWorkerBuild(): Plugin {
  let outDir = '';
  let target: BuildEnvironmentOptions['target'];
  return {
    name: 'service-worker',
    apply: 'build',
    configResolved(config) {
      outDir = resolve(config.root, config.build.outDir);
      target = config.build.target;
    },
    async writeBundle(_, bundle) {
      const unused = findUnusedScripts(bundle, this);
      await build({
        configFile: false,
        logLevel: 'warn',
        define: {
          APPLICATION_FILES: JSON.stringify(listFiles(outDir).filter(({ url }) => !unused.has(url))),
          'process.env.NODE_ENV': '"production"',
        },
        build: {
          outDir,
          target,
          emptyOutDir: false,
          copyPublicDir: false,
          lib: {
            entry: 'src/push/worker/serviceWorker.ts',
            formats: ['iife'],
            name: 'worker',
            fileName: () => 'sw.js',
          },
        },
      });
    },
  };
}

/**
 * Scripts with which the page would write documents. It leaves that to a worker, which brings its own copies of the same
 * large libraries.
 */
function findUnusedScripts(bundle: Rolldown.OutputBundle, modules: Rolldown.PluginContext): Set<string> {
  const used = new Set([...modules.getModuleIds()].filter((id) => modules.getModuleInfo(id)?.isEntry));
  // Grows while it is walked.
  for (const id of used) {
    const { importedIds = [], dynamicallyImportedIds = [] } = modules.getModuleInfo(id) ?? {};
    for (const imported of importedIds) used.add(imported);
    if (!id.endsWith(WRITERS)) for (const imported of dynamicallyImportedIds) used.add(imported);
  }
  // The builder's own modules are unknown to it; every script may need those.
  const isUnused = (id: string) => modules.getModuleInfo(id) !== null && !used.has(id);
  const unused = Object.values(bundle).filter(
    (file) => file.type === 'chunk' && file.moduleIds.length > 0 && file.moduleIds.every(isUnused),
  );
  return new Set(unused.map(({ fileName }) => `/${fileName}`));
}

function listFiles(folder: string): { url: string; revision: string | null }[] {
  return readdirSync(folder, { recursive: true, encoding: 'utf8' })
    .map((name) => name.replaceAll('\\', '/'))
    .filter((name) => KEPT.test(name) && !READERS.test(name))
    .map((name) => ({ url: `/${name}`, revision: name.startsWith('assets/') ? null : revisionOf(join(folder, name)) }));
}

function revisionOf(file: string): string {
  return createHash('sha256').update(readFileSync(file)).digest('hex').slice(0, 12);
}
