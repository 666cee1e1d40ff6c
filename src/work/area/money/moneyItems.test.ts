import { expect, test } from 'vitest';
import { offlineScene } from '../../../core/testing/offlineDevice.ts';

const scene = offlineScene();

const sql = async (text: string) => (await scene.server.database.query<object>(text, [scene.workspaceId])).rows;
const stored = async () =>
  (await sql('select name, quantity::float8 from public.assets where workspace_id = $1 order by name')).map(
    Object.values,
  );
const items = async () =>
  (await (await import('../../../core/warehouse/warehouseOwner.ts')).readWarehouse(scene.workspaceId)).assets;
const accrue = async (name: string, quantity: number, seen = items()) =>
  (await import('./moneyItems.ts')).accrueDebt(scene.workspaceId, await seen, { name, quantity, description: '' });

test('Of two equal accruals at once neither is lost, and one whose answer was lost counts once', async () => {
  await accrue('Иванов', 100);
  const seen = items();
  await Promise.all([accrue('иванов', 0.1, seen), accrue('ИВАНОВ', 0.1, seen)]);
  expect(await stored()).toEqual([['Иванов', 100.2]]);

  const fresh = Promise.resolve(await items());
  scene.device.fates = ['answer lost'];
  await accrue('Иванов', 50, fresh);
  await scene.tab.flush(scene.workspaceId);
  expect([await stored(), scene.device.conflicts]).toEqual([[['Иванов', 150.2]], []]);
});

test('Without a network the section goes before its accounts, and is made once', async () => {
  const { createMoneyItem } = await import('./moneyItems.ts');
  await sql(`insert into public.asset_sections (workspace_id, name) values ($1, 'Счётчики')`);
  await items();
  scene.device.isOnline = false;
  await createMoneyItem(scene.workspaceId, { name: 'Карта', quantity: 5, category: 'Банк', description: '' });
  await accrue('Иванов', 1);
  await accrue('Иванов', 2);
  scene.device.isOnline = true;
  await scene.tab.flush(scene.workspaceId);
  expect(await stored()).toEqual([
    ['Иванов', 3],
    ['Карта', 5],
  ]);
  expect(
    await sql(`select distinct s.name from public.assets a join public.asset_sections s on s.id = a.section_id
      where a.workspace_id = $1`),
  ).toEqual([{ name: 'Счета и кассы' }]);
});
