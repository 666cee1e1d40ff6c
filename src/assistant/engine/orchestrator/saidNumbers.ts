import { numeralsToDigits } from '../../../core/text/numerals.ts';
import { russian, says } from '../../../core/text/russianPattern.ts';

const GROUPED = /\d{1,3}(?:[ \u00a0\u202f]\d{3}(?!\d)){1,4}/g;
const PLAIN = /\d{1,15}(?:[.,]\d{1,6})?/g;
/** What people say in place of a number. */
const WORDS: readonly [said: RegExp, number: number][] = [
  [russian`\<(?:пар[ауы]|парочк[ауи]|об[ае]|обоих|обеих)\>`, 2],
  [russian`\<половин`, 0.5],
  [russian`\<треть\>`, 1 / 3],
  [russian`\<четверть\>`, 0.25],
  [russian`\<(?:сот[кнь]|процент)|%`, 0.01],
  [russian`\<(?:ты(?:сяч|щ)[уа]?|косарь?)\>`, 1000],
  [russian`\<(?:миллион|лям)\>`, 1_000_000],
];

/** Every number that a text names, in figures or in words; a large one counts whole and by its groups. */
export function numbersIn(text: string): number[] {
  const written = numeralsToDigits(text);
  const grouped = (written.match(GROUPED) ?? []).map((number) => Number(number.replace(/\s/g, '')));
  const plain = (written.match(PLAIN) ?? []).map((number) => Number(number.replace(',', '.')));
  return [...plain, ...grouped, ...WORDS.flatMap(([said, number]) => (says(text, said) ? number : []))];
}

/** Of a long text any number could be made of some two. */
const MOST_COMBINED = 60;

const isSame = (one: number, other: number): boolean => Math.abs(one - other) < 0.006 * Math.max(1, Math.abs(other));

/** Whether a number was named, or is what two of those named make together; thousands may be left out, and kilos be grams. */
export function followsFrom(number: number, known: readonly number[]): boolean {
  const some = known.slice(0, MOST_COMBINED);
  const isThere = (one: number) => [one, one * 1000, one / 1000].some((meant) => isSame(meant, number));
  return (
    known.some(isThere) ||
    isThere(known.reduce((sum, one) => sum + one, 0)) ||
    some.some((one, at) =>
      some
        .slice(at + 1)
        .some((other) => [one + other, one - other, other - one, one * other, one / other, other / one].some(isThere)),
    )
  );
}
