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
  expect(rows).toEqual([{ id: user.id }]);
  await server.close();
});

test('a server that starts before its Postgres waits for it', async () => {
  const log = vi.spyOn(console, 'log').mockReturnValue();
  const address = new URL(await postgres.createDatabase());
  const door = createServer((socket) => socket.pipe(connect(Number(address.port), '127.0.0.1')).pipe(socket));
  await once(door.listen(0), 'listening');
  const { port } = door.address() as AddressInfo;
  await new Promise((resolve) => door.close(resolve));

  const databaseUrl = address.href.replace(address.port, String(port));
  const starting = startTestServer({ databaseUrl, backendDir: join(import.meta.dirname, 'backend') });
  await vi.waitFor(() => expect(log).toHaveBeenCalledWith(expect.stringContaining('Waiting for the Postgres')));
  door.listen(port);
  await (await starting).close();
  door.close();
});
