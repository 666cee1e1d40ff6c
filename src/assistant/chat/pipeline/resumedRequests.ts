/** The requests of earlier pages for whose answers this one asks on. */
const ids = new Set<string>();
const listeners = new Set<() => void>();

/** No answer takes longer. What keeps it away then is the connection, or another tab that sleeps. */
const LONGEST_ANSWER_MS = 120_000;

function change(work: () => void): void {
  work();
  for (const listener of listeners) listener();
}

export const resumedRequests = {
  has: (id: string): boolean => ids.has(id),
  isAny: (): boolean => ids.size > 0,
  add(id: string): void {
    change(() => ids.add(id));
    setTimeout(() => resumedRequests.remove(id), LONGEST_ANSWER_MS);
  },
  remove: (id: string): void => change(() => ids.delete(id)),
  subscribe(listener: () => void): () => void {
    listeners.add(listener);
    return () => void listeners.delete(listener);
  },
};
