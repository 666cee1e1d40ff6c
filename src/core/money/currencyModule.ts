import { bindBookCurrency, convertCurrency, getBookCurrency, readCachedCurrency } from './bookCurrency.ts';
import {
  BOOK_CURRENCIES,
  DEFAULT_CURRENCY,
  isBookCurrency,
  isMoneyUnit,
  moneyUnitFor,
  parseBookCurrency,
} from './currencies.ts';
import { FALLBACK_RATES_TO_USD, getExchangeRate } from './exchangeRates.ts';
import { fetchLiveExchangeRates } from './fetchLiveExchangeRates.ts';
import { currencySymbol, formatMoney } from './formatMoney.ts';
import { setBookCurrency } from './setBookCurrency.ts';
import { useBookCurrency, useLiveExchangeRates } from './useCurrency.ts';

/** Currencies, rates and amounts, for code that loads them when first needed. */
export const currencyModule = Object.freeze({
  BOOK_CURRENCIES,
  DEFAULT_CURRENCY,
  FALLBACK_RATES_TO_USD,
  bindBookCurrency,
  convertCurrency,
  currencySymbol,
  fetchLiveExchangeRates,
  formatMoney,
  getBookCurrency,
  getExchangeRate,
  isBookCurrency,
  isMoneyUnit,
  moneyUnitFor,
  parseBookCurrency,
  readCachedCurrency,
  setBookCurrency,
  useBookCurrency,
  useLiveExchangeRates,
});
