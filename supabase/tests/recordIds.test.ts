import { randomUUID } from 'node:crypto';
import { afterAll, expect, test } from 'vitest';
import { startTestServer } from '../../server/testing/testServer.ts';
import { gatherCast } from './cast.ts';
import { call, dataOf, refusalOf } from './people.ts';

const server = await startTestServer();
afterAll(() => server.close());
const { owner, editor, former, spaceId } = await gatherCast(server);

test('every id that clients have the right to write is kept by a trigger', async () => {
  const open = await server.database.query(
    `select attrelid::regclass::text from pg_attribute join pg_class on pg_class.oid = attrelid
     where relnamespace = 'public'::regnamespace and relkind = 'r' and attname = 'id'
       and has_column_privilege('authenticated', attrelid, attnum, 'update')
       and not exists (select from pg_trigger where tgrelid = attrelid and tgname = 'keep_id')`,
  );
  expect(open.rows).toEqual([]);

  const id = randomUUID();
  const tasks = () => editor.client.from('tasks');
  await dataOf(tasks().insert({ id, workspace_id: spaceId, title: 'Смета' }));
  expect(await refusalOf(tasks().update({ id: randomUUID() }).eq('id', id))).toMatch('Нельзя изменять');
  expect(await refusalOf(tasks().update({ id, title: 'Смета на крышу' }).eq('id', id))).toBeUndefined();
});

test("a task of one's own opens nothing that names its id in another space", async () => {
  const id = randomUUID();
  const logged = { p_entity_type: 'task', p_entity_id: id, p_title: 'Премии', p_details: { workspace_id: spaceId } };
  await call(owner, 'log_activity', logged);

  const own = await dataOf(former.client.from('workspaces').select('id').eq('type', 'personal').single());
  await dataOf(former.client.from('tasks').insert({ id, workspace_id: own.id, title: 'Приманка' }));
  await server.database.query('update tasks set assignee_id = $2 where id = $1', [id, former.id]);
  expect(await call(former, 'assigned_tasks')).toEqual([id]);
  expect(await dataOf(former.client.from('activity_log').select().eq('workspace_id', spaceId))).toEqual([]);
});

test('a stranger cannot tell which files exist', async () => {
  const upload = (person: typeof owner, name: string) =>
    refusalOf(
      person.client.storage.from('avatars').upload(`${owner.id}/${name}`, new Blob(['png'], { type: 'image/png' })),
    );
  expect(await upload(owner, 'avatar.png')).toBeUndefined();
  expect(await upload(owner, 'avatar.png')).toMatch('already exists');
  expect(await upload(former, 'avatar.png')).toMatch('row-level security');
  expect(await upload(former, 'avatar.png')).toBe(await upload(former, 'avatar.gif'));
});
