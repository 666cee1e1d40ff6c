import { existsSync, readdirSync, readFileSync } from 'node:fs';
import { join } from 'node:path';
import type { Plugin } from 'vite';

interface LockedPackage {
  version: string;
  license?: string;
  dev?: boolean;
}

/**
 * The notices of all fonts and libraries that the application depends on travel with its pages. The builder's own list
 * would miss what comes through style sheets and workers.
 */
export function licenseNotices(): Plugin {
  return {
    name: 'license-notices',
    generateBundle() {
      const packages: Record<string, LockedPackage> = JSON.parse(readFileSync('package-lock.json', 'utf8')).packages;
      const notices = Object.entries(packages)
        .filter(([folder, { dev }]) => folder && !dev && existsSync(folder))
        .map(([folder, locked]) => noticeOf(folder, locked));
      this.emitFile({ type: 'asset', fileName: 'licenses.txt', source: notices.join('\n\n') });
    },
  };
}

function noticeOf(folder: string, { version, license = '' }: LockedPackage): string {
  const texts = readdirSync(folder, { withFileTypes: true })
    .filter((entry) => entry.isFile() && /^(licen[cs]e|notice|copying)/i.test(entry.name))
    .map(({ name }) => readFileSync(join(folder, name), 'utf8').trim());
  return [`## ${folder.split('node_modules/').pop()} ${version} ${license}`, ...texts].join('\n\n');
}
