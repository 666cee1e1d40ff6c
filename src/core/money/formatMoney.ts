/*
 * Turns an amount or a currency code into display text, taking the currency of the open books when
 * none is given.
 */
import { formatNumber } from '../i18n/formats.ts';
import { dateLocaleFor } from '../i18n/language.ts';
import { getBookCurrency } from './bookCurrency.ts';

/** «1 500 ₽», «−12,50 ₽». */
export function formatMoney(amount: unknown, currency: string = getBookCurrency()): string {
  const number = Number(amount ?? 0);
  // Text that is no number and infinite values are shown as 0.
  const value = Number.isFinite(number) ? number : 0;
  try {
    return formatNumber(value, {
      style: 'currency',
      currency,
      minimumFractionDigits: Number.isInteger(value) ? 0 : 2,
      maximumFractionDigits: 2,
    }).replace('-', '−');
  } catch {
    return `${formatNumber(value)} ${currency}`;
  }
}

export function currencySymbol(code: string = getBookCurrency()): string {
  try {
    const format = new Intl.NumberFormat(dateLocaleFor(), {
      style: 'currency',
      currency: code,
      maximumFractionDigits: 0,
    });
    return format.formatToParts(0).find(({ type }) => type === 'currency')?.value ?? code;
  } catch {
    // `Intl` throws for a code that is not three Latin letters, such as '₽'; it then serves as its
    // own symbol.
    return code;
  }
}
