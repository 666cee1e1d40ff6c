/*
 * Sums money operations and account balances, converting each rouble amount into the currency of
 * the books before adding it. For operations, the sign from `ledgerAmount` decides between income
 * and expense, and expenses are also gathered by article. Running sums stay unrounded; rounding to
 * cents happens only when the result is built.
 */
import { pacedMap } from '../live/pacedMap.ts';
import { roundQuantity } from '../text/formatQuantity.ts';
import type { Asset, InventoryEvent } from '../warehouse/warehouseTypes.ts';
import { shownAmount } from './bookCurrency.ts';
import type { BookCurrency } from './currencies.ts';
import { ledgerAmount, ledgerArticleLabel } from './ledger.ts';
import { parseMoneyNote } from './moneyNote.ts';

export interface ExpenseShare {
  name: string;
  amount: number;
  percent: number;
}

/** In the currency of the books. */
export interface MoneyTotals {
  totalIncome: number;
  totalExpense: number;
  netProfit: number;
  /** The largest first. */
  categoryBreakdown: ExpenseShare[];
}

const toCents = (amount: number): number => roundQuantity(amount, 2);

/** Transfers count nowhere. Expenses that name no article are gathered under «Без статьи». */
export async function sumOperations(
  operations: readonly Pick<InventoryEvent, 'event_type' | 'quantity_change' | 'note'>[],
  currency: BookCurrency,
): Promise<MoneyTotals> {
  let [income, expense] = [0, 0];
  const articles = new Map<string, number>();
  await pacedMap(operations, (operation) => {
    const roubles = ledgerAmount(operation);
    const amount = shownAmount(Math.abs(roubles), currency);
    if (roubles > 0) income += amount;
    // A zero amount stops here too, so it creates no article with an empty share.
    if (roubles >= 0) return;
    expense += amount;
    const article = ledgerArticleLabel(operation, parseMoneyNote(operation.note).category);
    articles.set(article, (articles.get(article) ?? 0) + amount);
  });

  // Percentages are rounded one by one and need not add up to 100: three equal articles show 33
  // each. The check on `expense` prevents a division by zero.
  const shares = Array.from(articles, ([name, amount]) => ({
    name,
    amount: toCents(amount),
    percent: expense > 0 ? Math.round((amount / expense) * 100) : 0,
  }));
  // Profit is rounded from the exact difference and may differ by a cent from the shown totals:
  // 10.004 − 5.006 gives 5.00, while 10.00 − 5.01 would give 4.99.
  return {
    totalIncome: toCents(income),
    totalExpense: toCents(expense),
    netProfit: toCents(income - expense),
    categoryBreakdown: shares.sort((a, b) => b.amount - a.amount),
  };
}

export const sumBalances = (items: readonly Pick<Asset, 'quantity'>[], currency: BookCurrency): number =>
  toCents(items.reduce((sum, { quantity }) => sum + shownAmount(quantity, currency), 0));
