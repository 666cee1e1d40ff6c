import { formatNumber } from '../i18n/formats.ts';

/**
 * A quantity without floating-point noise: 0.3 − 0.1 is 0.2, not 0.19999999999999998. Every sum or difference of
 * quantities passes through here before it is compared, stored or shown. What is no number counts as 0.
 */
export function roundQuantity(value: unknown, decimals = 6): number {
  const number = Number(value);
  return Number.isFinite(number) ? Number(number.toFixed(decimals)) || 0 : 0;
}

/** A quantity in the language of the interface: to an English reader «1,125» is more than a thousand. */
export const formatQuantity = (value: unknown): string =>
  formatNumber(roundQuantity(value, 3), { maximumFractionDigits: 3 });
