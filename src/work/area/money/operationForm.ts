/*
 * Turns what a user typed about one money operation into warehouse movements, without writing
 * anything. A form starts from a preset; planOperation then parses the amount, finds the account,
 * checks its balance and lets movementsOf choose the movements by type. Sums are typed in the
 * currency of the books, while movements carry roubles. The first check that fails gives a
 * translated fault in place of a plan.
 */
import { tx } from '../../../core/i18n/translate.ts';
import { shownAmount } from '../../../core/money/bookCurrency.ts';
import type { BookCurrency } from '../../../core/money/currencies.ts';
import { transferNotes } from '../../../core/money/moneyNoteText.ts';
import {
  debtPaymentMovements,
  expenseMovement,
  incomeMovement,
  type MoneyAccount,
  roublesWithin,
  transferMovements,
} from '../../../core/money/moneyOperations.ts';
import { roundQuantity } from '../../../core/text/formatQuantity.ts';
import { parseMoneyText } from '../../../core/text/quantityText.ts';
import type { NewMovement } from '../../../core/warehouse/movements.ts';
import { formatRoubles, toRoubles } from './amounts.ts';
import { debtPaymentArticle, type MoneyOperationType } from './moneyVocabulary.ts';

export interface OperationPreset {
  type: MoneyOperationType;
  accountId?: string;
  /** The debt that an expense pays. */
  debt?: MoneyAccount;
}

export interface OperationForm {
  type: MoneyOperationType;
  /** As typed, in the currency of the books. */
  amount: string;
  accountId: string;
  /**
   * Filled for every type, but read only for a transfer.
   */
  targetId: string;
  /**
   * Makes an expense the payment of this debt; planning an income or a transfer ignores it.
   */
  debtId?: string;
  category: string;
  counterparty: string;
  comment: string;
}

export interface OperationBooks {
  accounts: readonly MoneyAccount[];
  debts: readonly MoneyAccount[];
  currency: BookCurrency;
}

export interface PlannedOperation {
  form: OperationForm;
  /**
   * In the currency of the books, unlike the roubles in the movements.
   */
  amount: number;
  currency: BookCurrency;
  /**
   * The account that pays comes first. The order matters, as only the first movement of a debt
   * payment is logged.
   */
  movements: NewMovement[];
}

/**
 * The first other account in the given order, or an empty id, which the account list shows as its
 * prompt.
 */
export const otherAccountId = (accounts: readonly MoneyAccount[], accountId: string): string =>
  accounts.find(({ id }) => id !== accountId)?.id ?? '';

export function newOperationForm(
  { type, debt, ...preset }: OperationPreset,
  accounts: readonly MoneyAccount[],
  isBusiness: boolean,
): OperationForm {
  // A preset account that is not in the list gives way to the first one; without accounts the id
  // is empty.
  const accountId = (accounts.find(({ id }) => id === preset.accountId) ?? accounts[0])?.id ?? '';
  return {
    type,
    amount: '',
    accountId,
    targetId: otherAccountId(accounts, accountId),
    debtId: debt?.id,
    category: debt ? debtPaymentArticle(isBusiness) : '',
    counterparty: debt?.name.trim() ?? '',
    comment: '',
  };
}

/** The movements that a form stands for, or what to tell the user in their place. */
export function planOperation(form: OperationForm, books: OperationBooks): PlannedOperation | { fault: string } {
  const { currency } = books;
  const amount = parseMoneyText(form.amount);
  // Written as a negation so that NaN is refused too, which amount <= 0 would let through.
  if (!(amount > 0)) return { fault: tx('Укажите корректную сумму') };
  // Searched among the accounts alone, so the id of a debt is refused as a source.
  const account = books.accounts.find(({ id }) => id === form.accountId);
  if (!account) return { fault: tx('Выберите счёт или кассу') };

  // Only money that leaves is held against the balance: null means the account has too little.
  // Typing the balance as shown takes all of it, even if conversion gives slightly more.
  const roubles =
    form.type === 'income' ? toRoubles(amount, currency) : roublesWithin(account.quantity, amount, currency);
  if (roubles === null) {
    const have = formatRoubles(account.quantity, currency);
    return { fault: tx('На счёте «{name}» только {have}', { name: account.name, have }) };
  }
  const movements = movementsOf(form, account, roundQuantity(roubles), books);
  return 'fault' in movements ? movements : { form, amount, currency, movements };
}

function movementsOf(
  form: OperationForm,
  account: MoneyAccount,
  roubles: number,
  { accounts, debts, currency }: OperationBooks,
): NewMovement[] | { fault: string } {
  const cash = { account, roubles, note: form };
  if (form.type === 'income') return [incomeMovement(cash)];
  if (form.type === 'transfer') {
    // The target is compared with the source again, so that a form with the same account twice
    // moves nothing.
    const to = accounts.find(({ id }) => id === form.targetId && id !== account.id);
    if (!to) return { fault: tx('Выберите другой счёт для перевода') };
    const notes = transferNotes(account.name, to.name, form.comment.trim());
    return transferMovements({ from: account, to, roubles, notes });
  }
  if (!form.debtId) return [expenseMovement(cash)];
  // A debt already at zero counts as missing, so that no money leaves the account for it.
  const debt = debts.find(({ id, quantity }) => id === form.debtId && quantity > 0);
  if (!debt) return { fault: tx('Долг уже погашен. Обновите данные перед оплатой.') };
  // The account pays the whole sum, but the debt falls by no more than is owed: 5000 paid on 3000
  // books 5000 and 3000.
  const [payment, reduction] = debtPaymentMovements(cash, debt);
  // In another currency the sum that is shown may be some kopecks less than the debt.
  const isPaidInFull = parseMoneyText(form.amount) >= shownAmount(debt.quantity, currency);
  // Only the reduction is replaced; the account still pays what was typed. At 91.5 a dollar, a
  // debt of 3003.3 shows as 32.82, worth 3003.03, and 0.27 would stay owed.
  return [payment, isPaidInFull ? { ...reduction, quantity_change: debt.quantity } : reduction];
}
