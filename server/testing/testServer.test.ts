/*
 * Checks the test server itself: that it works on the embedded and on an ordinary Postgres, and
 * that it waits for a database that is not up yet. The ordinary one is started once and gives each
 * test a database of its own.
 */
import { once } from 'node:events';
import { type AddressInfo, connect, createServer } from 'node:net';
import { join } from 'node:path';
import { afterAll, expect, test, vi } from 'vitest';
import { startOrdinaryPostgres } from './ordinaryPostgres.ts';
import { signUpUser, startTestServer } from './testServer.ts';

const postgres = await startOrdinaryPostgres();
afterAll(() => postgres.close());

test.each(['embedded', 'ordinary'])('%s', async (kind) => {
  const server = await startTestServer(kind === 'ordinary' ? { databaseUrl: await postgres.createDatabase() } : {});
  const { user } = await signUpUser(server);
  const { rows } = await server.database.query('select id from auth.users', []);
  // Exactly one account: the server must begin with a database that holds nobody else's.
  expect(rows).toEqual([{ id: user.id }]);
  await server.close();
});

test('a server that starts before its Postgres waits for it', async () => {
  const log = vi.spyOn(console, 'log').mockReturnValue();
  const address = new URL(await postgres.createDatabase());
  // Passes each connection on to the real Postgres, but does not listen yet, so the database seems
  // to be down.
  const lateDatabase = createServer((socket) => socket.pipe(connect(Number(address.port), '127.0.0.1')).pipe(socket));
  // Held at another address, so that nobody else gets the port before the database listens.
  const held = createServer().listen(0, '127.0.0.1');
  await once(held, 'listening');
  const { port } = held.address() as AddressInfo;

  const databaseUrl = address.href.replace(address.host, `127.0.0.2:${port}`);
  const starting = startTestServer({ databaseUrl, backendDir: join(import.meta.dirname, 'backend') });
  // Waits for the message before listening; otherwise the server might connect at once and never
  // have to wait.
  await vi.waitFor(() => expect(log).toHaveBeenCalledWith(expect.stringContaining('Waiting for the Postgres')));
  lateDatabase.listen(port, '127.0.0.2');
  await (await starting).close();
  lateDatabase.close();
  held.close();
});
