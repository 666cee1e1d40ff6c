import { emit } from '../events/windowEvents.ts';
import { deviceValues } from '../storage/storedValues.ts';
import { BOOK_CURRENCIES, type BookCurrency } from './currencies.ts';

export type ExchangeRates = Record<BookCurrency, number>;

/** Units per US dollar, for a device that never got live rates. */
const FALLBACK_RATES_TO_USD: Readonly<ExchangeRates> = {
  USD: 1,
  EUR: 0.92,
  RUB: 91.5,
  KZT: 475,
  BYN: 3.28,
  UAH: 41.2,
  AMD: 388,
  GEL: 2.72,
  UZS: 12_650,
  KGS: 86.5,
  AZN: 1.7,
  TJS: 10.9,
  MDL: 17.8,
  TRY: 34.1,
  CNY: 7.12,
  GBP: 0.77,
};

export const FX_RATES_EVENT = 'app-fx-rates-updated';

const STORAGE_KEY = 'doroz_fx_rates_v1';

let current = readStoredRates() ?? { rates: { ...FALLBACK_RATES_TO_USD }, time: 0 };

export const currentRates = (): Readonly<{ rates: ExchangeRates; time: number }> => current;

/** How many units of `to` one unit of `from` is worth. */
export const getExchangeRate = (from: BookCurrency, to: BookCurrency): number =>
  from === to ? 1 : (current.rates[to] ?? 1) / (current.rates[from] ?? 1);

/** Puts a rate service's answer in force, unless it is no table of rates. */
export function adoptRates(given: unknown, time: number): void {
  const rates = usableRates(given);
  if (!rates) return;
  current = { rates, time };
  deviceValues.writeJson(STORAGE_KEY, current);
  emit(FX_RATES_EVENT, current);
}

function readStoredRates(): { rates: ExchangeRates; time: number } | undefined {
  const stored = deviceValues.readJson(STORAGE_KEY) as { rates?: unknown; time?: unknown } | undefined;
  const rates = usableRates(stored?.rates);
  return rates && typeof stored?.time === 'number' ? { rates, time: stored.time } : undefined;
}

/** The built-in table with every positive number of the given one. */
function usableRates(given: unknown): ExchangeRates | undefined {
  if (!given || typeof given !== 'object') return undefined;
  const rates = { ...FALLBACK_RATES_TO_USD };
  for (const code of BOOK_CURRENCIES) {
    const rate = (given as Record<string, unknown>)[code];
    if (typeof rate === 'number' && Number.isFinite(rate) && rate > 0) rates[code] = rate;
  }
  return rates;
}
