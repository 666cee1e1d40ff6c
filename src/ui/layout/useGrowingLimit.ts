import { startTransition, useState } from 'react';

const ROWS_AT_ONCE = 5000;

/** So many of the last rows ask for more. */
export const NEAR_END = 50;

/**
 * Every change of a `LongList` places all its rows anew, so a very long one is given `limit` of them, and more as its
 * reader nears the end: `grow` is the ref of the rows there.
 */
export function useGrowingLimit() {
  const [limit, setLimit] = useState(ROWS_AT_ONCE);
  // As a transition, so that the longer list is not placed in the step that has just drawn its old end.
  const grow = (drawn: HTMLElement | null) => {
    if (drawn) startTransition(() => setLimit(limit + ROWS_AT_ONCE));
  };
  return { limit, grow };
}
