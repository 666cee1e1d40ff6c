/*
 * Checks how payments on a debt are settled, above all when several people pay at once. `owe`
 * creates a till with 20,000 and a debt, and returns one function to read both balances and one to
 * build a pair of movements, which `pay` sends in a single insert so that both are stored or
 * neither. The team is shared by the tests, but each makes its own till and debt.
 */
import { randomUUID } from 'node:crypto';
import { expect, test } from 'vitest';
import { gatherParallelTeam } from './parallelTeam.ts';
import { dataOf, type Person, refusalOf } from './people.ts';

const { people, space } = await gatherParallelTeam();
const [anna, boris] = people;

async function owe(quantity: number) {
  const items = [
    { workspace_id: space, name: 'Касса', kind: 'account', quantity: 20_000 },
    { workspace_id: space, name: 'Семёнов', kind: 'debt', quantity },
  ];
  const [till, debt] = await dataOf(anna.client.from('assets').insert(items).select('id'));
  const balances = async () => {
    const rows = await dataOf(anna.client.from('assets').select('id, quantity').in('id', [till.id, debt.id]));
    // The query promises no order, so the rows are matched by id to give the till first and the
    // debt second.
    return [till, debt].map(({ id }) => rows.find((row) => row.id === id)?.quantity);
  };
  // The ids are drawn when the payment is built and not when it is sent, so sending the same
  // payment again repeats them. `offTheDebt` is for a payment that takes more from the till than
  // it takes off the debt.
  const payment = (quantity_change: number, offTheDebt = quantity_change) =>
    [
      [till.id, quantity_change],
      [debt.id, offTheDebt],
    ].map(([asset_id, amount]) => ({
      id: randomUUID(),
      workspace_id: space,
      asset_id,
      event_type: 'consumed',
      quantity_change: amount,
    }));
  return { balances, payment };
}

const pay = (person: Person, movements: object[]) =>
  person.client.from('inventory_events').insert(movements).select('id');

const PAID = 'Долг уже погашен. Обновите данные перед оплатой.';

test('a debt that everybody pays at once is paid by one of them, also when that one asks again', async () => {
  const { balances, payment } = await owe(3000);
  const payments = people.map(() => payment(3000));
  const refusals = await Promise.all(people.map((person, place) => refusalOf(pay(person, payments[place]))));
  expect(refusals.filter((refusal) => refusal === PAID)).toHaveLength(people.length - 1);
  // The till paid once, 20,000 − 3000 = 17,000, however many people tried.
  expect(await balances()).toEqual([17_000, 0]);

  // An answer that was lost: the device recognises its own payment by this refusal.
  const payer = refusals.indexOf(undefined);
  expect(await refusalOf(pay(people[payer], payments[payer]))).toContain('duplicate key');
});

test('a payment of more than is left by now is refused, parts of a debt and knowing more are not', async () => {
  const { balances, payment } = await owe(3000);
  await dataOf(pay(anna, payment(2000)));
  expect(await refusalOf(pay(boris, payment(3000)))).toContain('погашен частично');
  await dataOf(pay(boris, payment(500)));
  // After 2000 and 500 there is 500 left to pay. The till gives 700 but the debt takes just 500,
  // which is accepted, and the till ends at 20,000 − 2000 − 500 − 700 = 16,800.
  await dataOf(pay(boris, payment(700, 500)));
  expect(await balances()).toEqual([16_800, 0]);
});

test('a debt that was paid twice before takes no third payment, and money that comes back', async () => {
  // A balance of −3000 is a debt of 3000 that was paid twice. A further payment is refused, but
  // the same pair as 'received' is added instead of taken off: −3000 + 3000 = 0 for the debt and
  // 23,000 for the till.
  const { balances, payment } = await owe(-3000);
  expect(await refusalOf(pay(anna, payment(3000)))).toBe(PAID);
  await dataOf(
    pay(
      anna,
      payment(3000).map((movement) => ({ ...movement, event_type: 'received' })),
    ),
  );
  expect(await balances()).toEqual([23_000, 0]);
});
