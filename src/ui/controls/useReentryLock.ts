import { useState } from 'react';

interface ReentryLock {
  /** False while the work runs already: then give up. */
  tryLock: () => boolean;
  unlock: () => void;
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
