import { afterAll } from 'vitest';
import { startOrdinaryPostgres } from '../../server/testing/ordinaryPostgres.ts';
import { startTestServer } from '../../server/testing/testServer.ts';
import { makeTeam, signUp } from './people.ts';

/**
 * Four who may change everything, on an ordinary Postgres: there they write at the same moment, each over a separate
 * connection.
 */
export async function gatherParallelTeam() {
  const postgres = await startOrdinaryPostgres();
  afterAll(() => postgres.close());
  const server = await startTestServer({ databaseUrl: await postgres.createDatabase() });
  afterAll(() => server.close());

  const people = Object.values(await signUp(server, 'Анна', 'Борис', 'Вера', 'Глеб'));
  const space = await makeTeam(people[0], ...people.slice(1));
  await server.database.query('update team_members set can_edit = true, visible_tabs = null');
  return { server, people, space };
}
