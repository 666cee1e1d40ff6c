import { readFileSync } from 'node:fs';

/** How long the work keeps the processor busy, in milliseconds: other programs and test files don't count. */
export function cpuTime(work: () => unknown): number {
  const before = ownNanoseconds();
  work();
  return Math.round((ownNanoseconds() - before) / 1e6);
}

/** Test files run as threads of one process, and only the system tells their times apart. */
const ownNanoseconds = () => Number.parseInt(readFileSync('/proc/thread-self/schedstat', 'utf8'), 10);
