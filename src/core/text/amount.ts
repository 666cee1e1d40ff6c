import { roundQuantity } from './formatQuantity.ts';

/** How people shorten large numbers, as pieces for `russian` patterns. "5 к" is no number: «5 к утру». */
const THOUSANDS = String.raw`(?: ?(?:(?:тысяч|тыщ|косар)[а-яё]{0,3}|тыс\.?|т\.? ?р\.?)|[кk])(?![а-яёa-z0-9])`;
const MILLIONS = ' ?(?:миллион[а-яё]{0,3}|лям(?:а|ов|ы)?|млн)(?![а-яёa-z0-9])';
export const MULTIPLIER = `(?:${THOUSANDS}|${MILLIONS})`;

/** What follows the first digits of "1.200.000", "1,200.50" and "1.200,50", where one mark sets off the thousands. */
const MARKED = [
  [',', String.raw`\.`],
  [String.raw`\.`, ','],
]
  .map(([mark, point]) => String.raw`(?:${mark}\d{3}){2,4}|(?:${mark}\d{3}){1,4}${point}\d{1,6}`)
  .join('|');

/**
 * Amounts as people write them: "3", "2,5", "10 000", "1 250.50", "1.200.000", "15 тысяч", "20к", "2 тысячи 300".
 *
 * `AMOUNT` is a piece for `russian` patterns. It never stops in the middle of an amount: "10 000" can't be read as 10,
 * nor "15 тысяч" as 15, and a range ("10-15") is no amount at all. A number glued to a word ("5 100-мм труб") belongs to
 * the name that follows.
 */
export const AMOUNT = amountPattern('amount');

/** The same piece under another group name, for patterns with two amounts. */
export function amountPattern(group: string): string {
  const blank = String.raw`[ \u00a0\u202f]`;
  const fraction = String.raw`(?:[.,]\d{1,6})?`;
  const grouped = String.raw`[1-9]\d{0,2}(?:${blank}\d{3}){1,4}${fraction}(?!-)`;
  const marked = String.raw`[1-9]\d{0,2}(?:${MARKED})`;
  const plain = String.raw`(?:0|[1-9]\d{0,14})${fraction}`;
  const end = String.raw`(?![.,/-]?\d|${blank}\d{3}(?!\d{0,3}-)|${MULTIPLIER})`;
  const inParts = String.raw`[1-9]\d{0,2}${THOUSANDS} \d{3}(?!\d)`;
  return `(?<${group}>(?:${inParts}|(?:${marked}|${grouped}|${plain})${MULTIPLIER}?)${end})`;
}

const WRITTEN =
  /^(?<number>\d+(?:\.\d+)?)(?:(?<thousands>ты[сщ]|косар|т\.?р|[кk])(?:\D{0,6}(?<rest>\d{3})$)?|(?<millions>млн|миллион|лям))?/i;

const MARKED_NUMBER = new RegExp(String.raw`^[1-9]\d{0,2}(?:${MARKED})(?![.,]?\d)`);
const withoutMarks = (digits: string): string =>
  digits.replace(MARKED_NUMBER, (number) => number.replaceAll(number.replace(/\d/g, '')[0], ''));

/** The number of such a text, or null when it names none. */
export function readAmount(text: string | null | undefined): number | null {
  const written = withoutMarks((text ?? '').replace(/\s/g, ''))
    .replace(',', '.')
    .match(WRITTEN)?.groups;
  if (!written) return null;
  const factor = written.thousands ? 1000 : written.millions ? 1_000_000 : 1;
  return roundQuantity(Number(written.number) * factor + Number(written.rest ?? 0));
}

const MONEY_GROUPS = /^-?[1-9]\d{0,2}(?:[.,]\d{3})+$/;

/** Money has no thousandths, so "10.000" and "10,000" mean ten thousand: "10000". */
export function ungroupMoney(text: string): string {
  const digits = text.replace(/\s/g, '');
  return MONEY_GROUPS.test(digits) ? digits.replace(/[.,]/g, '') : digits;
}

export const readMoney = (text: string | null | undefined): number | null => readAmount(ungroupMoney(text ?? ''));
