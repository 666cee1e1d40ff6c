import { createHash } from 'node:crypto';
import { readdirSync, readFileSync } from 'node:fs';
import { join, resolve } from 'node:path';
import { build, type Plugin } from 'vite';

/** What the application needs for a start without a network, its typefaces in the two alphabets of its texts. */
const KEPT =
  /^(index\.html|manifest\.webmanifest|favicon\.ico|icons\/.+|sounds\/.+\.wav|assets\/.+\.(js|css)|assets\/.+-(latin|cyrillic)-wght-.+\.woff2)$/;

/** Builds the service worker after the application, since it has to name that one's files. */
export function serviceWorkerBuild(): Plugin {
  let outDir = '';
  return {
    name: 'service-worker',
    apply: 'build',
    configResolved(config) {
      outDir = resolve(config.root, config.build.outDir);
    },
    async writeBundle() {
      await build({
        configFile: false,
        logLevel: 'warn',
        define: { APPLICATION_FILES: JSON.stringify(listFiles(outDir)), 'process.env.NODE_ENV': '"production"' },
        build: {
          outDir,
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

function listFiles(folder: string): { url: string; revision: string | null }[] {
  return readdirSync(folder, { recursive: true, encoding: 'utf8' })
    .map((name) => name.replaceAll('\\', '/'))
    .filter((name) => KEPT.test(name))
    .map((name) => ({ url: `/${name}`, revision: name.startsWith('assets/') ? null : revisionOf(join(folder, name)) }));
}

function revisionOf(file: string): string {
  return createHash('sha256').update(readFileSync(file)).digest('hex').slice(0, 12);
}
