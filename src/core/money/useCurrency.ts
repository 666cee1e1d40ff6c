import { useSyncExternalStore } from 'react';
import { onWindowEvent } from '../events/windowEvents.ts';
import { useLoader } from '../live/useLoader.ts';
import { CURRENCY_EVENT, getBookCurrency } from './bookCurrency.ts';
import type { BookCurrency } from './currencies.ts';
import { currentRates, type ExchangeRates, FX_RATES_EVENT } from './exchangeRates.ts';
import { fetchLiveExchangeRates } from './fetchLiveExchangeRates.ts';

const onCurrencyChange = (onChange: () => void) => onWindowEvent(CURRENCY_EVENT, onChange);
const onRatesChange = (onChange: () => void) => onWindowEvent(FX_RATES_EVENT, onChange);

/** The currency of the open workspace's books. */
export const useBookCurrency = (): BookCurrency => useSyncExternalStore(onCurrencyChange, () => getBookCurrency());

/** The present exchange rates; asks for fresh ones when a screen that shows them opens. */
export function useLiveExchangeRates(): { rates: ExchangeRates; lastUpdated: number; loading: boolean } {
  const { rates, time } = useSyncExternalStore(onRatesChange, currentRates);
  const { isLoading: loading } = useLoader({ key: 'exchange-rates', read: () => fetchLiveExchangeRates() });
  return { rates, lastUpdated: time, loading };
}
