import { trimText } from '../text/normalizeText.ts';
import type { NewMovement } from '../warehouse/movements.ts';
import type { Asset } from '../warehouse/warehouseTypes.ts';
import { convertCurrency } from './bookCurrency.ts';
import type { BookCurrency } from './currencies.ts';
import { debtRepaymentAmount } from './ledger.ts';
import { DEBT_PAYMENT_MARK, formatMoneyNote, type MoneyNote, TRANSFER_MARK } from './moneyNote.ts';

/**
 * The movements that make up a money operation. Amounts are in roubles, like the balances. The movements of one
 * operation go to `createInventoryBatch` together.
 */
export type MoneyAccount = Pick<Asset, 'id' | 'name' | 'quantity'>;

export interface CashOperation {
  account: MoneyAccount;
  roubles: number;
  note: Partial<MoneyNote>;
}

export const incomeMovement = ({ account, roubles, note }: CashOperation): NewMovement => ({
  asset_id: account.id,
  asset_name: account.name || 'Приходная касса',
  event_type: 'received',
  quantity_change: roubles,
  source_location: trimText(note.counterparty) || 'Поступление',
  target_location: account.name || 'Касса',
  note: formatMoneyNote(note),
});

export const expenseMovement = ({ account, roubles, note }: CashOperation): NewMovement => ({
  asset_id: account.id,
  asset_name: account.name || 'Расходная касса',
  event_type: 'consumed',
  quantity_change: roubles,
  source_location: account.name || 'Касса',
  target_location: trimText(note.counterparty) || 'Получатель',
  note: formatMoneyNote(note),
});

/** The account pays the whole amount; the debt falls no lower than zero. `debtNote` defaults to the payment's note. */
export function debtPaymentMovements(
  payment: CashOperation,
  debt: MoneyAccount,
  debtNote = formatMoneyNote(payment.note),
): [payment: NewMovement, reduction: NewMovement] {
  const expense = expenseMovement(payment);
  const reduction = {
    ...expense,
    asset_id: debt.id,
    asset_name: debt.name,
    quantity_change: debtRepaymentAmount(payment.roubles, Number(debt.quantity)),
    target_location: debt.name,
    note: `${DEBT_PAYMENT_MARK} ${debtNote}`.trim(),
  };
  return [expense, reduction];
}

export interface MoneyTransfer {
  from: MoneyAccount;
  to: MoneyAccount;
  roubles: number;
  /** What follows the transfer mark on each side. */
  notes: { outgoing: string; incoming: string };
}

export function transferMovements(transfer: MoneyTransfer): [outgoing: NewMovement, incoming: NewMovement] {
  const { from, to, roubles, notes } = transfer;
  const side = (account: MoneyAccount, event_type: string, note: string): NewMovement => ({
    asset_id: account.id,
    asset_name: account.name || 'Счёт',
    event_type,
    quantity_change: roubles,
    source_location: from.name || 'Счёт списания',
    target_location: to.name || 'Счёт назначения',
    note: `${TRANSFER_MARK} ${note}`.trim(),
  });
  return [side(from, 'consumed', notes.outgoing), side(to, 'received', notes.incoming)];
}

const HALF_A_CENT = 0.005;

/**
 * The roubles that an amount takes from a balance; null when the balance does not cover it. A balance shown as 100.00
 * may be 99.996 in store, and paying all of it must work.
 */
export function roublesWithin(balance: unknown, amount: number, currency: BookCurrency): number | null {
  const have = Number(balance);
  const isCovered = have > 0 && amount <= convertCurrency(have, 'RUB', currency) + HALF_A_CENT;
  return isCovered ? Math.min(convertCurrency(amount, currency, 'RUB'), have) : null;
}
