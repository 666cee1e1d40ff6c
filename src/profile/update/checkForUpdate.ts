import { APP_BUILD_CODE } from '../../core/appIdentity.ts';
import { AppPlugin } from '../../core/native/appPlugin.ts';
import { isNativeShell } from '../../core/native/platform.ts';
import { isNewerBuild, parseUpdateManifest, type UpdateManifest, updateManifestUrl } from './updateManifest.ts';

export type UpdateCheckResult =
  { status: 'available' | 'current'; remote: UpdateManifest } | { status: 'missing' | 'error' };

const PATIENCE_MS = 15_000;

/** Compares the running build with the published one. Never throws. */
export async function checkForUpdate(): Promise<UpdateCheckResult> {
  try {
    const response = await fetch(`${updateManifestUrl()}?_=${Date.now()}`, {
      // No cache on the way may answer for the server.
      cache: 'no-store',
      headers: { 'Cache-Control': 'no-cache', Pragma: 'no-cache' },
      signal: AbortSignal.timeout(PATIENCE_MS),
    });
    if (response.status === 404 || response.status === 400) return { status: 'missing' };
    const remote = response.ok && parseUpdateManifest(await response.json());
    if (!remote) return { status: 'error' };
    return { status: isNewerBuild(remote.versionCode, await getLocalBuild()) ? 'available' : 'current', remote };
  } catch {
    return { status: 'error' };
  }
}

/** The web build stands in where the phone's shell can't name its own. */
async function getLocalBuild(): Promise<number> {
  if (!isNativeShell()) return APP_BUILD_CODE;
  const code = await AppPlugin.getInfo().then(
    ({ build }) => Number.parseInt(build, 10),
    () => 0,
  );
  return code > 0 ? code : APP_BUILD_CODE;
}
