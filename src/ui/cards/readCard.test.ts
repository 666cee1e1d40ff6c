/*
 * Runs `readCard` against a real test server with a freshly signed up user. The online reads come
 * first, and the same function is then tried with the browser reported as offline.
 */
import { expect, test, vi } from 'vitest';
import { signUpUser } from '../../../server/testing/testServer.ts';
import { connectBackend, supabase } from '../../core/backend/client.ts';
import { openServer } from '../../core/testing/server.ts';
import { readCard } from './readCard.ts';

const server = await openServer();

test('a card is read from its space, without the deleted ones; offline, from the list on the screen', async () => {
  const { client } = await signUpUser(server);
  const { data } = await client.auth.getSession();
  connectBackend({ backendUrl: server.url, anonKey: server.anonKey });
  await supabase.auth.setSession(data.session!);

  // `single` fails unless exactly one row comes back, so this relies on the new user seeing just
  // one workspace.
  const { data: space } = await supabase.from('workspaces').select('id').single();
  const rows = ['Открытая', 'Удалённая'].map((title) => ({ workspace_id: space!.id, title }));
  const { data: tasks, error } = await supabase.from('tasks').insert(rows).select('id');
  expect(error).toBeNull();
  const [open, deleted] = tasks!.map((task) => task.id);
  await supabase.from('tasks').update({ is_archived: true }).eq('id', deleted!);

  // The list of known cards is empty here, so an answer must come from the server.
  const read = (id: string, workspaceId = space!.id) => readCard('task', id, workspaceId, []);
  expect(await read(open!)).toMatchObject({ title: 'Открытая' });
  expect(await read(deleted!)).toBeNull();
  // The card exists, but not in the space that was asked for, so it isn't found.
  expect(await read(open!, crypto.randomUUID())).toBeNull();
  expect(await readCard('inventory', crypto.randomUUID(), space!.id, [])).toBeNull();

  // Stays last, as the stub isn't undone. Offline, a known card comes back as the very same
  // object, and an unknown one is an error rather than null, which would mean deleted.
  vi.stubGlobal('navigator', { onLine: false });
  const known = { id: open, workspace_id: space!.id } as never;
  expect(await readCard('task', open!, space!.id, [known])).toBe(known);
  await expect(read(open!)).rejects.toThrow('Проверьте соединение');
});
