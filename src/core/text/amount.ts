/**
 * Amounts as people write them: "3", "2,5", "10 000", "1 250.50".
 *
 * `AMOUNT` is a piece for `russian` patterns. It never stops before a further digit, so that "10 000" can't be read
 * as 10; a number glued to a word ("5 100-мм труб") belongs to the name that follows, not to the amount.
 */
export const AMOUNT = amountPattern('amount');

/** The same piece under another group name, for patterns with two amounts. */
export function amountPattern(group: string): string {
  const blank = String.raw`[ \u00a0\u202f]`;
  const fraction = String.raw`(?:[.,]\d{1,6})?`;
  const grouped = String.raw`[1-9]\d{0,2}(?:${blank}\d{3}){1,4}${fraction}(?!-)`;
  const end = String.raw`(?![.,]?\d|${blank}\d{3}(?!\d{0,3}-))`;
  return `(?<${group}>(?:${grouped}|(?:0|[1-9]\\d{0,14})${fraction})${end})`;
}

/** The number of such a text, or null when it names none. */
export function readAmount(text: string | null | undefined): number | null {
  const digits = (text ?? '')
    .replace(/\s/g, '')
    .replace(',', '.')
    .match(/^\d+(?:\.\d+)?/);
  return digits ? Number(digits[0]) : null;
}

/** An amount of money: it has no thousandths, so "10.000" means ten thousand. */
export function readMoney(text: string | null | undefined): number | null {
  const digits = (text ?? '').replace(/\s/g, '');
  return readAmount(/^\d{1,3}(?:[.,]\d{3})+$/.test(digits) ? digits.replace(/[.,]/g, '') : digits);
}
