import { type ComponentType, type LazyExoticComponent, lazy } from 'react';
import { isBrowserOffline } from '../../core/offline/connectivity.ts';

/**
 * A section that loads when it is first shown. Where nothing keeps the application's files, that needs a network: without
 * one it waits, and the sections that are there already go on working.
 */
export const lazySection = <Props extends object>(
  load: () => Promise<ComponentType<Props>>,
): LazyExoticComponent<ComponentType<Props>> =>
  lazy(async () => {
    for (;;) {
      try {
        return { default: await load() };
      } catch (failure) {
        if (!isBrowserOffline()) throw failure;
        await new Promise((resolve) => window.addEventListener('online', resolve, { once: true }));
      }
    }
  });
