import { cacheNames } from 'workbox-core';
import type { PrecacheEntry } from 'workbox-precaching';

const PREVIOUS = 'previous-version';

/**
 * A new version takes over while pages of the old one are open, and neither the server nor the new worker has their
 * files any more. They are put aside here, so that such a page can still load the views that it hasn't shown yet.
 */
export async function keepPreviousVersion(files: readonly PrecacheEntry[]): Promise<void> {
  const current = new Set(files.map(({ url }) => url));
  const kept = await caches.open(cacheNames.precache);
  const outdated = (await kept.keys()).filter(({ url }) => {
    const { pathname } = new URL(url);
    return pathname.startsWith('/assets/') && !current.has(pathname);
  });
  if (outdated.length === 0) return;
  await caches.delete(PREVIOUS);
  const previous = await caches.open(PREVIOUS);
  await Promise.all(
    outdated.map(async (request) => {
      const response = await kept.match(request);
      if (response) await previous.put(request, response);
    }),
  );
}

export function findInPreviousVersion(request: Request): Promise<Response | undefined> {
  return caches.match(request, { cacheName: PREVIOUS });
}
