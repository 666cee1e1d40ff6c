import { clientsClaim } from 'workbox-core';
import { cacheApplication } from './cacheApplication.ts';
import { handlePushes } from './pushHandlers.ts';

/** The one worker of the application: it answers for the network when that is away, and shows pushes. */
declare const self: { skipWaiting(): Promise<void> } & Pick<EventTarget, 'addEventListener'>;

/** Asked four times a second, Chromium never gets round to it. */
const ASK_AGAIN_MS = 3000;

// A new version takes over at once, open pages included.
void self.skipWaiting();
// Chromium drops that when a page asks for something in the same moment, and then loads no page until it is asked again.
let asking: ReturnType<typeof setInterval>;
self.addEventListener('install', () => {
  asking = setInterval(() => self.skipWaiting(), ASK_AGAIN_MS);
});
self.addEventListener('activate', () => clearInterval(asking));
clientsClaim();

cacheApplication();
handlePushes();
