/*
 * Checks that rows stored or queued without a `kind` end up with the right one at each stage of a
 * device's life. The cache is filled first and read with the connection off, so the kinds can come
 * only from the words of the rows. An insert and an edit are then queued, and the list is read
 * online before and after the queue is flushed. Both reads must agree, which shows that sending
 * changes no kind.
 */
import { expect, test } from 'vitest';
import { offlineScene } from '../testing/offlineDevice.ts';
import { portionOf } from './portions.ts';

const scene = offlineScene();

/**
 * `digit` must be a single digit, or the id stops being a valid UUID. No `kind` is set here, and
 * `more` overrides the defaults.
 */
const item = (digit: number, name: string, more: object = {}) => ({
  ...{ id: `${digit}0000000-0000-4000-8000-000000000000`, workspace_id: scene.workspaceId, name, quantity: 5 },
  ...{ unit: '₽', category: 'Касса', description: '', created_at: '2026-12-01T00:00:00Z', is_archived: false, ...more },
});
const kindsOf = (assets: readonly { name: string; kind: string }[]) =>
  Object.fromEntries(assets.map(({ name, kind }) => [name, kind]));

test('What a device kept and wrote before items had a kind opens with the same accounts, debts and goods', async () => {
  const { storePortions } = await import('./warehouseCache.ts');
  const { enqueueMutation } = await import('../offline/enqueueMutation.ts');
  const { readWarehouse } = await import('./readWarehouse.ts');
  const { workspaceId, server, device, tab } = scene;
  const section = { id: item(9, '').id, name: 'Счета и кассы', sort_order: 0 };
  // One case each: «Карта» is money by its unit, «Сейф» only by its section's name, and «Бумага
  // для кассы» stays goods because «для кассы» is cut out before money words are sought.
  const copy = [
    item(1, 'Карта'),
    item(2, 'Сейф', { unit: 'шт', section_id: section.id }),
    item(3, 'Бумага для кассы', { unit: 'шт', category: 'material' }),
  ];
  // Neither «Орлов» nor the unit tells of a debt; the category alone does.
  const gone = { unit: '₽', category: 'Обязательство', description: '' };
  const event = {
    id: item(8, '').id,
    asset_id: null,
    asset_name: 'Орлов',
    created_at: '2026-12-02',
    deleted_item: gone,
  };
  await storePortions(workspaceId, 'sections', new Map([['all', { rows: [section as never] }]]));
  await storePortions(
    workspaceId,
    'assets',
    new Map(copy.map((row) => [portionOf('assets', row), { rows: [row as never] }])),
  );
  await storePortions(workspaceId, 'events', new Map([['2026-12-02', { rows: [event as never] }]]));
  // Only «Карта» exists on the server, so the other two cached items are absent from the online
  // lists below.
  await server.database.query(
    `insert into public.assets (id, workspace_id, name, unit, kind) values ($1, $2, 'Карта', '₽', 'account')`,
    [copy[0].id, workspaceId],
  );

  device.isOnline = false;
  const offline = await tab.warehouse.loadLocalWarehouse(workspaceId);
  expect(kindsOf(offline.assets)).toEqual({ Карта: 'account', Сейф: 'account', 'Бумага для кассы': 'goods' });
  expect(offline.events[0].deleted_item?.kind).toBe('debt');

  const made = item(4, 'Семёнов', { category: 'Долг / Обязательство', asset_type: 'Долг / Обязательство' });
  await enqueueMutation({ workspaceId, table: 'assets', op: 'insert', rowId: made.id, payload: made });
  // With neither `kind` nor `asset_type`, the edit has to turn the server's account into a debt by
  // its category.
  const edit = { name: 'Иванов', category: 'Долг / Обязательство' };
  await enqueueMutation({ workspaceId, table: 'assets', op: 'update', rowId: copy[0].id, payload: edit });
  device.isOnline = true;
  const expected = { Иванов: 'debt', Семёнов: 'debt' };
  expect(kindsOf((await readWarehouse(workspaceId)).assets)).toEqual(expected);
  await tab.flush(workspaceId);
  expect(kindsOf((await readWarehouse(workspaceId)).assets)).toEqual(expected);
  expect(device.conflicts).toEqual([]);
});
