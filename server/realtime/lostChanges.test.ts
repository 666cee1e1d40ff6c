/*
 * Cuts the connection on which the server listens to Postgres and follows what a subscribed page
 * notices. States and rows go into one list, so their order is checked too.
 */
import { join } from 'node:path';
import { expect, test } from 'vitest';
import { startOrdinaryPostgres } from '../testing/ordinaryPostgres.ts';
import { signUpUser, startTestServer } from '../testing/testServer.ts';

test('when the server could not listen for a while, pages join anew and so read again', async () => {
  const postgres = await startOrdinaryPostgres();
  const backendDir = join(import.meta.dirname, '../testing/backend');
  const server = await startTestServer({ backendDir, databaseUrl: await postgres.createDatabase() });
  const { client } = await signUpUser(server);
  const told: string[] = [];
  client
    .channel('news')
    .on('postgres_changes', { event: 'INSERT', schema: 'public', table: 'announcements' }, () => told.push('row'))
    .subscribe((state) => told.push(state));
  await expect.poll(() => told).toEqual(['SUBSCRIBED']);

  // Finds the connection by its last statement. This query begins with `select` and so doesn't end
  // itself.
  await server.database.query(`select pg_terminate_backend(pid) from pg_stat_activity where query like 'listen %'`);
  await expect.poll(() => told).toEqual(['SUBSCRIBED', 'CHANNEL_ERROR', 'SUBSCRIBED']);
  // Inserted only after the second `SUBSCRIBED`, so it shows that the new subscription works.
  await server.database.query("insert into announcements values (1, 'Привезли цемент')");
  await expect.poll(() => told.at(-1)).toBe('row');

  await client.removeAllChannels();
  await server.close();
  await postgres.close();
});
