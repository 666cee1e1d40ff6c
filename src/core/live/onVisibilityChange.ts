/** Hears when the page is hidden and shown again. Returns the function that stops it, as `useSyncExternalStore` wants it. */
export function onVisibilityChange(listener: () => void): () => void {
  document.addEventListener('visibilitychange', listener);
  return () => document.removeEventListener('visibilitychange', listener);
}
