import { readSettings } from '../../core/backend/settings.ts';

/** What the backend publishes about the newest Android build. */
export interface UpdateManifest {
  versionCode: number;
  versionName: string;
  apkUrl: string;
  notes: string;
  publishedAt: string;
}

const RELEASES_PATH = '/storage/v1/object/public/app-releases/';

export function updateManifestUrl(): string {
  return `${backendUrl()}${RELEASES_PATH}latest.json`;
}

/** Packages are installed from the backend's own releases and from nowhere else. */
export function isValidUpdateLink(link: string): boolean {
  try {
    const { protocol, host, pathname } = new URL(link);
    return protocol === 'https:' && host === new URL(backendUrl()).host && pathname.startsWith(RELEASES_PATH);
  } catch {
    // No address at all. The phones that need the update most lack URL.canParse.
    return false;
  }
}

export function isNewerBuild(remote: number, local: number): boolean {
  return Number.isFinite(remote) && Number.isFinite(local) && remote > local;
}

/** Null for anything that is no complete manifest. Older ones call the version and the link otherwise. */
export function parseUpdateManifest(value: unknown): UpdateManifest | null {
  if (typeof value !== 'object' || value === null) return null;
  const fields = value as Record<string, unknown>;
  const versionCode = Number(fields.versionCode);
  const versionName = textOf(fields.versionName) || textOf(fields.version);
  const apkUrl = textOf(fields.apkUrl) || textOf(fields.url);
  if (!(Number.isFinite(versionCode) && versionCode >= 1) || !versionName || !isValidUpdateLink(apkUrl)) return null;
  const publishedAt = typeof fields.publishedAt === 'string' ? fields.publishedAt : '';
  return { versionCode, versionName, apkUrl, notes: textOf(fields.notes), publishedAt };
}

function textOf(value: unknown): string {
  return typeof value === 'string' ? value.trim() : '';
}

function backendUrl(): string {
  return readSettings().backendUrl.replace(/\/$/, '');
}
