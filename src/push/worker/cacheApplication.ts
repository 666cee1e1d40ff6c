import { ExpirationPlugin } from 'workbox-expiration';
import { addRoute, cleanupOutdatedCaches, type PrecacheEntry, precache } from 'workbox-precaching';
import { NavigationRoute, registerRoute } from 'workbox-routing';
import { CacheFirst } from 'workbox-strategies';
import { startPageHandler } from './startPage.ts';

/** Every file that a start without a network may need; the build names them. */
declare const APPLICATION_FILES: PrecacheEntry[];

/** Served under the application's own address where one machine serves everything: mails link there. */
const BACKEND = /^\/((rest|auth|storage|realtime|functions)\/v1|mail)(\/|$)/;

const DAY = 24 * 60 * 60;

export function cacheApplication(): void {
  precache(APPLICATION_FILES);
  cleanupOutdatedCaches();
  // Every page is the start page, whatever its address. Asked before the files, since "/" leads to one of them.
  registerRoute(new NavigationRoute(startPageHandler(), { denylist: [BACKEND] }));
  addRoute();

  keepOnce('optional-app-assets-v1', 80, (path) => path.startsWith('/assets/'));
  keepOnce('optional-media-v1', 40, (path) => /^\/(stickers\/|demo-)/.test(path));
}

/** Keeps files that never change from the first time they were needed. */
function keepOnce(cacheName: string, maxEntries: number, matches: (path: string) => boolean): void {
  registerRoute(
    ({ sameOrigin, url }) => sameOrigin && matches(url.pathname),
    new CacheFirst({ cacheName, plugins: [new ExpirationPlugin({ maxEntries, maxAgeSeconds: 30 * DAY })] }),
  );
}
