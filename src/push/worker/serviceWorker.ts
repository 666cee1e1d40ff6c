import { clientsClaim } from 'workbox-core';
import { cacheApplication } from './cacheApplication.ts';
import { handlePushes } from './pushHandlers.ts';

/** The one worker of the application: it answers for the network when that is away, and shows pushes. */
declare const self: { skipWaiting(): Promise<void> };

// A new version takes over at once, open pages included.
void self.skipWaiting();
clientsClaim();

cacheApplication();
handlePushes();
