import { afterAll, expect, test } from 'vitest';
import { startOrdinaryPostgres } from './ordinaryPostgres.ts';
import { signUpUser, startTestServer } from './testServer.ts';

const postgres = await startOrdinaryPostgres();
afterAll(() => postgres.close());

test.each(['embedded', 'ordinary'])('%s', async (kind) => {
  const server = await startTestServer(kind === 'ordinary' ? { databaseUrl: await postgres.createDatabase() } : {});
  const { user } = await signUpUser(server);
  const { rows } = await server.database.query('select id from auth.users', []);
  expect(rows).toEqual([{ id: user.id }]);
  await server.close();
});
