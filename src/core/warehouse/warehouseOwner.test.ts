/*
 * Drives the warehouse through a simulated device whose connection can fail, while SQL changes the
 * server directly. The first tests measure traffic: after one full read, a later read may carry
 * little more than what has changed. The group on 300 days subscribes to the owner itself, to see
 * the states between the start and the end of a long load. The last two tests check how writes
 * still waiting on the device are merged with the server's rows.
 */
import { beforeEach, describe, expect, test, vi } from 'vitest';
import { offlineScene } from '../testing/offlineDevice.ts';
import { addMoscowDays } from '../time/moscowDays.ts';

const scene = offlineScene();

/**
 * Binds the space's id as $1, so each statement has to mention $1: Postgres refuses a bound value
 * that the text does not use.
 */
const sql = (text: string) => scene.server.database.query(text, [scene.workspaceId]);
/**
 * Imports at the time of the call, so a read uses the module instance loaded then and not one
 * bound when the tests began.
 */
const read = async () => (await import('./readWarehouse.ts')).readWarehouse(scene.workspaceId, { movements: true });
const quantityOf = async (id: string) => (await read()).assets.find((asset) => asset.id === id)?.quantity;

/** How many characters the server sends while the work runs. */
async function trafficOf(work: () => Promise<unknown>): Promise<number> {
  const fetchNow = globalThis.fetch;
  let characters = 0;
  vi.stubGlobal('fetch', async (...request: Parameters<typeof fetch>) => {
    const answer = await fetchNow(...request);
    // A body can be read only once, so the count takes a clone and the caller gets the answer
    // unread. Length counts characters, not bytes: a Cyrillic letter is one here and two in UTF-8.
    const { length } = await answer.clone().text();
    // Not `characters += await …`: that would forget what has been counted meanwhile.
    characters += length;
    return answer;
  });
  await work();
  vi.stubGlobal('fetch', fetchNow);
  return characters;
}

test('Whatever others add, change or delete arrives, at a small part of the cost of the whole warehouse', async () => {
  await sql(`insert into public.assets (workspace_id, name, quantity)
    select $1, 'Позиция ' || n, 100 from generate_series(1000, 2499) n`);
  // The last two digits of the name give the age in days: 'Позиция 1050' moved 50 days ago. The
  // 1500 movements thus spread over 100 days, 15 on each.
  await sql(`insert into public.inventory_events (workspace_id, asset_id, event_type, quantity_change, created_at)
    select $1, id, 'issued', 1, now() - right(name, 2)::int * interval '1 day' from public.assets where workspace_id = $1`);
  const whole = await trafficOf(read);
  const before = await read();
  expect([before.assets.length, before.events.length]).toEqual([1500, 1500]);

  // None of them moves a time of change forward: an old movement has none, and offline edits bring their own.
  await sql(`update public.inventory_events set note = 'исправлено'
    where asset_id = (select id from public.assets where workspace_id = $1 and name = 'Позиция 1050')`);
  await sql(`delete from public.inventory_events
    where asset_id = (select id from public.assets where workspace_id = $1 and name = 'Позиция 1070')`);
  await sql(`update public.assets set name = 'Анкер', updated_at = '2020-01-01'
    where workspace_id = $1 and name = 'Позиция 2000'`);
  await sql(`delete from public.assets where workspace_id = $1 and name = 'Позиция 1001'`);
  // The read measured here is the one that has to bring in the four changes; the next one supplies
  // the values to compare.
  expect(await trafficOf(read)).toBeLessThan(whole / 10);

  const { assets, events, deletedItems } = await read();
  expect(deletedItems).toMatchObject([{ name: 'Позиция 1001' }]);
  expect(assets.slice(0, 3).map(({ name }) => name)).toEqual(['Анкер', 'Позиция 1000', 'Позиция 1002']);
  // Issuing 1 takes an item from 100 to 99, so only the item whose movement was deleted stands at
  // 100 again.
  expect(assets.filter(({ quantity }) => quantity === 100)).toMatchObject([{ name: 'Позиция 1070' }]);
  expect(events.filter(({ note }) => note)).toHaveLength(1);
  const times = events.map(({ created_at }) => Date.parse(created_at));
  // 1500 less the one movement deleted: that of the deleted item 'Позиция 1001' stays. The second
  // half checks that the order is newest first.
  expect([times.length, times]).toEqual([1499, times.toSorted((a, b) => b - a)]);
  // Compares identity, not content: a read that finds no news must give the same array again.
  expect((await read()).assets).toBe(assets);

  // A new tab without a connection has only the device's copy to read from, so this proves that
  // the changes were stored as well as shown.
  await scene.device.openTab();
  scene.device.isOnline = false;
  expect(await read()).toEqual({ assets, events, deletedItems, sections: [], hasStock: true, missingDay: '' });
});

test('Whatever a day, a shelf of ids or the list of sections holds, it arrives, and is read once', async () => {
  await sql(`insert into public.inventory_events (workspace_id, event_type, quantity_change, note)
    select $1, 'received', n, repeat('ы', 45000) from generate_series(1, 200) n`);
  // The ids differ only in their last digits, so all 200 rows share one long prefix. Their
  // descriptions come to 200 × 45,000 = 9 million characters.
  await sql(`insert into public.assets (id, workspace_id, name, description)
    select ('ab' || lpad(n::text, 30, '0'))::uuid, $1, n, repeat('ы', 45000) from generate_series(1, 200) n`);
  await sql(`insert into public.asset_sections (workspace_id, name)
    select $1, repeat('ы', 1900) || n from generate_series(1, 4500) n`);
  const { events, assets, sections } = await read();
  expect([events.length, assets.length, sections.length]).toEqual([200, 200, 4500]);
  expect(events[0]?.note).toHaveLength(45_000);
  // Three of the long notes alone would make 135,000 characters, so hardly any row can be sent
  // again within this limit.
  expect(await trafficOf(read)).toBeLessThan(100_000);
});

describe('300 days of movements', () => {
  const DAYS = 300;
  beforeEach(async () => {
    await sql(`insert into public.assets (workspace_id, name, quantity) values ($1, 'Болт', 5000)`);
    // Makes 300 × 12 = 3600 movements, all before today. The 5000 in stock cover them.
    await sql(`insert into public.inventory_events (workspace_id, asset_id, event_type, quantity_change, created_at)
      select $1, id, 'issued', 1, date_trunc('day', now()) - day * interval '1 day'
      from public.assets, generate_series(1, ${DAYS}) day, generate_series(1, 12) where workspace_id = $1`);
  });
  const openOwner = async () => (await import('./warehouseOwner.ts')).warehouseOf(scene.workspaceId);

  test('The newest show first, and a visit that broke off goes on where it was', async () => {
    const asked: string[] = [];
    const fetchNow = globalThis.fetch;
    vi.stubGlobal('fetch', async (...request: Parameters<typeof fetch>) => {
      // Waits for the answer before noting the names, so a request that fails for want of a
      // connection does not count as asked.
      const answer = await fetchNow(...request);
      const { p_list, p_names } = JSON.parse(String(request[1]?.body ?? '{}'));
      if (p_list === 'events') asked.push(...p_names);
      return answer;
    });
    const owner = await openOwner();
    // Cuts the connection as soon as the first movements show, which leaves the older days unread
    // and makes the refresh below reject.
    owner.subscribe(() => {
      if (owner.current().events.length > 0) scene.device.isOnline = false;
    });
    await expect(owner.refresh({ movements: true })).rejects.toThrow();
    const { hasMovementsSince } = await import('./heldWarehouse.ts');
    const { hasStock, events, missingDay } = owner.current();
    const days = new Set(events.map(({ created_at }) => created_at.slice(0, 10)));
    // Twelve movements for each day seen means that no day is shown in part.
    expect([hasStock, days.size * 12]).toEqual([true, events.length]);
    expect([...days].every((day) => day > missingDay)).toBe(true);
    // A set keeps the order of insertion and events run newest first, so this is the oldest day
    // held. If it is the 10th, the Moscow 10th begins at 21:00 UTC on the 9th, a day still
    // missing, while the 11th begins within the 10th.
    const lastDay = [...days].at(-1)!;
    // A day of Moscow begins in the evening before.
    expect(['', lastDay, addMoscowDays(lastDay, 1)].map((day) => hasMovementsSince({ missingDay }, day))).toEqual([
      false,
      false,
      true,
    ]);

    scene.device.isOnline = true;
    await scene.device.openTab();
    expect(await read()).toMatchObject({ missingDay: '', events: { length: DAYS * 12 } });
    // A name asked for in both visits would stand twice on the left and once on the right.
    expect(asked.toSorted()).toEqual([...new Set(asked)].sort());
  });

  test('Who asks for the stock alone does not wait for them', async () => {
    const owner = await openOwner();
    let missingThen: Promise<string> | undefined;
    owner.subscribe(() => {
      if (owner.current().events.length > 0) {
        // Only the first notice with movements starts this refresh. It notes what is missing when
        // it ends: an empty string would mean that it had waited for the whole history.
        missingThen ??= owner.refresh({}).then(() => owner.current().missingDay);
      }
    });
    await owner.refresh({ movements: true });
    expect(owner.current()).toMatchObject({ missingDay: '', events: { length: DAYS * 12 } });
    expect(await missingThen).not.toBe('');
  });
});

test('A movement that waits on the device counts once, whether it has reached the server or not', async () => {
  const { warehouse, flush } = scene.tab;
  const { id } = await warehouse.offlineCreateAsset(scene.workspaceId, { name: 'Болт', quantity: 10 });
  const issue = { asset_id: id, event_type: 'issued', source_location: 'Склад', target_location: 'Иванов' };
  await read();
  // The first issue reaches the server but its answer does not come back; the second never leaves.
  // Both must count once: 10 − 1 − 2 = 7, where counting the first twice would give 6.
  for (const [fate, quantity_change] of [
    ['answer lost', 1],
    ['not sent', 2],
  ] as const) {
    scene.device.fates = [fate];
    await warehouse.offlineCreateInventoryEvent(scene.workspaceId, { ...issue, quantity_change });
  }
  expect(await quantityOf(id)).toBe(7);
  expect((await read()).events).toHaveLength(2);
  await flush(scene.workspaceId);
  // Sending the queue repeats the first issue, which the server already has, and the quantity must
  // still be 7.
  expect(await quantityOf(id)).toBe(7);
});

test('A write that is taken back leaves the warehouse again, although the server never changed', async () => {
  const { warehouse } = scene.tab;
  const { id } = await warehouse.offlineCreateAsset(scene.workspaceId, { name: 'Болт', quantity: 10 });
  scene.device.fates = ['not sent'];
  const movement = await warehouse.offlineCreateInventoryEvent(scene.workspaceId, {
    asset_id: id,
    event_type: 'received',
    quantity_change: 5,
    source_location: 'Поставщик',
    target_location: 'Склад',
  });
  expect(await quantityOf(id)).toBe(15);
  // Nothing changes on the server here, so the read has to drop the waiting 5 by itself and return
  // from 15 to 10.
  await (await import('../offline/heldEdits.ts')).cancelQueuedRow(movement.id);
  expect(await read()).toMatchObject({ assets: [{ quantity: 10 }], events: [] });
});
