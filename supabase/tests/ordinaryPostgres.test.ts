import { afterAll, beforeAll, describe, vi } from 'vitest';
import { migrate, readSchema } from '../../server/database/migrate.ts';
import { openPool } from '../../server/database/pooled.ts';
import { readSettings } from '../../server/settings.ts';
import { startOrdinaryPostgres } from '../../server/testing/ordinaryPostgres.ts';

/** The hosted platform has an ordinary Postgres, older than the embedded one: the same tests hold there. */
const postgres = await startOrdinaryPostgres();
afterAll(() => postgres.close());

/** Some projects there let everybody use what a migration makes, unless it says otherwise. Every new database is so. */
const template = openPool((await postgres.createDatabase()).replace(/[^/]+$/, 'template1'));
await template.query(`
  create role anon nologin; create role authenticated nologin; create role service_role nologin bypassrls;
  alter default privileges in schema public grant all on tables to anon, authenticated, service_role;
  alter default privileges in schema public grant all on sequences to anon, authenticated, service_role;
  alter default privileges in schema public grant all on functions to anon, authenticated, service_role;
`);
await migrate(template, readSchema(readSettings({}).backendDir));
await template.close();

vi.mock(import('../../server/testing/testServer.ts'), async (original) => {
  const { startTestServer, ...others } = await original();
  return {
    ...others,
    async startTestServer(options) {
      const server = await startTestServer({ ...options, databaseUrl: await postgres.createDatabase() });
      // Functions learn from the environment where their server is, and here many files share one.
      const { SUPABASE_URL, SUPABASE_ANON_KEY, SUPABASE_SERVICE_ROLE_KEY } = process.env;
      beforeAll(() => void Object.assign(process.env, { SUPABASE_URL, SUPABASE_ANON_KEY, SUPABASE_SERVICE_ROLE_KEY }));
      return server;
    },
  };
});

const OTHER_TESTS = import.meta.glob('./*.test.ts');
const ALREADY_THERE = ['./ordinaryPostgres.test.ts', './balances.test.ts', './parallelAnswers.test.ts'];

for (const [file, load] of Object.entries(OTHER_TESTS)) {
  if (!ALREADY_THERE.includes(file)) describe(file, () => load() as Promise<void>);
}
