/*
 * Calls writeTaskMaterials from tabs that are online, offline or racing each other, and checks the
 * outcome in the server's tables. Every test gets a new card with 10 in stock and a task whose
 * description holds the planned lines. A null answer means that nothing stood in the way;
 * otherwise the answer is the sentence for the user. Stock is read straight from the server's
 * database, so queued movements show up there only after they are sent.
 */
import { beforeEach, expect, test } from 'vitest';
import { offlineScene } from '../../testing/offlineDevice.ts';
import type { Asset } from '../../warehouse/warehouseTypes.ts';
import { writeTaskResourceLines } from '../description/resourceLines.ts';
import type { ResourceLine } from './resourceLine.ts';

const scene = offlineScene();
let cable = '';

beforeEach(async () => {
  const { data } = await scene.tab.supabase
    .from('assets')
    .insert({ workspace_id: scene.workspaceId, name: 'Кабель', quantity: 10, unit: 'м' })
    .select('id')
    .single();
  cable = data?.id ?? '';
});

async function taskWith(...lines: Partial<ResourceLine>[]) {
  const full = { assetName: 'Кабель', assetId: cable, op: 'issued', source: 'Склад', target: 'Лесная', reason: '' };
  const description = writeTaskResourceLines(
    'Протянуть',
    lines.map((line) => ({ ...full, qty: 1, ...line }) as ResourceLine),
  );
  const { data } = await scene.tab.supabase
    .from('tasks')
    .insert({ workspace_id: scene.workspaceId, title: 'Щиток', description })
    .select('id,title,description')
    .single();
  if (!data) throw new Error('no task');
  return data;
}

/**
 * The tab is awaited before the import starts, since the spreads run left to right.
 */
const openTab = async () => ({ ...(await scene.device.openTab()), ...(await import('./writeMaterials.ts')) });

async function stock(): Promise<{ left: number; movements: number }> {
  const { rows } = await scene.server.database.query<{ left: number; movements: number }>(
    `select quantity::float as left, (select count(*)::int from public.inventory_events where asset_id = a.id) as movements
     from public.assets a where id = $1`,
    [cable],
  );
  return rows[0];
}

test('two lines of one item leave the stock once, whoever closes the task and however often', async () => {
  const task = await taskWith({ qty: 2 }, { qty: 3 });
  const { writeTaskMaterials } = await openTab();
  const { writeTaskMaterials: writeElsewhere } = await openTab();
  const materials = { workspaceId: scene.workspaceId, task };
  expect(await Promise.all([writeTaskMaterials(materials), writeElsewhere(materials)])).toEqual([null, null]);
  // A repeat after both writers are done must add nothing: 10 - 2 - 3 stays 5, with one movement
  // per line.
  expect(await writeTaskMaterials(materials)).toBeNull();
  expect(await stock()).toEqual({ left: 5, movements: 2 });
});

test('a connection that breaks between two lines loses none and doubles none', async () => {
  const task = await taskWith({ qty: 2 }, { qty: 3 });
  const tab = await openTab();
  const materials = { workspaceId: scene.workspaceId, task };
  scene.device.isOnline = false;
  // The device has no copy of the warehouse yet, so offline the item cannot be found, even by its
  // id.
  expect(await tab.writeTaskMaterials(materials)).toBe('Не нашла «Кабель» на складе');

  scene.device.isOnline = true;
  // Seeding reads the card from the server, so it has to happen while online; the offline calls
  // below need that copy to find the cable.
  await tab.warehouse.seedCanonicalWarehouse(scene.workspaceId, {
    assets: ((await tab.supabase.from('assets').select('*').eq('id', cable)).data ?? []) as Asset[],
  });
  scene.device.isOnline = false;
  expect(await tab.writeTaskMaterials(materials)).toBeNull();
  expect(await tab.writeTaskMaterials(materials)).toBeNull();
  scene.device.isOnline = true;
  // Before the queue is sent: its movements are known from the device's copy.
  expect(await tab.writeTaskMaterials(materials)).toBeNull();
  // Three calls have answered null by now, but sending the queue must bring the server two
  // movements only.
  await tab.flush(scene.workspaceId);
  expect(await stock()).toEqual({ left: 5, movements: 2 });
});

test('an item deleted since is found by its name among all, and nothing is written when something is missing', async () => {
  const { writeTaskMaterials } = await openTab();
  const write = async (...lines: Partial<ResourceLine>[]) =>
    writeTaskMaterials({ workspaceId: scene.workspaceId, task: await taskWith(...lines) });
  expect(await write({}, { qty: 40 })).toContain('Нельзя уйти в минус: «Кабель»');
  expect(await write({}, { target: '' })).toBe('Куда или кому выдать «Кабель»?');
  // The first line of both refused tasks could have been written alone; the unchanged stock shows
  // that one bad line holds back the whole task.
  expect(await stock()).toEqual({ left: 10, movements: 0 });
  expect(await write({ assetId: crypto.randomUUID() })).toBeNull();
  expect(await stock()).toEqual({ left: 9, movements: 1 });
});
