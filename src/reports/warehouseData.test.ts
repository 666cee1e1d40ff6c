/*
 * Tests the loading of report data against a server database and a device whose network can be
 * switched off. The tests write rows by SQL or through the app's offline functions, load the
 * warehouse, and compare what is told online and offline. They cover the completeness of
 * movements, the balances of a past day after deletions and corrections, and a device that holds
 * stock without movements. The order of steps matters throughout, since isOnline decides what a
 * load can reach.
 */
import { randomUUID } from 'node:crypto';
import { expect, test, vi } from 'vitest';
import { offlineScene } from '../core/testing/offlineDevice.ts';

const scene = offlineScene();

test('A report has all movements, also the unsent ones, and the same without a network', async () => {
  const { warehouse, flush } = scene.tab;
  const { loadReportWarehouse } = await import('./warehouseData.ts');
  const bolts = await warehouse.offlineCreateAsset(scene.workspaceId, { name: 'Болт', quantity: 5000 });
  // The item is made through the offline function, so it is sent to the server before the SQL
  // below refers to its id.
  await flush(scene.workspaceId);
  // There are 1200 movements, one a minute back in time, so a reader that stopped after a page of
  // 1000 would fail the count.
  await scene.server.database.query(
    `insert into public.inventory_events (workspace_id, asset_id, asset_name, event_type, quantity_change, created_at)
     select $1, $2, 'Болт', 'issued', 1, now() - n * interval '1 minute' from generate_series(1, 1200) n`,
    [scene.workspaceId, bolts.id],
  );
  const before = await loadReportWarehouse(scene.workspaceId);
  expect(before?.events).toHaveLength(1200);

  scene.device.isOnline = false;
  // Recorded offline and not flushed by the test before the next load. The report must still show
  // it first, as the newest, with the quantity lowered by 7.
  await warehouse.offlineCreateInventoryEvent(scene.workspaceId, {
    asset_id: bolts.id,
    event_type: 'issued',
    quantity_change: 7,
    source_location: 'Склад',
    target_location: 'Лесная, 8',
  });
  scene.device.isOnline = true;
  const online = await loadReportWarehouse(scene.workspaceId);
  expect(online?.events[0]).toMatchObject({ asset_id: bolts.id, quantity_change: 7 });
  expect(online?.assets[0].quantity).toBe(Number(before?.assets[0].quantity) - 7);

  scene.device.isOnline = false;
  // Tried again until it passes, as the device's own copy may need a moment to catch up. The ids
  // are compared in order, so the sorting has to agree as well.
  await vi.waitFor(async () => {
    const offline = await loadReportWarehouse(scene.workspaceId);
    expect(offline?.events.map(({ id }) => id)).toEqual(online?.events.map(({ id }) => id));
    expect(offline?.assets).toMatchObject([{ name: 'Болт', quantity: online?.assets[0].quantity }]);
  });
});

test('A past day keeps its balances when items are deleted, here or elsewhere, and their movements corrected', async () => {
  const { warehouse } = scene.tab;
  const { loadReportWarehouse } = await import('./warehouseData.ts');
  const { itemsOfDay, stockAsOf } = await import('./warehouseRows.ts');
  const sql = (text: string) => scene.server.database.query(text, [scene.workspaceId]);
  await sql(`insert into public.assets (id, workspace_id, name, kind, unit, quantity, created_at)
    select md5(name || $1)::uuid, $1::uuid, name, kind, 'шт', 100, '2026-03-01' from (values
      ('Касса', 'account'), ('Гвозди', 'goods'), ('Пустая', 'account'), ('Сбер', 'account')
    ) as item (name, kind)`);
  // Two items get 30 issued in March and 60 in April. From 100 they stand at 10 now, and at the
  // end of March at 10 + 60 = 70.
  await sql(`insert into public.inventory_events (workspace_id, asset_id, asset_name, event_type, quantity_change, created_at)
    select $1, id, name, 'issued', amount, day from public.assets, (values
      (30, '2026-03-10T10:00:00Z'::timestamptz), (60, '2026-04-10T10:00:00Z')
    ) as moved (amount, day) where workspace_id = $1 and name in ('Касса', 'Гвозди')`);
  // The quantity is set to 0 with no movement behind it. March can still show 100 only if the
  // change is known from the item's corrections.
  await sql(`update public.assets set quantity = 0 where workspace_id = $1 and name = 'Пустая'`);
  const balances = async () => {
    const loaded = await loadReportWarehouse(scene.workspaceId);
    const ofDay = (day: string) =>
      stockAsOf(itemsOfDay(loaded!, day), loaded!.events, day).map(({ name, quantity }) => `${name} ${quantity}`);
    // Returns two lists: the balances of 31 March, which include items deleted since, and the
    // names of the items that exist now.
    return [ofDay('2026-03-31').sort(), loaded!.assets.map(({ name }) => name)];
  };
  const march = ['Гвозди 70', 'Касса 70', 'Пустая 100', 'Сбер 100'];
  expect(await balances()).toEqual([march, ['Гвозди', 'Касса', 'Пустая', 'Сбер']]);

  const { rows } = await scene.server.database.query<{ id: string }>(
    `select id from public.assets where workspace_id = $1 and name = 'Гвозди'`,
    [scene.workspaceId],
  );
  // One item is deleted through the app and two directly on the server. March must keep all four,
  // while only «Сбер» is left today.
  await warehouse.offlineDeleteAsset(scene.workspaceId, rows[0].id);
  await sql(`delete from public.assets where workspace_id = $1 and name in ('Касса', 'Пустая')`);
  expect(await balances()).toEqual([march, ['Сбер']]);
  await sql(
    `delete from public.inventory_events where workspace_id = $1 and created_at > '2026-04-01' and asset_name = 'Касса'`,
  );
  // The April movement of «Гвозди» goes from 60 to 50, after that of «Касса» was removed. Rolling
  // back from an unchanged 10 would give 60 and 10, so the expected 70 for both needs the deleted
  // items' figures to follow such corrections.
  await sql(
    `update public.inventory_events set quantity_change = 50 where workspace_id = $1 and created_at > '2026-04-01'`,
  );
  expect(await balances()).toEqual([march, ['Сбер']]);

  scene.device.isOnline = false;
  await scene.device.openTab();
  expect(await balances()).toEqual([march, ['Сбер']]);
});

test('A device that has only the stock tells balances without a network, and nothing of movements', async () => {
  const { readWarehouse } = await import('../core/warehouse/readWarehouse.ts');
  const { answerStockQuestion } = await import('./stockAnswers.ts');
  const { buildStockSheet } = await import('./stockSheet.ts');
  await scene.server.database.query(
    `insert into public.assets (id, workspace_id, name, quantity) values ($2, $1, 'Гвозди', 70)`,
    [scene.workspaceId, randomUUID()],
  );
  // One piece issued three days ago brings 70 down to 69, the figure that the answers must show.
  await scene.server.database.query(
    `insert into public.inventory_events (workspace_id, asset_id, event_type, quantity_change, created_at)
     select workspace_id, id, 'issued', 1, now() - interval '3 days' from public.assets where workspace_id = $1`,
    [scene.workspaceId],
  );
  // Read without asking for movements, unlike the report loader, so the device holds the stock
  // alone when the network goes.
  await readWarehouse(scene.workspaceId);
  scene.device.isOnline = false;
  const { workspaceId } = scene;
  const answers = ['покажи остатки', 'сколько гвоздей', 'остатки гвоздей'].map((message) =>
    answerStockQuestion({ workspaceId, message }),
  );
  for (const answer of await Promise.all(answers)) expect(answer?.text).toMatch(/Гвозди[ —:]+69 шт/);
  expect((await buildStockSheet({ workspaceId, message: 'остатки в pdf' }))?.content).toContain('Гвозди');
  // Both questions reach into the past and need movements that the device does not have. They must
  // fail with the message about missing operations and not answer from incomplete data.
  for (const message of ['что ушло за неделю', 'сколько гвоздей было вчера'])
    await expect(answerStockQuestion({ workspaceId, message })).rejects.toThrow('не все операции');
});
