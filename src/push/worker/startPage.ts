import type { RouteHandlerCallback } from 'workbox-core';
import { cacheNames } from 'workbox-core';
import { createHandlerBoundToURL, getCacheKeyForURL } from 'workbox-precaching';
import type { WorkerEvent } from './workerEvent.ts';

const ADDRESS = '/index.html';
/**
 * The server writes its settings into the page that it sends (keys, public address), and the fingerprints of its scripts
 * into the content policy.
 */
const SETTINGS = /window\.__DUROZ__=.*?<\/script>|'sha256-[^']*'/gs;

/** How long somebody who reloads waits for the server. */
const PATIENCE_MS = 3000;

/**
 * Answers with the page on the device at once, and has a look at the server's for the next time. Whoever reloads wants what
 * is new: a new version, or other settings.
 */
export function startPageHandler(): RouteHandlerCallback {
  const answer = createHandlerBoundToURL(ADDRESS);
  return async (options) => {
    const sent = fetch(ADDRESS, { cache: 'no-cache' });
    const followed = sent.then((page) => followSettings(page.clone()));
    (options.event as WorkerEvent).waitUntil(followed.catch(() => undefined));
    const { isReloadNavigation } = options.request as Request & { isReloadNavigation?: boolean };
    const enough = new Promise<undefined>((resolve) => setTimeout(resolve, PATIENCE_MS));
    const current = isReloadNavigation ? await Promise.race([sent, enough]).catch(() => undefined) : undefined;
    return current?.ok ? current : answer(options);
  };
}

/**
 * The page on the device changes only with a new version, but a server may get other settings in between. A page of
 * another version is left to the worker of that version, which brings the files that it needs.
 */
async function followSettings(sent: Response): Promise<void> {
  const key = getCacheKeyForURL(ADDRESS);
  const cache = await caches.open(cacheNames.precache);
  const kept = await (key && cache.match(key));
  if (!key || !kept || !sent.ok) return;
  const [old, current] = await Promise.all([kept.text(), sent.clone().text()]);
  const isSameVersion = old.replace(SETTINGS, '') === current.replace(SETTINGS, '');
  if (isSameVersion && old !== current) await cache.put(key, sent);
}
