import { readSettings } from '../backend/settings.ts';
import { BOOK_CURRENCIES, type BookCurrency } from './currencies.ts';

export type ExchangeRates = Record<BookCurrency, number>;

/** Units per US dollar, for a device that never got live rates. */
export const FALLBACK_RATES_TO_USD: Readonly<ExchangeRates> = {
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
const FRESH_MS = 15 * 60_000;

let current = readStoredRates() ?? { rates: { ...FALLBACK_RATES_TO_USD }, time: 0 };
let isFetching = false;

export const currentRates = (): Readonly<{ rates: ExchangeRates; time: number }> => current;

/** How many units of `to` one unit of `from` is worth. */
export const getExchangeRate = (from: BookCurrency, to: BookCurrency): number =>
  from === to ? 1 : (current.rates[to] ?? 1) / (current.rates[from] ?? 1);

/** Asks for fresh rates when the present ones are older than a quarter of an hour; failures leave them as they are. */
export async function fetchLiveExchangeRates(force = false): Promise<ExchangeRates> {
  const url = readSettings().exchangeRatesUrl;
  const startedAt = Date.now();
  if (!url || isFetching || (!force && startedAt - current.time < FRESH_MS)) return current.rates;
  isFetching = true;
  try {
    const answer = await fetch(`${url}/v6/latest/USD`, { cache: 'no-store' });
    const rates = answer.ok ? usableRates((await answer.json())?.rates) : undefined;
    if (rates) {
      current = { rates, time: startedAt };
      localStorage.setItem(STORAGE_KEY, JSON.stringify(current));
    }
  } catch {
    // The present rates stay; without storage the new ones last for this visit.
  } finally {
    isFetching = false;
  }
  if (current.time === startedAt) window.dispatchEvent(new CustomEvent(FX_RATES_EVENT, { detail: current }));
  return current.rates;
}

function readStoredRates(): { rates: ExchangeRates; time: number } | undefined {
  try {
    const stored = JSON.parse(localStorage.getItem(STORAGE_KEY) ?? 'null');
    const rates = usableRates(stored?.rates);
    return rates && typeof stored.time === 'number' ? { rates, time: stored.time } : undefined;
  } catch {
    return undefined;
  }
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
