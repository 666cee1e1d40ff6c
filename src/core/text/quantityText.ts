import { formatNumber } from '../i18n/formats.ts';
import { getLanguage } from '../i18n/language.ts';
import { roundQuantity } from './formatQuantity.ts';

/**
 * What was typed into a number field: a plain decimal with a point or a comma, so "1,125" is one and an eighth. A blank
 * field gives the fallback, and anything unreadable NaN, which no form accepts. On English screens "1,500" is unreadable:
 * there people write fifteen hundred like this, and one and a half must not be booked for it.
 */
export function parseQuantityText(text: string, fallback = 0): number {
  if (getLanguage() === 'en' && /,\d{3}/.test(text)) return Number.NaN;
  const typed = text.replace(/\s/g, '').replace(',', '.');
  if (!typed) return fallback;
  return /^-?(\d{1,15}(\.\d*)?|\.\d+)$/.test(typed) ? roundQuantity(typed) : Number.NaN;
}

/** A stored number as a field shows it for editing, with the comma or point of the user's language. */
export const quantityText = (value: number): string =>
  formatNumber(value, { useGrouping: false, maximumFractionDigits: 6 });

/** The quantity of a movement, whose type gives the sign. */
export const quantityOrDefault = (text: string, fallback: number): number =>
  Math.abs(parseQuantityText(text, fallback));
