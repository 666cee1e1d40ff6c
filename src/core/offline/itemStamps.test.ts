/*
 * Plays a queue whose entries no longer name the items they touch, and checks that it still
 * reaches the server in order. Each round makes two items and a movement, queues a correction
 * among three edits without a network, strips `itemIds`, then breaks the sending one request later
 * than the round before.
 */
import { expect, test } from 'vitest';
import { offlineScene, type RequestFate } from '../testing/offlineDevice.ts';
import type { Asset } from '../warehouse/warehouseTypes.ts';

const scene = offlineScene();

async function onServer(id: string): Promise<Asset> {
  const { rows } = await scene.server.database.query<Asset>('select * from public.assets where id = $1', [id]);
  return { ...rows[0], quantity: Number(rows[0].quantity) };
}

const createItem = async (name: string) =>
  (await scene.tab.warehouse.offlineCreateAsset(scene.workspaceId, { name, quantity: 10 })).id;

async function issue(asset_id: string, quantity_change: number): Promise<string> {
  const route = { source_location: 'Склад', target_location: 'Бригада' };
  const movement = { asset_id, event_type: 'issued', quantity_change, ...route };
  return (await scene.tab.warehouse.offlineCreateInventoryEvent(scene.workspaceId, movement)).id;
}

test('Corrections that an earlier version left waiting keep their place between the counts of their items', async () => {
  const { offlineUpdateAsset, offlineUpdateInventoryEvent } = scene.tab.warehouse;
  for (const answered of [0, 1, 2, 3, 4, 5, 6]) {
    const [wrong, right] = [await createItem('Провод'), await createItem('Кабель')];
    const movement = await issue(wrong, 2);
    scene.device.isOnline = false;
    await offlineUpdateAsset(scene.workspaceId, wrong, { quantity: 20 });
    await offlineUpdateInventoryEvent(scene.workspaceId, movement, { asset_id: right });
    await offlineUpdateAsset(scene.workspaceId, right, { quantity: 30 });
    await offlineUpdateAsset(scene.workspaceId, wrong, { name: 'Провод ПВ' });
    for (const { id } of await scene.tab.queue.readLiveMutations())
      await scene.tab.queue.updateQueuedMutation(id, { itemIds: undefined });

    scene.device.isOnline = true;
    // With `answered` at 2, two requests get their answers and the third is not sent. The second
    // flush has to carry on from whatever state the first one left behind.
    scene.device.fates = [...Array<RequestFate>(answered).fill('answered'), 'not sent'];
    for (const _ of [1, 2]) await scene.tab.flush(scene.workspaceId);
    // The count of 20 came before the correction, which then gives back the 2 that were issued:
    // 22. The other item was counted after the correction, so its 30 already covers them.
    expect(await onServer(wrong)).toMatchObject({ name: 'Провод ПВ', quantity: 22 });
    expect(await onServer(right)).toMatchObject({ quantity: 30 });
  }
  expect(scene.device.conflicts).toEqual([]);
});
