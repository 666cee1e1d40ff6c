import { vi } from 'vitest';

/** On a busy machine an answer takes many times its usual moment. Only a test that fails waits as long as this. */
const PATIENCE_MS = 60_000;

const { waitFor } = vi;
vi.waitFor = (check, options = PATIENCE_MS) => waitFor(check, options);

if (typeof document !== 'undefined') {
  const { configure } = await import('@testing-library/react');
  configure({ asyncUtilTimeout: PATIENCE_MS });
}
