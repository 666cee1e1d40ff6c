import { convertCurrency, shownAmount } from '../../../core/money/bookCurrency.ts';
import type { BookCurrency } from '../../../core/money/currencies.ts';
import { formatMoney } from '../../../core/money/formatMoney.ts';
import { roundQuantity } from '../../../core/text/formatQuantity.ts';

/** What is stored for a typed amount. */
export const toRoubles = (amount: number, currency: BookCurrency): number =>
  roundQuantity(convertCurrency(amount, currency, 'RUB'));

/** What is shown for a stored one. */
export const formatRoubles = (roubles: number, currency: BookCurrency): string =>
  formatMoney(shownAmount(roubles, currency), currency);
