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
  const asked = { p_workspace_id: team, p_list: 'assets', p_names: ['ab', 'ab', 'AB', 'a', 'ab0', ''] };
  expect(await call(owner, 'warehouse_portions', asked)).toMatchObject([{ name: 'ab', rows: [item] }]);
  expect(await call(stranger, 'warehouse_portions', asked)).toEqual([]);
});
