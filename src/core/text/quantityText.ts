import { formatNumber } from '../i18n/formats.ts';
import { getLanguage } from '../i18n/language.ts';
import { ungroupMoney } from './amount.ts';
import { roundQuantity } from './formatQuantity.ts';

/** "1,200.50". "0,125" is an eighth that was typed with a comma. */
const ENGLISH_GROUPS = /^-?[1-9]\d{0,2}(?:,\d{3})+(?:\.\d*)?$/;

/**
 * What was typed into a number field: a plain decimal with a point or a comma, so "1,125" is one and an eighth. On English
 * screens that comma sets off the thousands, and where it can't, three digits behind it are unreadable. A blank field
 * gives the fallback, and anything unreadable NaN, which no form accepts.
 */
export function parseQuantityText(text: string, fallback = 0): number {
  const typed = text.replace(/\s/g, '');
  if (!typed) return fallback;
  const isEnglish = getLanguage() === 'en';
  const hasGroups = isEnglish && ENGLISH_GROUPS.test(typed);
  if (isEnglish && !hasGroups && /,\d{3}/.test(typed)) return Number.NaN;
  const number = hasGroups ? typed.replaceAll(',', '') : typed.replace(',', '.');
  return /^-?(\d{1,15}(\.\d*)?|\.\d+)$/.test(number) ? roundQuantity(number) : Number.NaN;
}

/** The same for a sum of money. */
export const parseMoneyText = (text: string, fallback = 0): number => parseQuantityText(ungroupMoney(text), fallback);

/** A stored number as a field shows it for editing, with the comma or point of the user's language. */
export const quantityText = (value: number): string =>
  formatNumber(value, { useGrouping: false, maximumFractionDigits: 6 });

/** The quantity of a movement, whose type gives the sign. */
export const quantityOrDefault = (text: string, fallback: number): number =>
  Math.abs(parseQuantityText(text, fallback));
