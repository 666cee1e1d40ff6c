/** The requests of earlier pages for whose answers this one asks on. */
const ids = new Set<string>();
const listeners = new Set<() => void>();

function change(work: () => void): void {
  work();
  for (const listener of listeners) listener();
}

export const resumedRequests = {
  has: (id: string): boolean => ids.has(id),
  isAny: (): boolean => ids.size > 0,
  add: (id: string): void => change(() => ids.add(id)),
  remove: (id: string): void => change(() => ids.delete(id)),
  subscribe(listener: () => void): () => void {
    listeners.add(listener);
    return () => void listeners.delete(listener);
  },
};
