/*
 * Finds out whether a newer build than the running one has been published. The local version is
 * settled first, then the manifest is fetched and compared with it by build code. Each outcome
 * becomes a status, failures included, and the local code and name are added to it, so callers can
 * show the installed version even when the server is out of reach.
 */
import { APP_BUILD_CODE, APP_VERSION } from '../../core/appIdentity.ts';
import { AppPlugin } from '../../core/native/appPlugin.ts';
import { isNativeShell } from '../../core/native/platform.ts';
import { isNewerBuild, parseUpdateManifest, type UpdateManifest, updateManifestUrl } from './updateManifest.ts';

/**
 * Checking the status narrows the type: remote can be read only after "available" or "current".
 */
type Answer =
  | { status: 'available' | 'current'; remote: UpdateManifest }
  | { status: 'missing' }
  /** `message` is Russian, for whoever shows it. */
  | { status: 'error'; message: string };

export type UpdateCheckResult = Answer & { localCode: number; localName: string };

const PATIENCE_MS = 15_000;

/** Compares the running build with the published one. Never throws. */
export async function checkForUpdate(): Promise<UpdateCheckResult> {
  const local = await getLocalVersion();
  // Catches what askForRelease throws: a lost connection, the timeout, or a body that is no JSON.
  const answer = await askForRelease(local.code).catch(
    (): Answer => ({ status: 'error', message: 'Нет связи с сервером' }),
  );
  return { ...answer, localCode: local.code, localName: local.name };
}

/** The web build stands in where the phone's shell can't name its own. */
async function getLocalVersion(): Promise<{ code: number; name: string }> {
  const web = { code: APP_BUILD_CODE, name: APP_VERSION };
  if (!isNativeShell()) return web;
  try {
    const { build, version } = await AppPlugin.getInfo();
    // The shell names its build as text: "61" gives 61. Text without a leading number gives NaN,
    // and since NaN > 0 is false, the web values are used.
    const code = Number.parseInt(build, 10);
    return code > 0 ? { code, name: version || APP_VERSION } : web;
  } catch {
    return web;
  }
}

async function askForRelease(localCode: number): Promise<Answer> {
  // The changing timestamp makes each address a new one, which also gets past caches that ignore
  // the headers.
  const response = await fetch(`${updateManifestUrl()}?_=${Date.now()}`, {
    // No cache on the way may answer for the server.
    cache: 'no-store',
    headers: { 'Cache-Control': 'no-cache', Pragma: 'no-cache' },
    signal: AbortSignal.timeout(PATIENCE_MS),
  });
  // Both codes are taken to mean that no manifest has been published, which is reported apart from
  // a failure.
  if (response.status === 404 || response.status === 400) return { status: 'missing' };
  if (!response.ok) return { status: 'error', message: 'Не удалось проверить обновление' };
  const remote = parseUpdateManifest(await response.json());
  if (!remote) return { status: 'error', message: 'Манифест обновления повреждён' };
  // "current" also covers a published build lower than the running one: remote 59 against local 60
  // offers nothing.
  return { status: isNewerBuild(remote.versionCode, localCode) ? 'available' : 'current', remote };
}
