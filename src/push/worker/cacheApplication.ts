import { ExpirationPlugin } from 'workbox-expiration';
import { addRoute, cleanupOutdatedCaches, type PrecacheEntry, precache } from 'workbox-precaching';
import { NavigationRoute, registerRoute } from 'workbox-routing';
import { CacheFirst } from 'workbox-strategies';
import { findInPreviousVersion, keepPreviousVersion } from './previousVersion.ts';
import { startPageHandler } from './startPage.ts';
import type { WorkerEvent } from './workerEvent.ts';

/** Every file that a start without a network may need; the build names them. */
declare const APPLICATION_FILES: PrecacheEntry[];

/** Served under the application's own address where one machine serves everything: mails link there. */
const BACKEND = /^\/((rest|auth|storage|realtime|functions)\/v1|mail)(\/|$)/;

/**
 * Chromium can lose a request for the script of a page's worker while a new version takes over: that worker neither starts
 * nor fails. So the browser brings these scripts without asking us, from any of the caches or else from the network.
 */
const WORKER_SCRIPTS = { condition: { requestDestination: 'worker' }, source: 'cache' };

interface InstallEvent extends WorkerEvent {
  /** Not every browser has it. */
  addRoutes?(rule: typeof WORKER_SCRIPTS): Promise<void>;
}

const DAY = 24 * 60 * 60;

export function cacheApplication(): void {
  self.addEventListener('install', (event: Event) => {
    const install = event as InstallEvent;
    void install.addRoutes?.(WORKER_SCRIPTS);
    install.waitUntil(keepPreviousVersion(APPLICATION_FILES).catch(() => undefined));
  });
  precache(APPLICATION_FILES);
  cleanupOutdatedCaches();
  // Every page is the start page, whatever its address. Asked before the files, since "/" leads to one of them.
  registerRoute(new NavigationRoute(startPageHandler(), { denylist: [BACKEND, /^\/integrations\//] }));
  addRoute();

  const assets = keepOnce('optional-app-assets-v1', 80);
  registerRoute(
    ({ sameOrigin, url }) => sameOrigin && url.pathname.startsWith('/assets/'),
    async (options) => (await findInPreviousVersion(options.request)) ?? assets.handle(options),
  );
  registerRoute(
    ({ sameOrigin, url }) => sameOrigin && /^\/(stickers\/|demo-)/.test(url.pathname),
    keepOnce('optional-media-v1', 40),
  );
}

/** Files that never change are kept from the first time they were needed. */
function keepOnce(cacheName: string, maxEntries: number): CacheFirst {
  return new CacheFirst({ cacheName, plugins: [new ExpirationPlugin({ maxEntries, maxAgeSeconds: 30 * DAY })] });
}
