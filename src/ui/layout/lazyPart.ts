import { type ComponentType, type LazyExoticComponent, lazy } from 'react';
import { isBrowserOffline } from '../../core/offline/connectivity.ts';

const TRIES = 3;
const PAUSE_MS = 1500;

/**
 * A part of the application that loads when it is first shown. A network that fails for a moment must not cost the user
 * the screen around it, so the part is fetched again; without a network it waits.
 */
export function lazyPart<Props extends object>(
  load: () => Promise<{ default: ComponentType<Props> }>,
): LazyExoticComponent<ComponentType<Props>> {
  return lazy(async () => {
    for (let tries = 1; ; tries++) {
      try {
        return await load();
      } catch (failure) {
        // The file may be gone together with an older version: then the page itself has to be loaded anew.
        if (tries >= TRIES && !isBrowserOffline()) throw failure;
        await new Promise((resolve) => setTimeout(resolve, PAUSE_MS));
      }
    }
  });
}
