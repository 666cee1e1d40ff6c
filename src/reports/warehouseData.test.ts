import { expect, test, vi } from 'vitest';
import { offlineScene } from '../core/testing/offlineDevice.ts';

const scene = offlineScene();

test('A report has all movements, also the unsent ones, and the same without a network', async () => {
  const { warehouse, flush } = scene.tab;
  const { loadReportWarehouse } = await import('./warehouseData.ts');
  const bolts = await warehouse.offlineCreateAsset(scene.workspaceId, { name: 'Болт', quantity: 5000 });
  await flush(scene.workspaceId);
  await scene.server.database.query(
    `insert into public.inventory_events (workspace_id, asset_id, asset_name, event_type, quantity_change, created_at)
     select $1, $2, 'Болт', 'issued', 1, now() - n * interval '1 minute' from generate_series(1, 1200) n`,
    [scene.workspaceId, bolts.id],
  );
  const before = await loadReportWarehouse(scene.workspaceId);
  expect(before?.events).toHaveLength(1200);

  scene.device.isOnline = false;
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
  await vi.waitFor(async () => {
    const offline = await loadReportWarehouse(scene.workspaceId);
    expect(offline?.events.map(({ id }) => id)).toEqual(online?.events.map(({ id }) => id));
    expect(offline?.assets).toMatchObject([{ name: 'Болт', quantity: online?.assets[0].quantity }]);
  });
});
