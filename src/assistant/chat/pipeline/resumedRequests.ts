import { createListeners } from '../../../core/events/createListeners.ts';

/** The requests of earlier pages for whose answers this one asks on. */
const ids = new Set<string>();
const listeners = createListeners();

/** No answer takes longer. What keeps it away then is the connection, or another tab that sleeps. */
const LONGEST_ANSWER_MS = 120_000;

function change(work: () => void): void {
  work();
  listeners.tell();
}

export const resumedRequests = {
  has: (id: string): boolean => ids.has(id),
  isAny: (): boolean => ids.size > 0,
  add(id: string): void {
    change(() => ids.add(id));
    setTimeout(() => resumedRequests.remove(id), LONGEST_ANSWER_MS);
  },
  remove: (id: string): void => change(() => ids.delete(id)),
  subscribe: listeners.subscribe,
};
