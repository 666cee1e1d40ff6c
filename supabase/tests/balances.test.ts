/*
 * Checks that item quantities stay in step with their movements when several people write at once,
 * when items are deleted and when they are written back. The team and its space are gathered once
 * and shared by the tests, so each test creates its own items and looks them up by id. The first
 * test makes random plans of writes and recomputes the balances itself; the others follow one
 * fixed story each.
 */
import { randomUUID } from 'node:crypto';
import fc from 'fast-check';
import { expect, test } from 'vitest';
import { itemsOfDay, type ReportAsset, type ReportEvent, stockAsOf } from '../../src/reports/warehouseRows.ts';
import { gatherParallelTeam } from './parallelTeam.ts';
import { dataOf } from './people.ts';

const { people, space } = await gatherParallelTeam();

/**
 * The effect of each type on the balance. The padded, capitalised " ВОЗВРАТ " must count like a
 * plain return, and zero marks types that leave the quantity alone.
 */
const SIGNS = {
  received: 1,
  Приёмка: 1,
  ' ВОЗВРАТ ': 1,
  issued: -1,
  consumed: -1,
  written_off: -1,
  transferred: 0,
  log: 0,
};
type EventType = keyof typeof SIGNS;

const ITEMS = 3;
/**
 * Whole hundredths from -500 to 5000 give quantities from -5 to 50 with at most two decimals.
 * Negative ones are included because the sign comes from the type, not from the number.
 */
const movement = fc.record({
  item: fc.nat(ITEMS - 1),
  event_type: fc.constantFrom(...(Object.keys(SIGNS) as EventType[])),
  quantity_change: fc.integer({ min: -500, max: 5000 }).map((hundredths) => hundredths / 100),
});
/**
 * `writer` runs from 0 to 3, so at least four people are needed. `added` is never empty, because
 * the change and the deletion both work on its first row.
 */
const writes = fc.array(
  fc.record({
    writer: fc.nat(3),
    /** Written together: a transfer of money is two movements. */
    added: fc.array(movement, { minLength: 1, maxLength: 4 }),
    changed: fc.option(movement),
    deleted: fc.boolean(),
  }),
  { minLength: 4, maxLength: 16 },
);

test('a balance is what the item began with and what its movements say, whoever wrote them at once', async () => {
  await fc.assert(
    fc.asyncProperty(writes, async (plan) => {
      // New ids in each run keep the runs from touching each other's items. The starting
      // quantities are 0, 10 and 20.
      const items = Array.from({ length: ITEMS }, (_, place) => ({
        id: randomUUID(),
        workspace_id: space,
        name: `Позиция ${place}`,
        quantity: place * 10,
      }));
      await dataOf(people[0].client.from('assets').insert(items));
      // Replaces the item's position with its id. A change may thus carry a movement over to
      // another item, and then both balances have to follow.
      const rowOf = ({ item, ...rest }: { item: number }) => ({ ...rest, asset_id: items[item].id });

      // The plans run against each other, while inside one plan the insert, the change and the
      // deletion keep their order. single() makes a change or deletion that hits no row fail the
      // run.
      await Promise.all(
        plan.map(async ({ writer, added, changed, deleted }) => {
          const movements = () => people[writer].client.from('inventory_events');
          const rows = added.map((row) => ({ id: randomUUID(), workspace_id: space, ...rowOf(row) }));
          await dataOf(movements().insert(rows).select('id'));
          if (changed) await dataOf(movements().update(rowOf(changed)).eq('id', rows[0].id).select('id').single());
          if (deleted) await dataOf(movements().delete().eq('id', rows[0].id).select('id').single());
        }),
      );

      const ids = items.map(({ id }) => id);
      const stored = await dataOf(people[0].client.from('assets').select('id, quantity').in('id', ids));
      const left = await dataOf(people[0].client.from('inventory_events').select().in('asset_id', ids));
      for (const { id, quantity } of items) {
        // Recomputed from the movements that survived: an item that began with 10, received 5.5
        // and issued -2 must hold 10 + 5.5 - 2 = 13.5. Nothing stops at zero, so a balance may be
        // negative.
        const effect = left
          .filter(({ asset_id }) => asset_id === id)
          .reduce((sum, row) => sum + SIGNS[row.event_type as EventType] * Math.abs(row.quantity_change), 0);
        // Compared with a tolerance, since the sum here is made in floating point.
        expect(stored.find((row) => row.id === id)?.quantity).toBeCloseTo(quantity + effect, 6);
      }
    }),
    { numRuns: 40 },
  );
});

test('an item form opened before a movement can no longer write the old quantity back', async () => {
  const [anna, boris] = people;
  const asset = { workspace_id: space, name: 'Кабель', quantity: 10 };
  const item = await dataOf(anna.client.from('assets').insert(asset).select().single());
  const move = (created_at: string) =>
    dataOf(
      boris.client
        .from('inventory_events')
        .insert({ workspace_id: space, asset_id: item.id, event_type: 'transferred', quantity_change: 1, created_at })
        .select('id'),
    );
  // One second ahead, so that the movement is later than the item's own updated_at.
  const now = new Date(Date.now() + 1000).toISOString().replace('Z', '+00:00');
  await move(now);
  const save = { quantity: 10, name: 'Кабель ВВГ' };
  // The update applies only while updated_at is still the value that was read. The movement has
  // changed it, though a transfer leaves the quantity at 10, so no row matches and the new name is
  // not saved either.
  const guarded = anna.client.from('assets').update(save).eq('id', item.id).eq('updated_at', item.updated_at);
  expect(await dataOf(guarded.select('id'))).toEqual([]);

  // The writer's device gave its copy of the item the time of the movement.
  const moved = await dataOf(anna.client.from('assets').select('updated_at').eq('id', item.id).single());
  expect(new Date(moved.updated_at)).toEqual(new Date(now));
});

test('a deleted item keeps its movements, and none can join it', async () => {
  const [anna] = people;
  const asset = { workspace_id: space, name: 'Песок' };
  const { id } = await dataOf(anna.client.from('assets').insert(asset).select('id').single());
  const movement = {
    workspace_id: space,
    asset_id: id,
    asset_name: 'Песок',
    event_type: 'received',
    quantity_change: 5,
  };
  const event = await dataOf(anna.client.from('inventory_events').insert(movement).select('id').single());
  await dataOf(anna.client.from('assets').delete().eq('id', id).select('id').single());
  const kept = await dataOf(anna.client.from('inventory_events').select().eq('id', event.id).single());
  expect(kept).toMatchObject({ asset_id: null, asset_name: 'Песок' });
  // The same object still carries the id of the deleted item, so this insert is refused, whereas
  // the earlier movement just lost its asset_id.
  const { error } = await anna.client.from('inventory_events').insert(movement);
  expect(error?.message).toBe('Позиция недоступна или удалена.');
});

test('an item that is written back under its id is one, on past days too, and has its movements again', async () => {
  const { client } = people[0];
  const safe = { id: randomUUID(), workspace_id: space, name: 'Сейф', kind: 'account', unit: '₽', quantity: 20_000 };
  await dataOf(
    client
      .from('assets')
      .insert({ ...safe, created_at: '2026-03-01T09:00:00Z' })
      .select('id'),
  );
  const pay = (quantity_change: number) =>
    dataOf(
      client
        .from('inventory_events')
        .insert({ workspace_id: space, asset_id: safe.id, event_type: 'consumed', quantity_change })
        .select('id'),
    );
  // Returns a list so that an item counted twice, once as present and once as deleted, would show
  // up as a second number.
  const balances = async (day?: string) => {
    const rows = async <Row>(table: string, ofItem: string) =>
      (await dataOf(client.from(table).select().eq(ofItem, safe.id))) as Row[];
    const deletedItems = await rows<{ item: ReportAsset; deleted_at: string }>('deleted_items', 'id');
    const warehouse = {
      assets: await rows<ReportAsset>('assets', 'id'),
      deletedItems: deletedItems.map(({ item, deleted_at }) => ({ ...item, deleted_at })),
    };
    const events = await rows<ReportEvent>('inventory_events', 'asset_id');
    return stockAsOf(itemsOfDay(warehouse, day), events, day).map(({ quantity }) => quantity);
  };

  await pay(500);
  const [row] = await dataOf(client.from('assets').select().eq('id', safe.id));
  await dataOf(client.from('assets').delete().eq('id', safe.id).select('id'));
  // The row goes back with its old id and the quantity it had after the first payment, 19,500.
  await dataOf(client.from('assets').insert(row).select('id'));
  await pay(300);
  // Today's balance is 20,000 - 500 - 300 = 19,200. Getting back to 20,000 for 10 March takes both
  // payments, and the first is found only if its asset_id was restored, since events are read by
  // that column.
  expect([await balances(), await balances('2026-03-10')]).toEqual([[19_200], [20_000]]);
});
