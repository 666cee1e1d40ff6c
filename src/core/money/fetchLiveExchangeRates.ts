import { readSettings } from '../backend/settings.ts';
import { adoptRates, currentRates, type ExchangeRates } from './exchangeRates.ts';

const FRESH_MS = 15 * 60_000;

let isFetching = false;

/** Asks for fresh rates when the present ones are older than a quarter of an hour; failures leave them as they are. */
export async function fetchLiveExchangeRates(force = false): Promise<ExchangeRates> {
  const url = readSettings().exchangeRatesUrl;
  const startedAt = Date.now();
  if (!url || isFetching || (!force && startedAt - currentRates().time < FRESH_MS)) return currentRates().rates;
  isFetching = true;
  try {
    const answer = await fetch(`${url}/v6/latest/USD`, { cache: 'no-store' });
    if (answer.ok) adoptRates((await answer.json())?.rates, startedAt);
  } catch {
    // The present rates stay.
  } finally {
    isFetching = false;
  }
  return currentRates().rates;
}
