import { numeralsToDigits } from '../../../core/text/numerals.ts';
import { russian, says } from '../../../core/text/russianPattern.ts';

const NUMBER =
  /(?<number>\d{1,3}(?:[ \u00a0\u202f]\d{3}(?!\d)){1,4}|\d{1,15}(?:[.,]\d{1,6})?)(?: ?(?:(?<thousands>ты[сщ]|косар|т\.? ?р|[кk](?![а-яёa-z]))|(?<millions>млн|миллион|лям)))?/gi;
/** What people say in place of a number. */
const WORDS: readonly [said: RegExp, number: number][] = [
  [russian`\<(?:пар[ауы]|парочк[ауи]|об[ае]|обоих|обеих|обоим|обеим)\>`, 2],
  [russian`\<половин`, 0.5],
  [russian`\<треть\>`, 1 / 3],
  [russian`\<четверть\>`, 0.25],
  [russian`\<(?:сот[кнь]|процент)|%`, 0.01],
  [russian`\<(?:ты(?:сяч|щ)[уа]?|косарь?)\>`, 1000],
  [russian`\<(?:миллион|лям)\>`, 1_000_000],
];

/** Every number that a text names, in figures or in words. */
export function numbersIn(text: string): number[] {
  const written = [...numeralsToDigits(text).matchAll(NUMBER)].flatMap(({ groups = {} }) => {
    const number = Number(groups.number.replace(/\s/g, '').replace(',', '.'));
    const parts = /\s/.test(groups.number) ? groups.number.split(/\s/).map(Number) : [];
    return [number * (groups.thousands ? 1000 : groups.millions ? 1_000_000 : 1), ...parts];
  });
  return [...written, ...WORDS.flatMap(([said, number]) => (says(text, said) ? number : []))];
}

const LONG_NUMBER = /\d(?:[ ()\u00a0-]{0,2}\d){8,}/g;

/** Phones and the like, without what stands between their digits. */
export const longNumbersIn = (text: string): string[] =>
  (text.match(LONG_NUMBER) ?? []).map((number) => number.replace(/\D/g, ''));

/** Of a long text any number could be made of some two. */
const MOST_COMBINED = 60;

const isSame = (one: number, other: number): boolean => Math.abs(one - other) < 0.006 * Math.max(1, Math.abs(other));

/**
 * Whether a number was named, or is what two of those named make together; by these factors one unit differs from another.
 * Of what there is all can go, a part, or as much as leaves the rest that was named.
 */
export function followsFrom(
  number: number,
  named: readonly number[],
  balances: readonly number[],
  factors: readonly number[] = [1],
): boolean {
  const some = named.slice(0, MOST_COMBINED);
  const isThere = (one: number) => factors.some((factor) => isSame(one * factor, number));
  return (
    [...named, ...balances].some(isThere) ||
    balances.some((there) =>
      named.some((one) => isThere(there - one) || isThere(one - there) || isThere(there * one)),
    ) ||
    isThere(named.reduce((sum, one) => sum + one, 0)) ||
    some.some((one, at) =>
      some
        .slice(at + 1)
        .some((other) => [one + other, one - other, other - one, one * other, one / other, other / one].some(isThere)),
    )
  );
}
