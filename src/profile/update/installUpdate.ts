import { registerPlugin } from '@capacitor/core';
import { isIosShell } from '../../core/native/platform.ts';
import { isValidUpdateLink } from './updateManifest.ts';

export interface InstallAnswer {
  /** The phone must first allow this application to install others. */
  needsInstallPermission?: boolean;
}

/** The Android shell's own plugin: loads the package and hands it to the system. */
interface ApkUpdatePlugin {
  installFromUrl(options: { url: string }): Promise<InstallAnswer>;
}

const ApkUpdate = registerPlugin<ApkUpdatePlugin>('ApkUpdate', {
  web: {
    async installFromUrl({ url }: { url: string }): Promise<InstallAnswer> {
      window.open(url, '_blank', 'noopener');
      return {};
    },
  },
});

export async function installUpdate(url: string): Promise<InstallAnswer> {
  if (!isValidUpdateLink(url)) throw new Error('Некорректная ссылка на обновление');
  if (isIosShell()) throw new Error('Обновление ставится на Android. Скачайте новую сборку.');
  return ApkUpdate.installFromUrl({ url });
}
