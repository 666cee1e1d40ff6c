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

/** Answers with the page on the device at once, and has a look at the server's for the next time. */
export function startPageHandler(): RouteHandlerCallback {
  const answer = createHandlerBoundToURL(ADDRESS);
  return (options) => {
    (options.event as WorkerEvent).waitUntil(followSettings().catch(() => undefined));
    return answer(options);
  };
}

/**
 * The page on the device changes only with a new version, but a server may get other settings in between. A page of
 * another version is left to the worker of that version, which brings the files that it needs.
 */
async function followSettings(): Promise<void> {
  const key = getCacheKeyForURL(ADDRESS);
  const cache = await caches.open(cacheNames.precache);
  const kept = await (key && cache.match(key));
  const sent = await fetch(ADDRESS, { cache: 'no-cache' });
  if (!key || !kept || !sent.ok) return;
  const [old, current] = await Promise.all([kept.text(), sent.clone().text()]);
  const isSameVersion = old.replace(SETTINGS, '') === current.replace(SETTINGS, '');
  if (isSameVersion && old !== current) await cache.put(key, sent);
}
