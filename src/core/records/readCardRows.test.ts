/*
 * Checks that rows which a device kept from before a table gained a column are read again,
 * although their version columns have not moved. The first test imitates such rows by removing a
 * column from them, the second really adds one between two reads. Both open a new tab before the
 * later read, and the read helpers import their module only when called.
 */
import { expect, test } from 'vitest';
import { offlineScene } from '../testing/offlineDevice.ts';

const scene = offlineScene();

// Three known rows are fewer than 10, so the list is read whole; with a page size of 2 only
// versions are compared first.
test.each([
  { list: 'short', pageSize: 10 },
  { list: 'long', pageSize: 2 },
])('a new column reaches the rows that a device has known for long, in a $list list', async ({ pageSize }) => {
  const { workspaceId } = scene;
  const tasks = ['Бетон', 'Щиток', 'Кабель'].map((title) => ({ title, workspace_id: workspaceId }));
  await scene.tab.supabase.from('tasks').insert(tasks);
  const read = async (known: readonly { id: string }[]) => {
    const { readCardRows } = await import('./readCardRows.ts');
    const table = { table: 'tasks', version: ['updated_at'], order: ['id'], pageSize } as never;
    return readCardRows<{ id: string; is_pinned?: boolean }>(table, workspaceId, false, known);
  };
  const keptBefore = (await read([])).map(({ is_pinned: _, ...row }) => row);
  await scene.device.openTab();
  const rows = await read(keptBefore);
  expect(rows.map((row) => row.is_pinned)).toEqual([false, false, false]);
  // Identity, not equality: when nothing has changed, the caller gets its own list back.
  expect(await read(rows)).toBe(rows);
});

test('a new column reaches items and movements that a device has known for long', async () => {
  const { workspaceId, server } = scene;
  const read = async () => {
    await scene.device.openTab();
    const { readWarehouse } = await import('../warehouse/readWarehouse.ts');
    return readWarehouse(workspaceId, { movements: true });
  };
  const [item] = (await scene.tab.supabase.from('assets').insert({ workspace_id: workspaceId, name: 'Мука' }).select())
    .data as { id: string }[];
  const movement = { workspace_id: workspaceId, asset_id: item!.id, asset_name: 'Мука', event_type: 'received' };
  await scene.tab.supabase.from('inventory_events').insert({ ...movement, quantity_change: 5 });
  await scene.tab.supabase.from('asset_sections').insert({ workspace_id: workspaceId, name: 'Полка' });
  await read();
  for (const table of ['assets', 'inventory_events', 'asset_sections']) {
    // The default fills the existing rows without an update of them, so no time of change moves.
    await server.database.query(`alter table public.${table} add column remark text not null default 'нет'`);
  }
  const { assets, events, sections } = await read();
  expect([assets, events, sections].flat().map((row) => Reflect.get(row, 'remark'))).toEqual(['нет', 'нет', 'нет']);
});
