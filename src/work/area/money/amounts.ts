import { getLanguage } from '../../../core/i18n/language.ts';
import { convertCurrency, shownAmount } from '../../../core/money/bookCurrency.ts';
import type { BookCurrency } from '../../../core/money/currencies.ts';
import { formatMoney } from '../../../core/money/formatMoney.ts';
import { roundQuantity } from '../../../core/text/formatQuantity.ts';
import { parseQuantityText } from '../../../core/text/quantityText.ts';

/** English screens write fifteen hundred as "1,500": typed back, it is refused and never booked as one and a half. */
export function parseAmountText(text: string, fallback?: number): number {
  return getLanguage() === 'en' && /,\d{3}/.test(text) ? Number.NaN : parseQuantityText(text, fallback);
}

/** What is stored for a typed amount. */
export const toRoubles = (amount: number, currency: BookCurrency): number =>
  roundQuantity(convertCurrency(amount, currency, 'RUB'));

/** What is shown for a stored one. */
export const formatRoubles = (roubles: number, currency: BookCurrency): string =>
  formatMoney(shownAmount(roubles, currency), currency);
