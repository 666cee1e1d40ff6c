import { afterAll, describe, vi } from 'vitest';
import { startOrdinaryPostgres } from '../../server/testing/ordinaryPostgres.ts';

/** The hosted platform has an ordinary Postgres, older than the embedded one: the same tests hold there. */
const postgres = await startOrdinaryPostgres();
afterAll(() => postgres.close());

vi.mock(import('../../server/testing/testServer.ts'), async (original) => {
  const { startTestServer, ...others } = await original();
  return {
    ...others,
    startTestServer: async (options) => startTestServer({ ...options, databaseUrl: await postgres.createDatabase() }),
  };
});

const OTHER_TESTS = import.meta.glob('./*.test.ts');
const ALREADY_THERE = ['./ordinaryPostgres.test.ts', './balances.test.ts', './parallelAnswers.test.ts'];

for (const [file, load] of Object.entries(OTHER_TESTS)) {
  if (!ALREADY_THERE.includes(file)) describe(file, () => load() as Promise<void>);
}
