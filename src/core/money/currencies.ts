/**
 * Lists the currencies that books can be kept in and matches loose text against them. Codes are
 * trimmed and upper-cased before the lookup, units trimmed and lower-cased, so letter case and
 * outer spaces do not matter.
 */
export const BOOK_CURRENCIES = [
  'RUB',
  'USD',
  'EUR',
  'KZT',
  'BYN',
  'UAH',
  'AMD',
  'GEL',
  'UZS',
  'KGS',
  'AZN',
  'TJS',
  'MDL',
  'TRY',
  'CNY',
  'GBP',
] as const;

export type BookCurrency = (typeof BOOK_CURRENCIES)[number];

export const DEFAULT_CURRENCY: BookCurrency = 'RUB';

const CURRENCY_SIGNS: Partial<Record<BookCurrency, string>> = { RUB: '₽', USD: '$', EUR: '€', GBP: '£' };

/**
 * Entries must be lower case, since `isMoneyUnit` lowers the unit before it looks.
 */
const MONEY_UNITS = new Set<string>([
  '₽',
  '$',
  '€',
  '£',
  '₸',
  '₴',
  'руб',
  'руб.',
  'rub',
  'rur',
  ...BOOK_CURRENCIES.map((code) => code.toLowerCase()),
]);

const upperCode = (code: unknown): string =>
  String(code ?? '')
    .trim()
    .toUpperCase();

export const isBookCurrency = (code: unknown): boolean =>
  (BOOK_CURRENCIES as readonly string[]).includes(upperCode(code));

/**
 * ' usd ' gives 'USD'; null, empty or unlisted text gives 'RUB', so the result is a listed code.
 */
export const parseBookCurrency = (code: unknown): BookCurrency =>
  isBookCurrency(code) ? (upperCode(code) as BookCurrency) : DEFAULT_CURRENCY;

/** The unit that a new money account of this currency gets. */
export const moneyUnitFor = (code: BookCurrency): string => CURRENCY_SIGNS[code] ?? code;

/** Whether a unit counts money and not goods. */
export const isMoneyUnit = (unit: unknown): boolean =>
  MONEY_UNITS.has(
    String(unit ?? '')
      .trim()
      .toLowerCase(),
  );
