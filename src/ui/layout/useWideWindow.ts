import { useSyncExternalStore } from 'react';

/** Wide enough for a list with its open card beside it. */
const query = typeof window === 'undefined' ? undefined : window.matchMedia?.('(min-width: 1280px)');

export function useWideWindow(): boolean {
  return useSyncExternalStore(follow, () => query?.matches ?? false);
}

function follow(onChange: () => void): () => void {
  query?.addEventListener('change', onChange);
  return () => query?.removeEventListener('change', onChange);
}
