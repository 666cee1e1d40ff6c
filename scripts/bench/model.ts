import { startVitest } from 'vitest/node';

/** What becomes of a language model's answers in a dozen invented companies: some minutes on one core. */
export async function playCompanies(): Promise<boolean> {
  const run = await startVitest('test', [], {
    config: false,
    watch: false,
    include: ['scripts/bench/model/measure.ts'],
    setupFiles: 'src/core/testing/patience.ts',
    testTimeout: 900_000,
    hookTimeout: 240_000,
  });
  await run.close();
  return run.state.getCountOfFailedTests() === 0 && run.state.getUnhandledErrors().length === 0;
}
