import { removeCaches, removeWorkers } from './errors/resetCacheAndSession.ts';

const DEVELOPERS_HOSTS = ['localhost', '127.0.0.1'];

/**
 * The worker keeps the application for a start without a network. On a developer's own machine it would show
 * yesterday's build, so there it is removed together with all it has stored.
 */
export function prepareServiceWorker(): void {
  if (!('serviceWorker' in navigator)) return;
  if (DEVELOPERS_HOSTS.includes(location.hostname)) {
    void removeCaches()
      .then(removeWorkers)
      .catch(() => undefined);
  } else if (import.meta.env.PROD) {
    // It fetches the whole application: the first screen comes first.
    window.addEventListener('load', () => {
      navigator.serviceWorker.register('/sw.js').catch((failure) => console.warn('Service worker:', failure));
    });
  }
}
