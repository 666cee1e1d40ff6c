import { tx } from '../../../core/i18n/translate.ts';
import { convertCurrency, getBookCurrency, shownAmount } from '../../../core/money/bookCurrency.ts';
import { type BookCurrency, isBookCurrency, moneyUnitFor, parseBookCurrency } from '../../../core/money/currencies.ts';
import { formatMoney } from '../../../core/money/formatMoney.ts';
import { isMoneyAccount } from '../../../core/money/ledger.ts';
import { type MoneyAccount, roublesWithin } from '../../../core/money/moneyOperations.ts';
import { trimText } from '../../../core/text/normalizeText.ts';
import type { Asset } from '../../../core/warehouse/warehouseTypes.ts';

const CURRENCY_WORDS: readonly [BookCurrency, RegExp][] = [
  ['RUB', /^(?:₽|руб|rur|р\.?$)/i],
  ['USD', /^(?:\$|доллар)/i],
  ['EUR', /^(?:€|евро)/i],
  ['GBP', /^£/],
  ['KZT', /^(?:₸|тенге)/i],
  ['UAH', /^(?:₴|грив)/i],
];

/** The currency that an amount was said in: that of its unit, else that of the books. An unknown one is never guessed. */
export function spokenCurrency(unit: unknown, workspaceId: string): BookCurrency {
  const name = trimText(unit);
  if (!name || name === 'шт') return getBookCurrency(workspaceId);
  if (isBookCurrency(name)) return parseBookCurrency(name);
  const [currency] = CURRENCY_WORDS.find(([, word]) => word.test(name)) ?? [];
  if (!currency) throw new Error(tx('Уточните валюту суммы: «{unit}» не знаю.', { unit: name }));
  return currency;
}

/** A quantity as its item stores it: money in roubles, goods as they are counted. */
export function storedQuantity(
  quantity: number,
  spokenUnit: unknown,
  item: Pick<Asset, 'kind'> | undefined,
  workspaceId: string,
): number {
  return isMoneyAccount(item) ? convertCurrency(quantity, spokenCurrency(spokenUnit, workspaceId), 'RUB') : quantity;
}

/** The other way: how the books show what is stored. */
export function amountInBooks(quantity: number, item: Pick<Asset, 'kind' | 'unit'> | undefined, workspaceId: string) {
  const currency = getBookCurrency(workspaceId);
  return isMoneyAccount(item)
    ? { quantity_change: shownAmount(quantity, currency), unit: moneyUnitFor(currency) }
    : { quantity_change: quantity, unit: item?.unit ?? '' };
}

/** The roubles that an amount takes from an account; more than it holds is refused. */
export function takeFromAccount(account: MoneyAccount, amount: number, currency: BookCurrency): number {
  const roubles = roublesWithin(account.quantity, amount, currency);
  if (roubles !== null) return roubles;
  const have = formatMoney(convertCurrency(account.quantity, 'RUB', currency), currency);
  throw new Error(tx('На счёте «{name}» только {have}', { name: account.name, have }));
}
