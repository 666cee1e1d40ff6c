import { roundQuantity } from './formatQuantity.ts';

/**
 * What was typed into a number field: a plain decimal with a point or a comma, so "1,125" is one and an eighth. A blank
 * field gives the fallback, and anything unreadable NaN, which no form accepts.
 */
export function parseQuantityText(text: string, fallback = 0): number {
  const typed = text.replace(/\s/g, '').replace(',', '.');
  if (!typed) return fallback;
  return /^-?(\d{1,15}(\.\d*)?|\.\d+)$/.test(typed) ? roundQuantity(typed) : Number.NaN;
}

/** The quantity of a movement, whose type gives the sign. */
export const quantityOrDefault = (text: string, fallback: number): number =>
  Math.abs(parseQuantityText(text, fallback));
