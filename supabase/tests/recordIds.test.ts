/*
 * Checks that knowing or reusing the id of a record gives nobody a hold on another space. One
 * server and one cast serve all tests, with owner and editor working in spaceId while former and
 * stranger act from spaces of their own. Each test on records draws fresh random ids, so what
 * earlier ones leave behind does not collide. Queries through server.database set up or inspect
 * what the clients are not asked to do.
 */
import { randomUUID } from 'node:crypto';
import { afterAll, expect, test } from 'vitest';
import { startTestServer } from '../../server/testing/testServer.ts';
import { gatherCast } from './cast.ts';
import { call, dataOf, makeTeam, refusalOf } from './people.ts';

const server = await startTestServer();
afterAll(() => server.close());
const { owner, editor, former, stranger, spaceId } = await gatherCast(server);

test('every id that clients have the right to write is kept by a trigger', async () => {
  // Reads the catalogue instead of a fixed list, so a new table in public whose id clients may
  // update shows up by name until it has the trigger. Only the trigger's name is looked at here;
  // what it does is tried on tasks below.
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
  // Sending the unchanged id along with other columns is no change of it and has to pass.
  expect(await refusalOf(tasks().update({ id, title: 'Смета на крышу' }).eq('id', id))).toBeUndefined();
});

test("a task of one's own opens nothing that names its id in another space", async () => {
  const id = randomUUID();
  const logged = { p_entity_type: 'task', p_entity_id: id, p_title: 'Премии', p_details: { workspace_id: spaceId } };
  await call(owner, 'log_activity', logged);

  const own = await dataOf(former.client.from('workspaces').select('id').eq('type', 'personal').single());
  await dataOf(former.client.from('tasks').insert({ id, workspace_id: own.id, title: 'Приманка' }));
  await server.database.query('update tasks set assignee_id = $2 where id = $1', [id, former.id]);
  // Makes sure the bait has worked and the task counts as assigned to him. Otherwise the empty log
  // below would prove nothing.
  expect(await call(former, 'assigned_tasks')).toEqual([id]);
  expect(await dataOf(former.client.from('activity_log').select().eq('workspace_id', spaceId))).toEqual([]);
});

const quantityOf = ({ quantity }: { quantity: number }) => Number(quantity);
const ownSpaceOf = async ({ client }: typeof owner) =>
  (await dataOf(client.from('workspaces').select('id').eq('type', 'personal').single())).id as string;

test('an id stays with the space that has deleted its record, which can have it back', async () => {
  const [shelf, item, movement] = [randomUUID(), randomUUID(), randomUUID()];
  // The order matters: a movement names its item, so rows go in from first to last and are deleted
  // from last to first.
  const rowsIn = (
    workspace_id: string,
    asset_id: string,
  ): [table: string, row: { id: string; [column: string]: unknown }][] => [
    ['asset_sections', { id: shelf, workspace_id, name: 'Склад' }],
    ['assets', { id: item, workspace_id, name: 'Цемент', quantity: 10 }],
    ['inventory_events', { id: movement, workspace_id, asset_id, event_type: 'received', quantity_change: 5 }],
  ];
  const rows = rowsIn(spaceId, item);
  for (const [table, row] of rows) await dataOf(owner.client.from(table).insert(row));
  for (const [table, { id }] of rows.toReversed()) {
    // A delete that matches no row is no error by itself; asking for the single deleted id makes
    // it one.
    await dataOf(owner.client.from(table).delete().eq('id', id).select('id').single());
  }

  const own = await ownSpaceOf(former);
  const sand = { workspace_id: own, name: 'Песок' };
  // The movement needs an item of his own space, so that its refusal is due to its id and not to
  // the item.
  const { id: other } = await dataOf(former.client.from('assets').insert(sand).select('id').single());
  for (const [table, row] of rowsIn(own, other)) {
    expect(await refusalOf(former.client.from(table).insert(row)), table).toMatch('another space');
  }
  for (const [table, row] of rows) await dataOf(owner.client.from(table).insert(row));
  // The item comes back with 10, and the movement, inserted again, adds its 5.
  expect(quantityOf(await dataOf(owner.client.from('assets').select().eq('id', item).single()))).toBe(15);
});

test('an item that shared its id with a deleted one before an upgrade changes nothing of it', async () => {
  const id = randomUUID();
  const own = await ownSpaceOf(former);
  const items = ({ client }: typeof owner) => client.from('assets');
  const movements = () => former.client.from('inventory_events');
  const remembered = async () =>
    quantityOf((await dataOf(owner.client.from('deleted_items').select('item').eq('id', id).single())).item);

  await dataOf(items(owner).insert({ id, workspace_id: spaceId, name: 'Касса', kind: 'account', quantity: 700 }));
  await dataOf(items(owner).delete().eq('id', id).select('id').single());
  // With the trigger on, the second item could not take this id. It has to be on again before the
  // steps that follow, which are to run under the usual rules.
  await server.database.query('alter table assets disable trigger keep_ids_apart');
  await dataOf(items(former).insert({ id, workspace_id: own, name: 'Кошелёк', kind: 'account', quantity: 9 }));
  await server.database.query('alter table assets enable trigger keep_ids_apart');
  const received = { workspace_id: own, asset_id: id, event_type: 'received', quantity_change: 5 };
  const movement = await dataOf(movements().insert(received).select('id').single());
  await dataOf(items(former).delete().eq('id', id).select('id').single());
  // His item is gone too, but its movement remains and names the shared id. Were the remembered
  // item found by that id alone, the correction from 5 to 500 would change its 700.
  await dataOf(movements().update({ quantity_change: 500 }).eq('id', movement.id).select('id').single());
  expect(await remembered()).toBe(700);

  await dataOf(items(owner).insert({ id, workspace_id: spaceId, name: 'Касса', kind: 'account', quantity: 700 }));
  // The same for the item once it is back: taking away a movement of 500 from another space must
  // leave 700.
  await dataOf(movements().delete().eq('id', movement.id).select('id').single());
  expect(quantityOf(await dataOf(items(owner).select().eq('id', id).single()))).toBe(700);
});

test('what a task lacks tells nothing of an item in another space', async () => {
  const item = { workspace_id: spaceId, name: 'Тайный груз', quantity: 42 };
  const { id: asset_id } = await dataOf(owner.client.from('assets').insert(item).select('id').single());
  const team = await makeTeam(former, stranger);
  await server.database.query('update team_members set can_edit = true, visible_tabs = null where workspace_id = $1', [
    team,
  ]);
  const task = { workspace_id: team, title: 'Забор' };
  const { id: p_task_id } = await dataOf(stranger.client.from('tasks').insert(task).select('id').single());
  const route = { event_type: 'issued', source_location: 'Склад', target_location: 'Двор' };
  // The line points to the item of the other space but calls it by a name of its own, and asks for
  // more than the 42 there.
  const line = { ...route, id: randomUUID(), place: 0, asset_id, asset_name: 'Груз', quantity: 1000 };
  await call(stranger, 'finish_task', { p_task_id, p_outcome: null, p_reason: null, p_materials: [line] });
  const [news] = await dataOf(former.client.from('notifications').select('body').eq('entity_id', p_task_id));
  // Only the name and the amount sent in the line come back. The true name, the 42 or a shortfall
  // of 958 would give the hidden item away.
  expect(news.body).toBe('«Забор» не закрыта. Не хватает: Груз, 1000');
});

test('a stranger cannot tell which files exist', async () => {
  const upload = (person: typeof owner, name: string) =>
    refusalOf(
      person.client.storage.from('avatars').upload(`${owner.id}/${name}`, new Blob(['png'], { type: 'image/png' })),
    );
  expect(await upload(owner, 'avatar.png')).toBeUndefined();
  expect(await upload(owner, 'avatar.png')).toMatch('already exists');
  expect(await upload(former, 'avatar.png')).toMatch('row-level security');
  // The first name is taken and the second is not, so the two refusals must match word for word.
  expect(await upload(former, 'avatar.png')).toBe(await upload(former, 'avatar.gif'));
});
