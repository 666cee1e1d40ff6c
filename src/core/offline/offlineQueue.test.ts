/*
 * Drives the offline queue through its public calls against a test server, with a device whose
 * network can be switched off or made to fail request by request. A typical test prepares rows
 * online, writes without a network, lets the queue flush, then compares the database, the tallies
 * of the flush and the reported conflicts. `scene.device.fates` decides what happens to the coming
 * requests, in order, so it has to be set just before the calls that it is meant for. Changes by
 * other people go straight into the database, where the device has no part in them.
 */
import { randomUUID } from 'node:crypto';
import { expect, test, vi } from 'vitest';
import { otherHalfId } from '../records/ids.ts';
import { offlineScene, type RequestFate } from '../testing/offlineDevice.ts';
import type { Asset } from '../warehouse/warehouseTypes.ts';

const scene = offlineScene();

/**
 * The balance is turned into a number so that it compares with plain figures. For a row that is
 * gone the result is an object with nothing but `quantity: NaN`, which the test of a deleted item
 * relies on.
 */
async function onServer(id: string): Promise<Asset> {
  const { rows } = await scene.server.database.query<Asset>('select * from public.assets where id = $1', [id]);
  return { ...rows[0], quantity: Number(rows[0]?.quantity) };
}

const changeByOther = (id: string, name: string) =>
  scene.server.database.query('update public.assets set name = $2, updated_at = clock_timestamp() where id = $1', [
    id,
    name,
  ]);

const createItem = async (name = 'Кабель', quantity = 10) =>
  (await scene.tab.warehouse.offlineCreateAsset(scene.workspaceId, { name, quantity })).id;

const issue = (asset_id: string, quantity_change: number) =>
  scene.tab.warehouse.offlineCreateInventoryEvent(scene.workspaceId, {
    asset_id,
    event_type: 'issued',
    quantity_change,
    source_location: 'Склад',
    target_location: 'Бригада',
  });

// The second round matters as much as the first: its edits are made on top of the stamps that the
// first flush left behind, and a stale one would show up as a conflict. Each round sends two edits
// and one movement, hence `ok: 3`, and takes 2 from the stock: 10, 8, 6.
test('Several offline edits and movements of one item all arrive, and the next offline edit fits too', async () => {
  const id = await createItem();
  for (const name of ['Кабель ВВГ', 'Кабель ВВГнг']) {
    scene.device.isOnline = false;
    await scene.tab.warehouse.offlineUpdateAsset(scene.workspaceId, id, { name });
    await issue(id, 2);
    await scene.tab.warehouse.offlineUpdateAsset(scene.workspaceId, id, { description: `бухта ${name}` });
    scene.device.isOnline = true;
    expect(await scene.tab.flush(scene.workspaceId)).toEqual({ ok: 3, fail: 0, conflict: 0, merged: 0 });
  }
  expect(await onServer(id)).toMatchObject({ name: 'Кабель ВВГнг', description: 'бухта Кабель ВВГнг', quantity: 6 });
  expect(scene.device.conflicts).toEqual([]);
});

/** Without a network a movement is corrected, and then items are renamed. */
async function correctAndRename(movement: string, change: object, ...items: string[]): Promise<void> {
  // The correction has to be queued ahead of the renames, because the tests ask whether an edit
  // still fits after the correction has moved the balance of its item. The device is left online,
  // but nothing is flushed here; that is up to the caller.
  scene.device.isOnline = false;
  await scene.tab.warehouse.offlineUpdateInventoryEvent(scene.workspaceId, movement, change);
  for (const id of items) await scene.tab.warehouse.offlineUpdateAsset(scene.workspaceId, id, { name: `Новое ${id}` });
  scene.device.isOnline = true;
}

test('Offline edits fit behind the correction of a movement: of its item, the one it goes to, and that of its other half', async () => {
  const [wrong, right] = [await createItem('Провод'), await createItem()];
  const issued = await issue(wrong, 2);
  const account = { quantity: 10, unit: '₽', kind: 'account' };
  const { id: till } = await scene.tab.warehouse.offlineCreateAsset(scene.workspaceId, { name: 'Касса', ...account });
  const { id: bank } = await scene.tab.warehouse.offlineCreateAsset(scene.workspaceId, { name: 'Карта', ...account });
  const route = { quantity_change: 3, source_location: 'Касса', target_location: 'Карта' };
  const [transfer] = await scene.tab.warehouse.createInventoryBatch(scene.workspaceId, [
    { asset_id: till, event_type: 'consumed', ...route },
    { asset_id: bank, event_type: 'received', ...route },
  ]);
  await correctAndRename(issued.id, { asset_id: right }, wrong, right);
  await correctAndRename(transfer.id, { quantity_change: 1 }, till, bank);
  expect(await scene.tab.flush(scene.workspaceId)).toEqual({ ok: 6, fail: 0, conflict: 0, merged: 0 });
  // The first item had 10 − 2 = 8 and gets its 2 back; the other one gives them instead. The
  // transfer of 3 had left 7 and 13, and its correction to 1 makes that 9 and 11. One corrected
  // half is enough to move both accounts, so the six entries are two corrections and four renames.
  const quantities = { [wrong]: 10, [right]: 8, [till]: 9, [bank]: 11 };
  for (const [id, quantity] of Object.entries(quantities))
    expect(await onServer(id)).toMatchObject({ name: `Новое ${id}`, quantity });
});

test('Corrections and edits of the same items keep their order, whatever request or answer is lost between them', async () => {
  // With `answered` at 1 the first request goes well and the second meets `fate`. Two flushes
  // follow, as the first may stop at the failure and leave the rest to the next one.
  const sendLosing = async (fate: RequestFate, answered: number) => {
    scene.device.isOnline = true;
    scene.device.fates = [...Array<RequestFate>(answered).fill('answered'), fate];
    for (const _ of [1, 2]) await scene.tab.flush(scene.workspaceId);
  };
  const { offlineUpdateAsset, offlineUpdateInventoryEvent, offlineCreateInventoryEvent } = scene.tab.warehouse;
  for (const fate of ['not sent', 'answer lost'] as const) {
    for (const answered of [0, 1, 2, 3]) {
      // The item goes from 10 to 8 with the movement and to 5 with its correction, and is then
      // counted as 20. If the correction were applied after the count, or once more on the repeat,
      // the balance would not be 20.
      const id = await createItem();
      const { id: movement } = await issue(id, 2);
      await correctAndRename(movement, { quantity_change: 5 }, id);
      await offlineUpdateAsset(scene.workspaceId, id, { quantity: 20 });
      await sendLosing(fate, answered);
      expect(await onServer(id)).toMatchObject({ name: `Новое ${id}`, quantity: 20 });
    }

    // Here the item itself is still unsent when it is issued and counted, so creation, movement
    // and count have to arrive in this order. The count comes last and already includes the 1 that
    // was taken: 20 and not 19.
    for (const answered of [2, 3, 4]) {
      scene.device.isOnline = false;
      const id = await createItem('Насос');
      const issued = { asset_id: id, event_type: 'issued', quantity_change: 1, target_location: 'Гараж' };
      await offlineCreateInventoryEvent(scene.workspaceId, {
        ...issued,
        source_location: 'Склад',
        _depends_on_asset_id: id,
      });
      await offlineUpdateAsset(scene.workspaceId, id, { quantity: 20 });
      await sendLosing(fate, answered);
      expect(await onServer(id)).toMatchObject({ quantity: 20 });
    }

    const [oar, oars] = [await createItem('Весло'), await createItem('Вёсла')];
    const { id } = await issue(oar, 3);
    const route = { source_location: 'Склад', target_location: 'Гараж' };
    // The second half gets an id derived from the first, which lets a correction of one half find
    // the other. The second item stands at 13 after its arrival.
    const arrival = { id: otherHalfId(id), asset_id: oars, event_type: 'received', quantity_change: 3, ...route };
    await offlineCreateInventoryEvent(scene.workspaceId, { ...arrival, _second_half_of: id });
    scene.device.isOnline = false;
    await offlineUpdateAsset(scene.workspaceId, oars, { quantity: 15, addedQuantity: 2 });
    await offlineUpdateInventoryEvent(scene.workspaceId, id, { quantity_change: 4 });
    await sendLosing(fate, 1);
    // The first item had 10 − 3 = 7, and the correction to 4 leaves 6. The second was counted as
    // 15, its 13 with 2 added; the correction comes after that and brings 1 more, so 16.
    expect([(await onServer(oar)).quantity, (await onServer(oars)).quantity]).toEqual([6, 16]);
  }
  expect(scene.device.conflicts).toEqual([]);
});

test.each(['by words', 'in its card'])(
  'What somebody counts %s while a movement waits is there once it has arrived',
  async (way) => {
    const id = await createItem();
    scene.device.isOnline = false;
    await issue(id, 2);
    scene.device.isOnline = true;
    const { assets } = await scene.tab.warehouse.loadLocalWarehouse(scene.workspaceId);
    const { saveWarehouseCard } = await import('../warehouse/saveWarehouseCard.ts');
    if (way === 'in its card') await saveWarehouseCard('assets', assets[0], { quantity: 20 });
    else await scene.tab.warehouse.offlineUpdateAsset(scene.workspaceId, id, { quantity: 20 });
    // The device must show the count before anything is sent, though a movement of 2 is still
    // waiting. After the flush it has to be 20 as well: 18 would mean that the waiting movement
    // was taken off the new count.
    expect((await scene.tab.warehouse.loadLocalWarehouse(scene.workspaceId)).assets).toMatchObject([{ quantity: 20 }]);
    await scene.tab.flush(scene.workspaceId);
    expect(await onServer(id)).toMatchObject({ quantity: 20 });
  },
);

test.each(['still waits', 'has gone out'])(
  'A card saved when an edit that it already shows %s keeps both',
  async (state) => {
    const id = await createItem();
    const { saveWarehouseCard } = await import('../warehouse/saveWarehouseCard.ts');
    scene.device.isOnline = false;
    await scene.tab.warehouse.offlineUpdateAsset(scene.workspaceId, id, { name: 'Кабель ВВГ', description: 'бухта' });
    const { assets } = await scene.tab.warehouse.loadLocalWarehouse(scene.workspaceId);
    scene.device.isOnline = true;
    // The card was read while the edit was still queued, so it shows the new name but was filled
    // before the server had it. Sending the edit now makes the card's copy older than the server's
    // row, which must neither count as somebody else's change nor bring the old name back.
    if (state === 'has gone out') await scene.tab.flush(scene.workspaceId);
    await saveWarehouseCard('assets', assets[0], { description: 'две бухты' });
    await scene.tab.flush(scene.workspaceId);
    expect(await onServer(id)).toMatchObject({ name: 'Кабель ВВГ', description: 'две бухты' });
    expect(scene.device.conflicts).toEqual([]);
  },
);

test('An edit behind one whose answer was lost is no conflict', async () => {
  const id = await createItem();
  scene.device.fates = ['answer lost'];
  await scene.tab.warehouse.offlineUpdateAsset(scene.workspaceId, id, { name: 'Кабель ВВГ' });
  await scene.tab.warehouse.offlineUpdateAsset(scene.workspaceId, id, { name: 'Кабель ВВГнг' });
  // Both edits are counted, so the first one was kept in the queue when its answer got lost.
  // Whether or not it had reached the server, the second must recognise that state as this
  // device's own work.
  expect(await scene.tab.flush(scene.workspaceId)).toEqual({ ok: 2, fail: 0, conflict: 0, merged: 0 });
  expect(await onServer(id)).toMatchObject({ name: 'Кабель ВВГнг' });
});

test('An edit that the browser has sent twice is no conflict', async () => {
  const id = await createItem();
  scene.device.isOnline = false;
  await scene.tab.warehouse.offlineUpdateAsset(scene.workspaceId, id, { name: 'Кабель ВВГ' });
  scene.device.isOnline = true;
  // The first request of the flush is answered normally and the second is carried out twice. The
  // repeat meets a row that its own twin may have changed already, and that must not pass for
  // another person's edit.
  scene.device.fates = ['answered', 'sent twice'];
  expect(await scene.tab.flush(scene.workspaceId)).toEqual({ ok: 1, fail: 0, conflict: 0, merged: 0 });
  expect(await onServer(id)).toMatchObject({ name: 'Кабель ВВГ' });
});

test('An offline edit of an item that somebody else has changed is reported and loses neither version', async () => {
  const id = await createItem();
  scene.device.isOnline = false;
  await issue(id, 1);
  await scene.tab.warehouse.offlineUpdateAsset(scene.workspaceId, id, { name: 'Моё имя' });
  await changeByOther(id, 'Чужое имя');
  scene.device.isOnline = true;

  // The movement adds to whatever balance the server has and goes through: 10 − 1 = 9. The rename
  // would replace a name that its writer had not seen, so it is set aside with its payload, where
  // the person can still find it.
  expect(await scene.tab.flush(scene.workspaceId)).toEqual({ ok: 1, fail: 0, conflict: 1, merged: 0 });
  expect(await onServer(id)).toMatchObject({ name: 'Чужое имя', quantity: 9 });
  expect(scene.device.conflicts).toMatchObject([{ rowId: id, payload: { name: 'Моё имя' } }]);
  expect(await scene.tab.queue.readMutations(['conflict'])).toMatchObject([{ payload: { name: 'Моё имя' } }]);
});

test('A new item that the server refuses holds back what was written on top of it', async () => {
  scene.device.isOnline = false;
  const { id: sectionId } = await scene.tab.warehouse.offlineCreateSection(scene.workspaceId, 'Крепёж', 0);
  const { id } = await scene.tab.warehouse.offlineCreateAsset(scene.workspaceId, {
    name: 'Шуруп',
    quantity: 5,
    section_id: sectionId,
  });
  await scene.tab.warehouse.offlineUpdateAsset(scene.workspaceId, id, { name: 'Шуруп 4×40' });
  await issue(id, 1);
  // The names of sections clash regardless of case and of ё or е, so this one makes the server
  // refuse the queued section.
  await scene.server.database.query('insert into public.asset_sections (workspace_id, name) values ($1, $2)', [
    scene.workspaceId,
    'крепеж',
  ]);
  scene.device.isOnline = true;

  expect(await scene.tab.flush(scene.workspaceId)).toMatchObject({ ok: 0, fail: 1 });
  // One refusal is reported, but four entries wait: the section, the item in it, the edit of the
  // item and its movement. Sending the later three would fail for want of the row before them, so
  // they must not be tried and reported on their own.
  expect(await scene.tab.queue.countPendingMutations(scene.workspaceId)).toBe(4);
  // A new name for the refused section removes the clash. From then on the whole chain can leave
  // in order, and flushing is repeated until nothing waits.
  await scene.tab.warehouse.offlineUpdateSection(scene.workspaceId, sectionId, { name: 'Крепёж 2' });
  await vi.waitFor(async () => {
    await scene.tab.flush(scene.workspaceId);
    expect(await scene.tab.queue.countPendingMutations(scene.workspaceId)).toBe(0);
  });
  expect(await onServer(id)).toMatchObject({ name: 'Шуруп 4×40', quantity: 4, section_id: sectionId });
});

test('A movement that the stock no longer covers can be taken back, and leaves the balance as the server has it', async () => {
  const id = await createItem();
  scene.device.isOnline = false;
  const { id: movement } = await issue(id, 5);
  // The stock drops to 2 behind the device's back, so taking 5 would leave −3 and the server
  // refuses.
  await scene.server.database.query('update public.assets set quantity = 2 where id = $1', [id]);
  scene.device.isOnline = true;
  expect(await scene.tab.flush(scene.workspaceId)).toMatchObject({ fail: 1 });
  expect(scene.device.conflicts).toMatchObject([{ message: expect.stringContaining('Нельзя уйти в минус') }]);

  await scene.tab.warehouse.offlineDeleteInventoryEvent(scene.workspaceId, movement);
  expect(await scene.tab.queue.countPendingMutations('')).toBe(0);
  const { readWarehouse } = await import('../warehouse/readWarehouse.ts');
  // After the withdrawal the balance must be the server's 2. Adding the 5 back to an older local
  // figure would give something else.
  expect(await readWarehouse(scene.workspaceId)).toMatchObject({ assets: [{ quantity: 2 }] });
});

test('A movement whose answer was lost is deleted for good', async () => {
  const id = await createItem();
  // Set before each request, this loses every answer while the movement is being made. The server
  // has it, as the balance of 5 shows, but the device can't know that.
  scene.device.beforeRequest = async () => {
    scene.device.fates = ['answer lost'];
  };
  const { id: movement } = await issue(id, 5);
  scene.device.beforeRequest = async () => {};
  expect(await onServer(id)).toMatchObject({ quantity: 5 });

  scene.device.isOnline = false;
  await scene.tab.warehouse.offlineUpdateInventoryEvent(scene.workspaceId, movement, { quantity_change: 4 });
  scene.device.isOnline = true;
  // A correction is queued on top of a movement of uncertain fate. Dropping both from the queue
  // would not be enough: the row must also go from the server, so that the balance returns to 10
  // and not to 5 or 6.
  await scene.tab.warehouse.offlineDeleteInventoryEvent(scene.workspaceId, movement);
  await scene.tab.flush('');
  expect(scene.device.conflicts).toEqual([]);
  expect(await onServer(id)).toMatchObject({ quantity: 10 });
  expect(await scene.tab.queue.countPendingMutations('')).toBe(0);
});

test('What the server refuses is mended in its card: it goes there changed, or the card says what is still wrong', async () => {
  const { saveWarehouseCard } = await import('../warehouse/saveWarehouseCard.ts');
  const cement = await createItem('Цемент', 10);
  scene.device.isOnline = false;
  const { id: shelf } = await scene.tab.warehouse.offlineCreateSection(scene.workspaceId, 'Крепёж', 0);
  const screw = await scene.tab.warehouse.offlineCreateAsset(scene.workspaceId, { name: 'Шуруп', section_id: shelf });
  await scene.tab.warehouse.offlineUpdateSection(scene.workspaceId, shelf, { name: 'КРЕПЕЖ' });
  const { id: movement } = await issue(cement, 8);
  await scene.server.database.query(
    `insert into public.asset_sections (workspace_id, name) values ($1, 'крепеж'), ($1, 'Метизы')`,
    [scene.workspaceId],
  );
  await scene.server.database.query('update public.assets set quantity = 5 where id = $1', [cement]);
  scene.device.isOnline = true;
  // Two entries are refused: the section for its name, and the movement because 8 is more than the
  // 5 in stock. The item on the shelf waits behind its section and is no failure of its own.
  expect(await scene.tab.flush(scene.workspaceId)).toMatchObject({ ok: 0, fail: 2 });

  const { sections, events } = await scene.tab.warehouse.loadLocalWarehouse(scene.workspaceId);
  // The new name clashes as well, with «Метизы», and the card says so at once. The attempt must
  // leave the section open to another try, which the next line makes with a free name.
  await expect(saveWarehouseCard('sections', sections[0], { name: 'метизы' })).rejects.toThrow('уже существует');
  expect(await saveWarehouseCard('sections', sections[0], { name: 'Саморезы' })).toMatchObject({ id: shelf });
  expect(events).toMatchObject([{ id: movement }]);
  // Lowering the amount to 3 fits the stock of 5 and leaves 2. With both cards mended the queue
  // must be empty, including the item that waited for its section.
  await saveWarehouseCard('events', events[0], { quantity_change: 3 });
  expect(await scene.tab.queue.countPendingMutations('')).toBe(0);
  expect(await onServer(screw.id)).toMatchObject({ section_id: shelf });
  expect(await onServer(cement)).toMatchObject({ quantity: 2 });
});

test('What was made and deleted offline is never sent; movements outlive their item, and items their section', async () => {
  scene.device.isOnline = false;
  const { id: shelf } = await scene.tab.warehouse.offlineCreateSection(scene.workspaceId, 'Опечатка', 0);
  await scene.tab.warehouse.offlineCreateAsset(scene.workspaceId, { name: 'Кабель', section_id: shelf });
  expect(await (await import('./unsentRows.ts')).withdrawQueuedRow(shelf)).toBe(true);
  const id = await createItem('Опечатка');
  await scene.tab.warehouse.offlineUpdateAsset(scene.workspaceId, id, { name: 'Опечатка 2' });
  await issue(id, 1);
  // The item has not reached the server, so its creation and edit can simply be dropped, and the
  // deletion is complete even without a network: `offline: false`. Its movement stays queued, as
  // it records something that happened.
  expect(await scene.tab.warehouse.offlineDeleteAsset(scene.workspaceId, id)).toEqual({ offline: false });
  scene.device.isOnline = true;
  // Two entries remain: the item whose section was withdrawn, and the movement whose item was.
  // Each arrives without the reference that it lost.
  expect(await scene.tab.flush('')).toEqual({ ok: 2, fail: 0, conflict: 0, merged: 0 });
  const { rows } = await scene.server.database.query(
    `select (select string_agg(name, ', ') from public.assets where workspace_id = $1) as items,
       (select count(*)::int from public.inventory_events where workspace_id = $1 and asset_id is null) as movements`,
    [scene.workspaceId],
  );
  expect(rows).toEqual([{ items: 'Кабель', movements: 1 }]);
});

test('A movement that still waits outlives its item, which is deleted meanwhile', async () => {
  const id = await createItem();
  scene.device.isOnline = false;
  const { id: movement } = await issue(id, 4);
  scene.device.isOnline = true;
  await scene.tab.warehouse.offlineDeleteAsset(scene.workspaceId, id);
  // The movement was queued while its item existed and is sent after the item has gone. It has to
  // arrive with its amount of 4 and no item, instead of being refused for pointing at a missing
  // row.
  expect(await scene.tab.flush('')).toMatchObject({ fail: 0, conflict: 0 });
  const kept = 'select quantity_change::int as taken, asset_id from public.inventory_events where id = $1';
  expect((await scene.server.database.query(kept, [movement])).rows).toEqual([{ taken: 4, asset_id: null }]);
  expect(await onServer(id)).toEqual({ quantity: Number.NaN });
});

test('Items that are made in a deleted section, or moved there, arrive and stand outside the sections', async () => {
  const { id: shelf } = await scene.tab.warehouse.offlineCreateSection(scene.workspaceId, 'Склад 2', 0);
  const moved = await createItem();
  scene.device.isOnline = false;
  await scene.tab.warehouse.offlineUpdateAsset(scene.workspaceId, moved, { section_id: shelf });
  const { id: made } = await scene.tab.warehouse.offlineCreateAsset(scene.workspaceId, {
    name: 'Шуруп',
    quantity: 5,
    section_id: shelf,
  });
  await issue(made, 1);
  // The section goes straight from the database, so the queued entries still name it. All three
  // must arrive nevertheless: the edit, the new item and its movement, which leaves 5 − 1 = 4.
  await scene.server.database.query('delete from public.asset_sections where id = $1', [shelf]);
  scene.device.isOnline = true;
  expect(await scene.tab.flush(scene.workspaceId)).toEqual({ ok: 3, fail: 0, conflict: 0, merged: 0 });
  expect(await onServer(moved)).toMatchObject({ section_id: null });
  expect(await onServer(made)).toMatchObject({ section_id: null, quantity: 4 });
});

test('An edit of a row that is gone is reported once and not tried for ever', async () => {
  const id = await createItem();
  scene.device.isOnline = false;
  await scene.tab.warehouse.offlineUpdateAsset(scene.workspaceId, id, { name: 'Поздно' });
  await scene.server.database.query('delete from public.assets where id = $1', [id]);
  scene.device.isOnline = true;
  expect(await scene.tab.flush(scene.workspaceId)).toMatchObject({ fail: 1 });
  // The second flush finds nothing to fail: an entry that was refused for good must not be tried
  // again, or the person would get the same report with every flush.
  expect(await scene.tab.flush(scene.workspaceId)).toMatchObject({ fail: 0 });
  expect(scene.device.conflicts).toHaveLength(1);
});

test('A refusal keeps its own reason, whatever words it holds', async () => {
  const reason = 'Нельзя изменить: позицию не нашла инвентаризация.';
  await scene.server.database.query(
    `create function public.refuse_item() returns trigger language plpgsql as $$ begin raise '${reason}'; end $$`,
  );
  // The trigger fires for this one name, so other items are still accepted. Its text speaks of
  // something not being found, yet it must reach the person unchanged and not be replaced by a
  // general message.
  await scene.server.database.query(
    `create trigger refuse_item before insert on public.assets for each row when (new.name = 'Спорная')
     execute function public.refuse_item()`,
  );
  scene.device.isOnline = false;
  await scene.tab.warehouse.offlineCreateAsset(scene.workspaceId, { name: 'Спорная' });
  scene.device.isOnline = true;
  await scene.tab.flush(scene.workspaceId);
  expect(scene.device.conflicts).toMatchObject([{ message: reason }]);
});

test('A draft for a space that has shut its person out is reported once, in words', async () => {
  scene.device.isOnline = false;
  // A random workspace id stands for a space in which the person has no rights. The refusal must
  // come out as a readable sentence, and the second flush must not repeat it.
  await scene.tab.warehouse.offlineCreateAsset(randomUUID(), { name: 'Кабель' });
  scene.device.isOnline = true;
  expect(await scene.tab.flush('')).toMatchObject({ fail: 1 });
  expect(await scene.tab.flush('')).toMatchObject({ fail: 0 });
  expect(scene.device.conflicts).toMatchObject([{ message: 'У вас нет доступа к этому действию.' }]);
});

test('The next person on the device neither sends nor sees the drafts of the one before', async () => {
  const id = await createItem();
  scene.device.isOnline = false;
  await issue(id, 3);
  scene.device.isOnline = true;
  const other = await scene.device.signIn('Пётр Второй');
  // The tab is opened after the second sign-in, so it starts as the new person on the same device
  // storage. An empty count shows that the draft is hidden from them, and the unchanged 10 that
  // flushing did not send it.
  const otherTab = await scene.device.openTab();
  expect(await otherTab.queue.countPendingMutations('')).toBe(0);
  await otherTab.flush('');
  expect(await onServer(id)).toMatchObject({ quantity: 10 });
  expect(other.workspaceId).not.toBe(scene.workspaceId);
});

test.each(['not sent', 'answer lost', 'gateway answers', 'sent twice'] as const)(
  'A movement arrives once: %s',
  async (fate) => {
    const id = await createItem();
    // The reads before the write get through.
    const fetchNow = globalThis.fetch;
    vi.stubGlobal('fetch', (input: string, init: RequestInit) => {
      // The fate is set at the moment the movement itself is posted; set any earlier, it would be
      // used up by a read.
      if (init.method === 'POST' && String(input).includes('inventory_events')) scene.device.fates = [fate];
      return fetchNow(input, init);
    });
    // A request that is sent twice still brings an answer, so the movement counts as delivered.
    // After the other three the device has no usable answer and queues it, even where the server
    // has already stored it. The flush must then settle it without taking the 4 a second time, on
    // the server and in the local copy alike.
    expect(await issue(id, 4)).toMatchObject({ offline: fate !== 'sent twice' });
    vi.stubGlobal('fetch', fetchNow);
    await scene.tab.flush(scene.workspaceId);
    expect(await onServer(id)).toMatchObject({ quantity: 6 });
    expect((await scene.tab.warehouse.loadLocalWarehouse(scene.workspaceId)).assets[0]).toMatchObject({ quantity: 6 });
  },
);

test('While the session can’t be renewed, drafts wait instead of being refused as a stranger’s', async () => {
  const id = await createItem();
  scene.device.isOnline = false;
  await issue(id, 1);
  scene.device.isOnline = true;

  scene.device.expireSession();
  // Faking `Date` alone leaves real timers and promises running. Each attempt to renew the session
  // moves the clock on by a minute, so retries that are limited in time end without a real wait.
  // Status 503 says that the service is down for now, not that the session is void.
  vi.useFakeTimers({ toFake: ['Date'] });
  const fetchNow = globalThis.fetch;
  vi.stubGlobal('fetch', async (input: string, init: RequestInit) => {
    if (!String(input).includes('/token')) return fetchNow(input, init);
    vi.setSystemTime(Date.now() + 60_000);
    return new Response('', { status: 503 });
  });
  const tab = await scene.device.openTab();
  await tab.flush(scene.workspaceId);
  expect(scene.device.conflicts).toEqual([]);

  vi.stubGlobal('fetch', fetchNow);
  // Ten minutes later the renewal gets through, and the same draft goes out. Had it been sent
  // without a valid session, it would have been refused and reported instead of waiting.
  vi.setSystemTime(Date.now() + 600_000);
  expect(await tab.flush(scene.workspaceId)).toMatchObject({ ok: 1 });
  vi.useRealTimers();
});

test('Who was signed out from another device is told, and what they wrote waits for their return', async () => {
  const id = await createItem();
  const events: string[] = [];
  scene.tab.supabase.auth.onAuthStateChange((event) => void events.push(event));
  // Removing the sessions on the server is how a sign-out from another device looks from here. The
  // device learns of it when it next needs the server, so the movement is queued and the event is
  // awaited, not expected at once.
  await scene.server.database.query('delete from auth.sessions where user_id = $1', [scene.userId]);
  expect(await issue(id, 1)).toMatchObject({ offline: true });
  await vi.waitFor(() => expect(events).toContain('SIGNED_OUT'));
  await scene.tab.flush(scene.workspaceId);
  expect(scene.device.conflicts).toEqual([]);

  // The same person returns with a new session, and the waiting movement goes out: 10 − 1 = 9.
  await scene.tab.supabase.auth.setSession(await scene.server.openSession(scene.userId));
  await scene.tab.flush(scene.workspaceId);
  expect(await onServer(id)).toMatchObject({ quantity: 9 });
});

test('What was written offline goes out by itself when the connection returns', async () => {
  // Node has no `document`, so a bare event target that reports itself visible takes its place
  // before the automatic sending starts.
  vi.stubGlobal('document', Object.assign(new EventTarget(), { visibilityState: 'visible' }));
  const { startOfflineAutoFlush } = await import('./autoFlush.ts');
  const stop = startOfflineAutoFlush(() => scene.workspaceId);
  const id = await createItem();
  scene.device.isOnline = false;
  await issue(id, 1);
  scene.device.isOnline = true;
  window.dispatchEvent(new Event('online'));
  // Nobody calls `flush` here and the event gives no promise to wait for, so the database is asked
  // repeatedly until the balance has changed.
  await vi.waitFor(async () => expect(await onServer(id)).toMatchObject({ quantity: 9 }));
  stop();
});

test('A held edit goes to the team when it is confirmed, or is taken back', async () => {
  const { cancelQueuedMutation, findHoldMarker, sendQueuedToTeam, stripHoldMarker } = await import('./heldEdits.ts');
  const id = await createItem();
  scene.device.isOnline = false;
  await scene.tab.warehouse.offlineUpdateAsset(scene.workspaceId, id, { name: 'Первая правка' });
  await scene.tab.warehouse.offlineUpdateAsset(scene.workspaceId, id, { name: 'Вторая правка' });
  // Sorted by time of creation, so that the first entry is the first edit: it is the one to be
  // confirmed, and the second is taken back.
  const entries = (await scene.tab.queue.readLiveMutations(scene.workspaceId)).sort((a, b) =>
    a.createdAt < b.createdAt ? -1 : 1,
  );
  const description = `Осмотр doroz-hold:${entries[0].id}`;
  // Confirming needs the network and must fail with a clear message. The entry has to survive
  // that, as the same one is sent successfully below.
  await expect(sendQueuedToTeam(entries[0].id)).rejects.toThrow('Нужна сеть');
  await cancelQueuedMutation(entries[1].id);
  scene.device.isOnline = true;

  // The id travels inside the description, and `findHoldMarker` gets it back from there. The text
  // shown to people must lose the marker together with the space before it.
  await sendQueuedToTeam(findHoldMarker(description) ?? '');
  expect(await onServer(id)).toMatchObject({ name: 'Первая правка' });
  expect(stripHoldMarker(description)).toBe('Осмотр');
});
