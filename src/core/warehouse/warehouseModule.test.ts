/*
 * Drives the warehouse functions of a tab against a server database, and compares the device's
 * copy with what the server ends up holding. The tests share one scene, whose `isOnline` decides
 * whether a write goes out or waits. The usual path is to write offline, check the copy, go
 * online, flush the queue, and then check the server or the flush's counts. Balances are compared
 * as whole lists, so a test needs a workspace without goods left over from another.
 */
import { expect, test, vi } from 'vitest';
import { otherHalfId } from '../records/ids.ts';
import { offlineScene } from '../testing/offlineDevice.ts';

const scene = offlineScene();

/**
 * A function, so that `scene.tab` is looked up at the moment of the call and not while the module
 * loads.
 */
const cached = () => scene.tab.warehouse.loadLocalWarehouse(scene.workspaceId);
const quantities = async () => {
  const { rows } = await scene.server.database.query<{ name: string; quantity: string }>(
    'select name, quantity from public.assets where workspace_id = $1 order by name',
    [scene.workspaceId],
  );
  // The query gives `quantity` as a string, so it becomes a number before it is compared.
  return rows.map(({ name, quantity }) => [name, Number(quantity)]);
};

test('Without a network the stock follows each movement at once, and the server comes to the same', async () => {
  scene.device.isOnline = false;
  const { id: section_id } = await scene.tab.warehouse.offlineCreateSection(scene.workspaceId, 'Полка А', 0);
  const { id } = await scene.tab.warehouse.offlineCreateAsset(scene.workspaceId, {
    name: 'Болт',
    quantity: 3,
    section_id,
  });
  const move = (event_type: string, quantity_change: number, places: object) =>
    scene.tab.warehouse.offlineCreateInventoryEvent(scene.workspaceId, {
      asset_id: id,
      event_type,
      quantity_change,
      ...places,
    });
  await move('received', 5, { _depends_on_asset_id: id });
  await move('transferred', 4, { target_location: 'Полка Б' });
  const { id: last } = await move('issued', 2, { target_location: 'Иванов' });

  const warehouse = await cached();
  // 3 at the start, 5 received and 2 issued leave 6. The 4 transferred only change their place and
  // don't count.
  expect(warehouse.assets).toMatchObject([{ id, quantity: 6 }]);
  expect(warehouse.events).toHaveLength(3);
  // Movements are kept newest first, so the last one written is at index 0. `move` passed it no
  // source: the shelf was filled in from the item's section.
  expect(warehouse.events[0]).toMatchObject({ id: last, source_location: 'Полка А' });
  await expect(scene.tab.warehouse.offlineDeleteInventoryEvent(scene.workspaceId, last)).rejects.toThrow(
    'после восстановления связи',
  );

  scene.device.isOnline = true;
  await scene.tab.flush(scene.workspaceId);
  expect(await quantities()).toEqual([['Болт', 6]]);
  await scene.tab.warehouse.offlineDeleteInventoryEvent(scene.workspaceId, last);
  // Deleting the issue of 2 gives the quantity back: 6 becomes 8.
  expect((await cached()).assets).toMatchObject([{ quantity: 8 }]);
  await scene.tab.warehouse.offlineDeleteAsset(scene.workspaceId, id);
  // The two movements that are left outlive their item and only lose the link to it.
  expect(await cached()).toMatchObject({ assets: [], events: [{ asset_id: null }, { asset_id: null }] });
});

test('What is corrected without a network counts at once, on both shelves, and the server comes to the same', async () => {
  const { offlineCreateAsset, offlineCreateInventoryEvent, offlineUpdateInventoryEvent } = scene.tab.warehouse;
  const item = async (name: string) => (await offlineCreateAsset(scene.workspaceId, { name, quantity: 10 })).id;
  const [shelf, kitchen] = [await item('Мука'), await item('Мука на кухне')];
  const move = (asset_id: string, event_type: string, more = {}) =>
    offlineCreateInventoryEvent(scene.workspaceId, {
      ...{ asset_id, event_type, quantity_change: 3, source_location: 'Склад', target_location: 'Кухня' },
      ...more,
    });
  const balances = async () =>
    Object.fromEntries((await cached()).assets.map(({ name, quantity }) => [name, quantity]));
  const { id: issued } = await move(shelf, 'issued');
  scene.device.isOnline = false;
  const { id: carried } = await move(shelf, 'issued');
  // The id is derived from the first half's, which lets a correction of one half find the other.
  await move(kitchen, 'received', { id: otherHalfId(carried), _second_half_of: carried });
  // One of the two has reached the server already, the other still waits in the queue, so both
  // ways of correcting are covered.
  for (const id of [issued, carried]) {
    await offlineUpdateInventoryEvent(scene.workspaceId, id, { quantity_change: 5 });
  }
  // The shelf gives 5 twice: 10 - 5 - 5 = 0. The kitchen gains 5 just once, 10 + 5 = 15, because
  // only `carried` has a second half, which must follow its correction from 3 to 5.
  const expected = { Мука: 0, 'Мука на кухне': 15 };
  expect(await balances()).toEqual(expected);

  scene.device.isOnline = true;
  const { readWarehouse } = await import('./readWarehouse.ts');
  // Nothing has been flushed by this test yet, so the server's rows alone would give older
  // balances. The unsent writes have to be laid over them.
  await readWarehouse(scene.workspaceId);
  expect(await balances()).toEqual(expected);
  // What still waits also counts beside a movement that goes to the server at once.
  await move(kitchen, 'received');
  // 15 + 3 = 18. The new movement must neither drop the waiting ones from the balance nor count
  // them twice.
  const withArrival = { ...expected, 'Мука на кухне': 18 };
  expect(await balances()).toEqual(withArrival);
  await scene.tab.flush(scene.workspaceId);
  expect(Object.fromEntries(await quantities())).toEqual(withArrival);
});

test('Both sides of a transfer between accounts are written, or the user is told to look before repeating', async () => {
  const account = async (name: string, quantity: number) =>
    (await scene.tab.warehouse.offlineCreateAsset(scene.workspaceId, { name, quantity, unit: '₽', category: 'Касса' }))
      .id;
  const [till, bank] = [await account('Касса', 100), await account('Счёт', 0)];
  const transfer = () =>
    scene.tab.warehouse.createInventoryBatch(scene.workspaceId, [
      { asset_id: till, event_type: 'issued', quantity_change: 40, source_location: 'Касса', target_location: 'Счёт' },
      {
        asset_id: bank,
        event_type: 'received',
        quantity_change: 40,
        source_location: 'Касса',
        target_location: 'Счёт',
      },
    ]);
  expect(await transfer()).toHaveLength(2);
  expect(await quantities()).toEqual([
    ['Касса', 60],
    ['Счёт', 40],
  ]);
  // Sorted, since the order of rows in the copy is not part of what is tested.
  expect((await cached()).assets.map(({ quantity }) => quantity).sort()).toEqual([40, 60]);

  // Without an answer the device can't tell whether the 40 have moved, and a blind repeat could
  // move them twice.
  scene.device.fates = ['answer lost'];
  await expect(transfer()).rejects.toThrow('Обновите учёт перед повтором');
});

test('What the network does not answer comes from the device', async () => {
  await scene.tab.warehouse.offlineCreateSection(scene.workspaceId, 'Полка', 0);
  await scene.tab.warehouse.offlineCreateAsset(scene.workspaceId, { name: 'Болт' });
  // Held before the stub replaces it; otherwise the stub would call itself for the other requests.
  const fetchNow = globalThis.fetch;
  vi.stubGlobal('fetch', (input: string, init: RequestInit) =>
    String(input).includes('asset_sections')
      ? Response.json({ message: 'Сбой' }, { status: 400 })
      : fetchNow(input, init),
  );
  // Only the request for sections fails, with a 400, so that list has to come from the copy
  // written above.
  expect(await scene.tab.warehouse.loadDorozWarehouse(scene.workspaceId)).toMatchObject({
    assets: [{ name: 'Болт' }],
    sections: [{ name: 'Полка' }],
    events: [],
  });
});

test('A section renamed by two people keeps the name that the server had, and says so', async () => {
  const { warehouse } = scene.tab;
  const { id } = await warehouse.offlineCreateSection(scene.workspaceId, 'Полка', 0);
  await warehouse.offlineUpdateSection(scene.workspaceId, id, { name: 'Полка 1' });
  scene.device.isOnline = false;
  await warehouse.offlineUpdateSection(scene.workspaceId, id, { name: 'Полка А' });
  await warehouse.offlineUpdateSection(scene.workspaceId, id, { name: 'Полка Б' });
  scene.device.isOnline = true;
  // Two waiting renames of one section don't conflict with each other: the second builds on the
  // name that the first one leaves.
  expect(await scene.tab.flush(scene.workspaceId)).toMatchObject({ ok: 2, conflict: 0 });

  scene.device.isOnline = false;
  await warehouse.offlineUpdateSection(scene.workspaceId, id, { name: 'Моя полка' });
  // Written straight into the database, so the device's rename still rests on «Полка Б» when it
  // arrives and meets another name.
  await scene.server.database.query(`update public.asset_sections set name = 'Чужая полка' where id = $1`, [id]);
  scene.device.isOnline = true;
  expect(await scene.tab.flush(scene.workspaceId)).toMatchObject({ ok: 0, conflict: 1 });
  // The refused write is reported with its payload, so the user's own wording is not lost.
  expect(scene.device.conflicts).toMatchObject([{ payload: { name: 'Моя полка' } }]);
});
