/*
 * Checks which movements of a warehouse count as money and how they add up. Small builders make
 * items and events, `readCashBook` sorts them into accounts, debts and operations, and totals are
 * worked out from those operations. The last two tests go without it and call the totals and the
 * note parser directly.
 */
import { expect, test } from 'vitest';
import type { ItemKind } from '../warehouse/warehouseTypes.ts';
import { readCashBook } from './cashBook.ts';
import { parseMoneyNote } from './moneyNote.ts';
import { expenseMovement, incomeMovement } from './moneyOperations.ts';
import { sumBalances, sumOperations } from './moneyTotals.ts';

const ALL_TIME = { from: '', to: '' };
/**
 * The id equals the name, so events can point to an item by its name; `columns` comes last and
 * overrides the defaults.
 */
const item = (name: string, columns: object = {}) => ({
  ...{ id: name, name, kind: 'goods' as ItemKind, is_archived: false, quantity: 1 },
  ...columns,
});
const assets = [
  item('Карта', { kind: 'account' }),
  item('Касса для выплат', { kind: 'account' }),
  item('Старый', { kind: 'account', is_archived: true }),
  item('Иванов', { kind: 'debt' }),
  item('Бланк счёта'),
];
/**
 * 21:30 UTC is 00:30 of 6 March in Moscow, so the operation belongs to the day after the one in
 * its timestamp.
 */
const moved = (asset_id: string | null, event_type: string, quantity_change: number, note = '') => ({
  ...{ asset_id, event_type, quantity_change, note },
  created_at: '2026-03-05T21:30:00Z',
});

test('Whatever the stock tab does not show is an account or a debt', async () => {
  const { accounts, debts } = await readCashBook({ assets, events: [] }, ALL_TIME);
  expect([accounts, debts].map((items) => items.map(({ name }) => name))).toEqual([
    ['Карта', 'Касса для выплат'],
    ['Иванов'],
  ]);
});

test('Only money that came or went counts, and each payment once', async () => {
  // The received 0.1 and 0.2 count, the second although its account is archived. Of the rest only
  // 100 and one 300 are expenses: a debt payment is recorded on the paying account too, so its
  // entry on the debt is dropped, whether the debt still exists or not.
  const events = [
    moved('Карта', 'received', 0.1),
    moved('Старый', 'received', 0.2),
    moved('Карта', 'consumed', 500, '[Перевод] Перевод на счёт Касса.'),
    moved('Касса для выплат', 'received', 500, '[Перевод] Поступление со счёта Карта.'),
    moved('Карта', 'transferred', 700),
    moved('Карта', 'consumed', 100),
    moved('Карта', 'consumed', 300, '[Статья: Зарплата]'),
    moved('Иванов', 'consumed', 300, '[Погашение долга] [Статья: Зарплата]'),
    moved(null, 'consumed', 300, '[Погашение долга] [Статья: Зарплата]'),
    moved('Бланк счёта', 'issued', 7),
    moved('Бланк счёта', 'received', 7, '[Статья: Канцелярия] на квартал'),
  ];
  const totalsOf = async (period: typeof ALL_TIME) =>
    sumOperations((await readCashBook({ assets, events }, period)).operations, 'RUB');
  expect(await totalsOf({ from: '2026-03-06', to: '2026-03-06' })).toEqual({
    totalIncome: 0.3,
    totalExpense: 400,
    netProfit: -399.7,
    categoryBreakdown: [
      { name: 'Зарплата', amount: 300, percent: 75 },
      { name: 'Без статьи', amount: 100, percent: 25 },
    ],
  });
  expect(await totalsOf({ from: '', to: '2026-03-05' })).toMatchObject({ totalIncome: 0, totalExpense: 0 });
});

test('What was paid from an account still counts when the account is deleted', async () => {
  const cash = { account: { id: '', name: 'Кошелёк', quantity: 0 }, roubles: 5, note: {} };
  const events = [
    incomeMovement(cash),
    expenseMovement(cash),
    { asset_name: 'Цемент', source_location: 'Поступление' },
  ];
  // The cement has no target place, so it does not look like a movement of a deleted account;
  // counted, it would make the income 6.
  const orphans = events.map((event) => ({ ...moved(null, 'received', 1), ...event }) as ReturnType<typeof moved>);
  const { operations } = await readCashBook({ assets, events: orphans }, ALL_TIME);
  expect(await sumOperations(operations, 'RUB')).toMatchObject({ totalIncome: 5, totalExpense: 5 });
});

test('Operations of a deleted account stay money, those of a deleted debt or item do not become it', async () => {
  const of = (kind: ItemKind) => ({ deleted_item: { kind, unit: '₽', category: '', description: '' } });
  // The first has no tag and stays because its deleted item was an account; the article tag of the
  // third does not turn goods into money.
  const events = [
    { ...moved(null, 'issued', 50, 'чай'), ...of('account') },
    { ...moved(null, 'issued', 7), ...of('debt') },
    { ...moved(null, 'issued', 3, '[Статья: Чай]'), ...of('goods') },
  ];
  const { operations } = await readCashBook({ assets, events }, ALL_TIME);
  expect(operations).toEqual([events[0]]);
});

test('In another currency the shown lines add up to the shown total', async () => {
  // A rouble is 1.09 cents, and is shown as one.
  const events = Array.from({ length: 100 }, () => moved('Карта', 'consumed', 1));
  // One cent for each of 100 lines gives 1.00; converting the sum of 100 roubles at once would
  // give 1.09.
  expect((await sumOperations(events, 'USD')).totalExpense).toBe(1);
  expect(sumBalances(Array(100).fill({ quantity: 1 }), 'USD')).toBe(1);
});

test('a note full of openings that nothing closes costs no more than another text', () => {
  // A search that ran to the end of the text from each of the 50,000 openings would take time
  // growing with the square of the length.
  const comment = '[статья:'.repeat(50_000);
  const began = performance.now();
  expect(parseMoneyNote(comment)).toEqual({ category: '', counterparty: '', comment });
  expect(performance.now() - began).toBeLessThan(1000);
});
