/*
 * Inserts a request directly into the database and reads it through its owner's client, before and
 * after the left requests are given up.
 */
import { randomUUID } from 'node:crypto';
import { afterAll, expect, test } from 'vitest';
import { signUpUser, startTestServer } from '../testing/testServer.ts';
import { giveUpLeftRequests } from './leftRequests.ts';

const server = await startTestServer();
afterAll(() => server.close());

test('what the assistant was asked before a restart holds up its chat no longer', async () => {
  const { client, user } = await signUpUser(server);
  await server.database.query('insert into doroz_requests (id, user_id) values ($1, $2)', [randomUUID(), user.id]);
  const ready = async () => (await client.from('doroz_requests').select('status, response')).data;
  // The row is there already, yet its owner gets none. Giving up changes both status and ready_at,
  // but only where ready_at still lies ahead.
  expect(await ready()).toEqual([]);
  await giveUpLeftRequests(server.database);
  const response = expect.objectContaining({ user_message: 'Модель не ответила. Повтори ещё раз.' });
  expect(await ready()).toEqual([{ status: 'failed', response }]);
});
