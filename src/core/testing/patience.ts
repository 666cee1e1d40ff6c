import { vi } from 'vitest';

/** On a busy machine an answer takes many times its usual moment. Only a test that fails waits as long as this. */
const PATIENCE_MS = 60_000;

const { waitFor } = vi;
vi.waitFor = (check, options = PATIENCE_MS) => waitFor(check, options);

if (typeof document !== 'undefined') {
  const { configure } = await import('@testing-library/react');
  configure({ asyncUtilTimeout: PATIENCE_MS });
}

/** Test files run as threads of one process, where channels of the same name would reach from one to another. */
const { BroadcastChannel } = globalThis;
globalThis.BroadcastChannel = class extends BroadcastChannel {
  constructor(name: string) {
    super(`${process.env.VITEST_POOL_ID} ${name}`);
  }
};
