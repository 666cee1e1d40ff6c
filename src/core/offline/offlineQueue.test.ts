import { afterAll, beforeAll, beforeEach, expect, test, vi } from 'vitest';
import { startTestServer, type TestServer } from '../../../server/testing/testServer.ts';
import { createOfflineDevice } from '../testing/offlineDevice.ts';
import type { Asset } from '../warehouse/warehouseTypes.ts';

let server: TestServer;
let device: Awaited<ReturnType<typeof createOfflineDevice>>;
let workspaceId: string;
let tab: Awaited<ReturnType<typeof device.openTab>>;

beforeAll(async () => {
  server = await startTestServer();
}, 60_000);
afterAll(async () => {
  vi.unstubAllGlobals();
  await server.close();
});
beforeEach(async () => {
  vi.unstubAllGlobals();
  device = await createOfflineDevice(server);
  ({ workspaceId } = await device.signIn());
  tab = await device.openTab();
}, 20_000);

async function onServer(id: string): Promise<Asset> {
  const { rows } = await server.database.query<Asset>('select * from public.assets where id = $1', [id]);
  return { ...rows[0], quantity: Number(rows[0]?.quantity) };
}

const changeByOther = (id: string, name: string) =>
  server.database.query('update public.assets set name = $2, updated_at = clock_timestamp() where id = $1', [id, name]);

const createItem = async (name = 'Кабель', quantity = 10) =>
  (await tab.warehouse.offlineCreateAsset(workspaceId, { name, quantity })).id;

const issue = (asset_id: string, quantity_change: number) =>
  tab.warehouse.offlineCreateInventoryEvent(workspaceId, {
    asset_id,
    event_type: 'issued',
    quantity_change,
    source_location: 'Склад',
    target_location: 'Бригада',
  });

test('Several offline edits and movements of one item all arrive, and the next offline edit fits too', async () => {
  const id = await createItem();
  for (const name of ['Кабель ВВГ', 'Кабель ВВГнг']) {
    device.isOnline = false;
    await tab.warehouse.offlineUpdateAsset(workspaceId, id, { name });
    await issue(id, 2);
    await tab.warehouse.offlineUpdateAsset(workspaceId, id, { description: `бухта ${name}` });
    device.isOnline = true;
    expect(await tab.flush(workspaceId)).toEqual({ ok: 3, fail: 0, conflict: 0, merged: 0 });
  }
  expect(await onServer(id)).toMatchObject({ name: 'Кабель ВВГнг', description: 'бухта Кабель ВВГнг', quantity: 6 });
  expect(device.conflicts).toEqual([]);
});

test('An offline edit of an item that somebody else has changed is reported and loses neither version', async () => {
  const id = await createItem();
  device.isOnline = false;
  await issue(id, 1);
  await tab.warehouse.offlineUpdateAsset(workspaceId, id, { name: 'Моё имя' });
  await changeByOther(id, 'Чужое имя');
  device.isOnline = true;

  expect(await tab.flush(workspaceId)).toEqual({ ok: 1, fail: 0, conflict: 1, merged: 0 });
  expect(await onServer(id)).toMatchObject({ name: 'Чужое имя', quantity: 9 });
  expect(device.conflicts).toMatchObject([{ rowId: id, payload: { name: 'Моё имя' } }]);
  expect(await tab.queue.readMutations(['conflict'])).toMatchObject([{ payload: { name: 'Моё имя' } }]);
});

test('A new item that the server refuses holds back what was written on top of it', async () => {
  device.isOnline = false;
  const { id: sectionId } = await tab.warehouse.offlineCreateSection(workspaceId, 'Крепёж', 0);
  const { id } = await tab.warehouse.offlineCreateAsset(workspaceId, {
    name: 'Шуруп',
    quantity: 5,
    section_id: sectionId,
  });
  await tab.warehouse.offlineUpdateAsset(workspaceId, id, { name: 'Шуруп 4×40' });
  await issue(id, 1);
  await server.database.query('insert into public.asset_sections (workspace_id, name) values ($1, $2)', [
    workspaceId,
    'крепеж',
  ]);
  device.isOnline = true;

  expect(await tab.flush(workspaceId)).toMatchObject({ ok: 0, fail: 1 });
  expect(await tab.queue.countPendingMutations(workspaceId)).toBe(4);
  await tab.warehouse.offlineUpdateSection(workspaceId, sectionId, { name: 'Крепёж 2' });
  await vi.waitFor(async () => {
    await tab.flush(workspaceId);
    expect(await tab.queue.countPendingMutations(workspaceId)).toBe(0);
  });
  expect(await onServer(id)).toMatchObject({ name: 'Шуруп 4×40', quantity: 4, section_id: sectionId });
});

test('An edit of a row that is gone is reported once and not tried for ever', async () => {
  const id = await createItem();
  device.isOnline = false;
  await tab.warehouse.offlineUpdateAsset(workspaceId, id, { name: 'Поздно' });
  await server.database.query('delete from public.assets where id = $1', [id]);
  device.isOnline = true;
  expect(await tab.flush(workspaceId)).toMatchObject({ fail: 1 });
  expect(await tab.flush(workspaceId)).toMatchObject({ fail: 0 });
  expect(device.conflicts).toHaveLength(1);
});

test('The next person on the device neither sends nor sees the drafts of the one before', async () => {
  const id = await createItem();
  device.isOnline = false;
  await issue(id, 3);
  device.isOnline = true;
  const other = await device.signIn('Пётр Второй');
  const otherTab = await device.openTab();
  expect(await otherTab.queue.countPendingMutations('')).toBe(0);
  await otherTab.flush('');
  expect(await onServer(id)).toMatchObject({ quantity: 10 });
  expect(other.workspaceId).not.toBe(workspaceId);
});

test.each(['not sent', 'answer lost'] as const)('A movement whose request is %s arrives once', async (fate) => {
  const id = await createItem();
  // The reads before the write get through.
  const fetchNow = globalThis.fetch;
  vi.stubGlobal('fetch', (input: string, init: RequestInit) => {
    if (init.method === 'POST' && String(input).includes('inventory_events')) device.fates = [fate];
    return fetchNow(input, init);
  });
  expect(await issue(id, 4)).toMatchObject({ offline: true });
  vi.stubGlobal('fetch', fetchNow);
  await tab.flush(workspaceId);
  expect(await onServer(id)).toMatchObject({ quantity: 6 });
  expect((await tab.warehouse.loadLocalWarehouse(workspaceId)).assets[0]).toMatchObject({ quantity: 6 });
});

test('What was written offline goes out by itself when the connection returns', async () => {
  vi.stubGlobal('document', Object.assign(new EventTarget(), { visibilityState: 'visible' }));
  const { startOfflineAutoFlush } = await import('./autoFlush.ts');
  const stop = startOfflineAutoFlush(() => workspaceId);
  const id = await createItem();
  device.isOnline = false;
  await issue(id, 1);
  device.isOnline = true;
  window.dispatchEvent(new Event('online'));
  await vi.waitFor(async () => expect(await onServer(id)).toMatchObject({ quantity: 9 }));
  stop();
});

test('A held edit goes to the team when it is confirmed, or is taken back', async () => {
  const { cancelQueuedMutation, findHoldMarker, sendQueuedToTeam, stripHoldMarker } = await import('./heldEdits.ts');
  const id = await createItem();
  device.isOnline = false;
  await tab.warehouse.offlineUpdateAsset(workspaceId, id, { name: 'Первая правка' });
  await tab.warehouse.offlineUpdateAsset(workspaceId, id, { name: 'Вторая правка' });
  const entries = (await tab.queue.readLiveMutations(workspaceId)).sort((a, b) => (a.createdAt < b.createdAt ? -1 : 1));
  const description = `Осмотр doroz-hold:${entries[0].id}`;
  await expect(sendQueuedToTeam(entries[0].id)).rejects.toThrow('Нужна сеть');
  await cancelQueuedMutation(entries[1].id);
  device.isOnline = true;

  await sendQueuedToTeam(findHoldMarker(description) ?? '');
  expect(await onServer(id)).toMatchObject({ name: 'Первая правка' });
  expect(stripHoldMarker(description)).toBe('Осмотр');
});
