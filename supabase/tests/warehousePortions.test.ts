/*
 * Checks how stock lists are handed out in named portions: goods by the beginning of their id,
 * movements by day.
 */
import { afterAll, expect, test } from 'vitest';
import { startTestServer } from '../../server/testing/testServer.ts';
import { call, dataOf, makeTeam, signUp } from './people.ts';

const server = await startTestServer();
afterAll(() => server.close());

test('a portion comes once, however often and under whatever names it is asked for, and to members only', async () => {
  const { owner, stranger } = await signUp(server, 'owner', 'stranger');
  const team = await makeTeam(owner);
  const item = { id: 'ab000000-0000-4000-8000-000000000000', workspace_id: team, name: 'Гвозди' };
  await dataOf(owner.client.from('assets').insert(item));
  // The name is the first two characters of the id, in lower case. The repeat adds no second
  // portion, and the names of another length or case bring none.
  const asked = { p_workspace_id: team, p_list: 'assets', p_names: ['ab', 'ab', 'AB', 'a', 'ab0', ''] };
  expect(await call(owner, 'warehouse_portions', asked)).toMatchObject([{ name: 'ab', rows: [item] }]);
  expect(await call(stranger, 'warehouse_portions', asked)).toEqual([]);
});

test('nobody gets the movements of years in one answer, and everybody each portion', async () => {
  const { owner } = await signUp(server, 'owner');
  const team = await makeTeam(owner);
  await server.database.transaction(async (statements) => {
    // Switches off ordinary triggers and foreign key checks until the transaction ends, so 20,000
    // rows go in without the work that a movement usually sets off.
    await statements.query('set local session_replication_role = replica');
    await statements.query(
      `insert into inventory_events (workspace_id, event_type, quantity_change, created_at)
       select $1, 'received', 1, '2026-01-01'::timestamptz + n % 4 * interval '1 day' from generate_series(1, 20000) as n`,
      [team],
    );
  });
  const days = ['2026-01-01', '2026-01-02', '2026-01-03', '2026-01-04'];
  const ask = (p_names: string[]) =>
    owner.client.rpc('warehouse_portions', { p_workspace_id: team, p_list: 'events', p_names });
  // `n % 4` spreads the rows evenly, 5000 to a day: four days are too much for one answer, a
  // single day is not.
  expect((await ask(days)).error).toMatchObject({ code: '54R00' });
  expect((await ask(days.slice(0, 1))).data).toMatchObject([{ name: days[0], rows: { length: 5000 } }]);
});
