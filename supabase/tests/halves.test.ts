/*
 * Covers operations that are booked as two movements, such as transfers, goods carried between
 * shelves and debt payments. Tests book a pair, change or delete one half by its id, and check
 * through balances and notes that the other half followed. New accounts and goods are created
 * before each test, and items then points to their ids, so the helpers must be called inside a
 * test. The last tests make sure that ordinary movements are not taken for halves, and that
 * storing one stays fast.
 */
import { randomUUID } from 'node:crypto';
import { afterAll, beforeAll, beforeEach, describe, expect, test } from 'vitest';
import { startTestServer, type TestServer } from '../../server/testing/testServer.ts';
import { type Cast, gatherCast } from './cast.ts';
import { dataOf, refusalOf } from './people.ts';

let server: TestServer;
let cast: Cast;
const items: Record<string, string> = {};

beforeAll(async () => {
  server = await startTestServer();
  cast = await gatherCast(server);
});
afterAll(() => server.close());

beforeEach(async () => {
  // The two kinds of flour differ by a trailing space, so that they are separate keys in items.
  const rows = [
    { name: 'Касса', kind: 'account', quantity: 10_000 },
    { name: 'Банк', kind: 'account', quantity: 0 },
    { name: 'Сейф', kind: 'account', quantity: 9000 },
    { name: 'Орлов', kind: 'debt', quantity: 4000 },
    { name: 'Мука', kind: 'goods', quantity: 10 },
    { name: 'Мука ', kind: 'goods', quantity: 0 },
  ].map((item) => ({ ...item, workspace_id: cast.spaceId }));
  for (const { id, name } of await dataOf(cast.owner.client.from('assets').insert(rows).select())) items[name] = id;
});

const movements = () => cast.owner.client.from('inventory_events');
/**
 * Later values win, so more can replace the id, the places or the note. The defaults name the two
 * accounts, also for goods.
 */
const row = (name: string, event_type: string, quantity_change: number, more: object = {}) => ({
  ...{ id: randomUUID(), workspace_id: cast.spaceId, asset_id: items[name], asset_name: name },
  ...{ event_type, quantity_change, source_location: 'Касса', target_location: 'Банк', note: '', ...more },
});
type Row = ReturnType<typeof row>;

/**
 * Answers in the order of the names asked for, since the database promises no order; an item that
 * was deleted gives undefined.
 */
const balances = async (...names: string[]) => {
  const rows = await dataOf(cast.owner.client.from('assets').select('id, quantity').in('id', Object.values(items)));
  return names.map((name) => rows.find(({ id }) => id === items[name])?.quantity);
};
const notes = async (...rows: Row[]) => {
  const stored = await dataOf(
    movements()
      .select('id, note')
      .in(
        'id',
        rows.map(({ id }) => id),
      ),
  );
  return rows.map(({ id }) => stored.find((one) => one.id === id)?.note);
};
const change = (half: Row, patch: object) => movements().update(patch).eq('id', half.id).select('id');

async function transfer(amount = 6000): Promise<[Row, Row]> {
  const out = row('Касса', 'consumed', amount, { note: '[Перевод] Перевод на счёт Банк.' });
  const into = row('Банк', 'received', amount, { note: '[Перевод] Поступление со счёта Касса.' });
  // Both halves go in with one insert and carry the tag of a transfer in their notes.
  await dataOf(movements().insert([out, into]));
  return [out, into];
}

/** As the assistant and an offline queue send them: one after the other, under ids that differ in the last bit. */
async function relocation(quantity = 6): Promise<[Row, Row]> {
  const id = randomUUID();
  // Flips the lowest bit of the last hex digit, so an id ending in a gets a partner ending in b,
  // and one ending in 7 a partner ending in 6.
  const otherId = id.slice(0, -1) + (Number.parseInt(id.slice(-1), 16) ^ 1).toString(16);
  const halves = [
    row('Мука', 'issued', quantity, { id }),
    row('Мука ', 'received', quantity, { id: otherId }),
  ] as const;
  // Awaited one by one, the outgoing half first, so the pair has to be recognised across two
  // separate requests.
  for (const half of halves) await dataOf(movements().insert(half));
  return [...halves];
}

// Each row names the function that books the pair, the items it moves between, and what the first
// of them holds at the start; the second starts at zero.
describe.each([
  ['a transfer', transfer, ['Касса', 'Банк'], 10_000],
  ['goods carried to another shelf', relocation, ['Мука', 'Мука '], 10],
])('%s', (_, book, names, total) => {
  test.each([0, 1])('changes and vanishes whole by half %i', async (side) => {
    // Side 0 is the outgoing half and side 1 the incoming one.
    const half = (await book())[side];
    const quantity_change = total / 2;
    await dataOf(change(half, { quantity_change, note: 'на аренду' }));
    // Just one half was changed, from 6000 to 5000 for the transfer, yet both balances moved.
    expect(await balances(...names)).toEqual([total / 2, total / 2]);
    const deleted = await dataOf(movements().delete().eq('id', half.id).select('id'));
    // The answer names just the row that was asked for, although its partner disappears with it,
    // as the empty list below shows.
    expect(deleted).toHaveLength(1);
    expect(await balances(...names)).toEqual([total, 0]);
    expect(
      await dataOf(
        movements()
          .select('id')
          .in(
            'asset_id',
            names.map((name) => items[name]),
          ),
      ),
    ).toEqual([]);
  });

  test('stays a pair, and what would break it is refused in words', async () => {
    const [out, into] = await book();
    const refused = 'Операция записана двумя частями';
    // Each of these would leave a half without a fitting partner: a reversed direction, both
    // halves on one item, or a debt at the receiving end.
    expect(await refusalOf(change(out, { event_type: 'received' }))).toContain(refused);
    expect(await refusalOf(change(out, { asset_id: into.asset_id }))).toContain(refused);
    expect(await refusalOf(change(into, { asset_id: items.Орлов }))).toContain(refused);
    // One more than the source ever held, asked for through the receiving half, so the check has
    // to look at the other item.
    expect(await refusalOf(change(into, { quantity_change: total + 1 }))).toContain('столько нет');
    // The booked amounts stand, 4000 and 6000 or 4 and 6, so no refused change was applied in
    // part.
    expect(await balances(...names)).toEqual([total * 0.4, total * 0.6]);
  });
});

test('a transfer stays one whatever its note becomes, and moves to another account whole', async () => {
  const [out, into] = await transfer();
  // The old account gets its 6000 back and the new one pays: 9000 - 6000 = 3000. The partner's
  // note then names the new account.
  await dataOf(change(out, { asset_id: items.Сейф, source_location: 'Сейф' }));
  expect(await balances('Касса', 'Сейф', 'Банк')).toEqual([10_000, 3000, 6000]);
  expect(await notes(out, into)).toEqual(['[Перевод] Перевод на счёт Банк.', '[Перевод] Поступление со счёта Сейф.']);
  // The tag is kept and the text goes to both halves. With an empty note the bare tag remains.
  await dataOf(change(into, { note: 'на аренду' }));
  expect(await notes(out, into)).toEqual(['[Перевод] на аренду', '[Перевод] на аренду']);
  await dataOf(change(into, { note: '' }));
  expect(await notes(out, into)).toEqual(['[Перевод]', '[Перевод]']);
});

test('half of a transfer stays money, also when its account is deleted', async () => {
  const [out] = await transfer();
  // The movement outlives its account, and its half may then go to another money account, but not
  // to a debt, to goods or to none.
  await dataOf(cast.owner.client.from('assets').delete().eq('id', items.Касса).select('id'));
  for (const asset_id of [items.Орлов, items.Мука]) {
    expect(await refusalOf(change(out, { asset_id }))).toContain('Операция записана двумя частями');
  }
  await dataOf(change(out, { asset_id: items.Сейф }));
  expect(await refusalOf(change(out, { asset_id: null }))).toContain('Операция записана двумя частями');
  expect(await balances('Сейф', 'Банк', 'Орлов', 'Мука')).toEqual([3000, 6000, 4000, 10]);
});

test('the payment of a debt is corrected with the debt, which falls no lower than zero', async () => {
  // Both halves are consumed: the money leaves the cash account and the debt shrinks by as much.
  const paid = row('Касса', 'consumed', 3000, { note: '[Статья: Выплата долга]' });
  const lowered = row('Орлов', 'consumed', 3000, { note: '[Погашение долга] аванс' });
  await dataOf(movements().insert([paid, lowered]));
  // Paying 5000 on a debt of 4000 is allowed from this side: the cash falls by the full amount and
  // the debt stops at zero.
  await dataOf(change(paid, { quantity_change: 5000 }));
  expect(await balances('Касса', 'Орлов')).toEqual([5000, 0]);
  // The amount carries over to the payment, 10,000 - 1000 = 9000, but the note does not: each half
  // keeps its own.
  await dataOf(change(lowered, { quantity_change: 1000, note: 'за март' }));
  expect(await balances('Касса', 'Орлов')).toEqual([9000, 3000]);
  expect(await notes(paid, lowered)).toEqual(['[Статья: Выплата долга]', '[Погашение долга] за март']);

  // From the debt's side 4001 is refused, as the debt was 4000 before the payment.
  expect(await refusalOf(change(lowered, { quantity_change: 4001 }))).toContain('столько нет');
  expect(await balances('Касса', 'Орлов')).toEqual([9000, 3000]);
  await dataOf(cast.owner.client.from('assets').delete().eq('id', items.Орлов).select('id'));
  // The pair holds even without the debt itself: the repayment follows to 2000.
  await dataOf(change(paid, { quantity_change: 2000 }));
  const { quantity_change: repaid } = await dataOf(movements().select('quantity_change').eq('id', lowered.id).single());
  expect([repaid, ...(await balances('Касса'))]).toEqual([2000, 8000]);
});

test.each([
  '[Перевод] от мамы',
  ' [ПЕРЕВОД] от мамы',
  '[Погашение долга] от мамы',
  `task:${randomUUID()}:${randomUUID()}\nот мамы`,
])('nobody makes a movement part of something by typing %s', async (note) => {
  // Besides the typed tag, the row claims a task and a pair through columns of its own. The tag is
  // stripped when the row is stored and again when it is changed.
  const income = row('Касса', 'received', 5, { note, task_id: randomUUID(), half_of: 'transfer' });
  await dataOf(movements().insert(income));
  expect(await notes(income)).toEqual(['от мамы']);
  await dataOf(change(income, { note, task_id: randomUUID() }));
  expect(await notes(income)).toEqual(['от мамы']);
});

// The money is inserted in two requests without a tag, the goods in one request under unrelated
// ids. Equal amounts do not join them, so a change to 70 or 7 leaves the other side at 50 or 5.
test('movements that only look alike stay apart', async () => {
  const out = row('Касса', 'consumed', 50);
  const into = row('Банк', 'received', 50);
  for (const one of [out, into]) await dataOf(movements().insert(one));
  const sold = row('Мука', 'issued', 5);
  const bought = row('Мука ', 'received', 5);
  await dataOf(movements().insert([sold, bought]));
  await dataOf(change(out, { quantity_change: 70 }));
  await dataOf(change(sold, { quantity_change: 7 }));
  expect(await balances('Касса', 'Банк', 'Мука', 'Мука ')).toEqual([9930, 50, 3, 5]);
});

test('a movement is stored as fast beside 30,000 others', async () => {
  await server.database.transaction(async (statements) => {
    // Ordinary triggers do not fire in this role, so the rows are loaded quickly and without their
    // side effects. The setting ends with the transaction.
    await statements.query('set local session_replication_role = replica');
    await statements.query(
      `insert into inventory_events (workspace_id, asset_id, event_type, quantity_change)
       select $1, $2, 'received', 1 from generate_series(1, 30000)`,
      [cast.spaceId, items.Мука],
    );
  });
  const times: number[] = [];
  // The fastest of five runs counts, so a pause of the machine does not fail the test.
  for (let time = 0; time < 5; time++) {
    const began = performance.now();
    await dataOf(movements().insert(row('Мука', 'received', 1)));
    times.push(performance.now() - began);
  }
  // Reading all others took half a second on an idle machine.
  expect(Math.min(...times)).toBeLessThan(200);
});
