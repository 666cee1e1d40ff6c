/** Whether the device has no network. A missing answer counts as online: the request itself will tell. */
export const isBrowserOffline = (): boolean => typeof navigator !== 'undefined' && navigator.onLine === false;

/** Runs the callback whenever the device goes online or offline; returns the function that ends it. */
export function onConnectivityChange(callback: () => void): () => void {
  window.addEventListener('online', callback);
  window.addEventListener('offline', callback);
  return () => {
    window.removeEventListener('online', callback);
    window.removeEventListener('offline', callback);
  };
}
