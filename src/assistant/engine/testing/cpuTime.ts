import { readFileSync } from 'node:fs';

const TRIES = 3;

/**
 * How long the work keeps the processor busy, in milliseconds: other programs and test files don't count. On a busy machine
 * the same work takes more of it, so what takes longer than `limit` is tried again.
 */
export function cpuTime(work: () => unknown, limit = Number.MAX_VALUE): number {
  let least = Number.POSITIVE_INFINITY;
  for (let tries = 0; tries < TRIES && least > limit; tries += 1) {
    const before = ownNanoseconds();
    work();
    least = Math.min(least, Math.round((ownNanoseconds() - before) / 1e6));
  }
  return least;
}

/** Test files run as threads of one process, and only the system tells their times apart. */
const ownNanoseconds = () => Number.parseInt(readFileSync('/proc/thread-self/schedstat', 'utf8'), 10);
