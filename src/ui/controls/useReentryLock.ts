import { useState } from 'react';

interface ReentryLock {
  /** False while the work runs already: then give up. */
  tryLock: () => boolean;
  unlock: () => void;
}

interface KeyedReentryLock {
  tryLock: (key: string) => boolean;
  unlock: (key: string) => void;
}

/** Keeps a second tap from starting the same work again. Free it in every outcome. */
export function useReentryLock(): ReentryLock {
  const [lock] = useState(() => {
    let isTaken = false;
    return {
      tryLock() {
        if (isTaken) return false;
        isTaken = true;
        return true;
      },
      unlock() {
        isTaken = false;
      },
    };
  });
  return lock;
}

/** The same for the rows of a list, each with its own key. */
export function useKeyedReentryLock(): KeyedReentryLock {
  const [lock] = useState(() => {
    const taken = new Set<string>();
    return {
      tryLock(key: string) {
        if (!key || taken.has(key)) return false;
        taken.add(key);
        return true;
      },
      unlock(key: string) {
        taken.delete(key);
      },
    };
  });
  return lock;
}
