import { emit } from '../events/windowEvents.ts';
import { deviceValues } from '../storage/storedValues.ts';
import { type BookCurrency, DEFAULT_CURRENCY, isBookCurrency, parseBookCurrency } from './currencies.ts';
import { getExchangeRate } from './exchangeRates.ts';

export const CURRENCY_EVENT = 'app-currency-changed';

/** The workspace whose books are open, and their currency. */
let bound: { workspaceId: string | null; currency: BookCurrency } = { workspaceId: null, currency: DEFAULT_CURRENCY };

const storageKey = (workspaceId: string): string => `doroz_book_currency:${workspaceId}`;

/** The choice last known for a workspace on this device. */
function readCachedCurrency(workspaceId: string | null | undefined): BookCurrency {
  return parseBookCurrency(workspaceId && deviceValues.read(storageKey(workspaceId)));
}

export const getBookCurrency = (workspaceId?: string | null): BookCurrency =>
  !workspaceId || workspaceId === bound.workspaceId ? bound.currency : readCachedCurrency(workspaceId);

/** Follows the current workspace; a currency that its row does not name is the one last known here. */
export function bindBookCurrency(workspaceId: string | null, currency: string | null | undefined): BookCurrency {
  const isNamed = isBookCurrency(currency);
  bound = { workspaceId, currency: isNamed ? parseBookCurrency(currency) : readCachedCurrency(workspaceId) };
  if (isNamed && workspaceId) deviceValues.write(storageKey(workspaceId), bound.currency);
  emit(CURRENCY_EVENT, { ...bound });
  return bound.currency;
}

/** How the books of a workspace show money: `rate` units of their currency for a rouble. */
export interface Books {
  currency: BookCurrency;
  rate: number;
}

export function booksOf(workspaceId?: string | null): Books {
  const currency = getBookCurrency(workspaceId);
  return { currency, rate: getExchangeRate('RUB', currency) };
}

/** Each amount is rounded before it is added, so that the lines add up to the totals. */
export const amountIn = ({ rate }: Books, roubles: unknown): number =>
  Math.round((Number(roubles ?? 0) || 0) * rate * 100) / 100;

/** Roubles as the books show them. */
export const shownAmount = (roubles: unknown, currency: BookCurrency): number =>
  amountIn({ currency, rate: getExchangeRate('RUB', currency) }, roubles);

/** Money is stored in roubles and converted only to be shown. */
export function convertCurrency(
  amount: unknown,
  from: BookCurrency = DEFAULT_CURRENCY,
  to: BookCurrency = bound.currency,
): number {
  const number = Number(amount ?? 0);
  return Number.isFinite(number) ? number * getExchangeRate(from, to) : 0;
}
