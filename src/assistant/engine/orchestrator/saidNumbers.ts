import { numeralsToDigits } from '../../../core/text/numerals.ts';
import { russian, says } from '../../../core/text/russianPattern.ts';

const NUMBER =
  /(?<number>\d{1,3}(?:[ \u00a0\u202f]\d{3}(?!\d)){1,4}(?:,\d{1,2}(?!\d))?|\d{1,15}(?:[.,]\d{1,6})?)(?: ?(?:(?<thousands>ты[сщ]|косар|т\.? ?р|[кk](?![а-яёa-z]))|(?<millions>млн|миллион|лям)))?/gi;
/** What people say in place of a number. */
const WORDS: readonly [said: RegExp, number: number][] = [
  [russian`\<(?:пар[ауы]|парочк[ауи]|об[ае]|обоих|обеих|обоим|обеим)\>`, 2],
  [russian`\<половин`, 0.5],
  [russian`\<треть\>`, 1 / 3],
  [russian`\<четверть\>`, 0.25],
  [russian`\<(?:сот[кнь]|процент)|%`, 0.01],
  [russian`\<(?:тысячу|тыщу|косарь)\>`, 1000],
  [russian`\<(?:миллион|лям)\>`, 1_000_000],
];

/** Every number that a text names, in figures or in words. */
export function numbersIn(text: string): number[] {
  const said = numeralsToDigits(text);
  const found = [...said.matchAll(NUMBER)];
  const written = found.map(({ groups = {} }) => {
    const number = Number(groups.number.replace(/\s/g, '').replace(',', '.'));
    return number * (groups.thousands ? 1000 : groups.millions ? 1_000_000 : 1);
  });
  // «Пелёнки 60х90 200 штук»
  const last = found.flatMap(({ groups = {} }) => (/\s/.test(groups.number) ? Number(groups.number.slice(-3)) : []));
  // «12 магнитов по 150 и 3 карты по 300»
  const prices = found.flatMap(({ index }, at) => (at > 0 && said.startsWith(' по ', index - 4) ? at : []));
  const total = prices.reduce((sum, at) => sum + written[at - 1] * written[at], 0);
  const words = WORDS.flatMap(([word, number]) => (says(text, word) ? number : []));
  return [...written, ...last, ...words, ...(total ? [total] : [])];
}

const LONG_NUMBER = /\d(?:[ ()\u00a0-]{0,2}\d){4,}/g;

/** Sums, phones and the like by their last digits, without what stands between: «+7» and «8» begin the same phone. */
export const longNumbersIn = (text: string): string[] =>
  (text.match(LONG_NUMBER) ?? []).map((number) => number.replace(/\D/g, '').slice(-10));

/** Of a long text any number could be made of some two. */
const MOST_COMBINED = 60;

/** Whether a number is one of those known, or what two of them make together. */
export function followsFrom(number: number, known: readonly number[]): boolean {
  const isIt = (one: number) => Math.abs(one - number) < 0.006;
  const pairs = known
    .slice(0, MOST_COMBINED)
    .flatMap((one, at, some) => some.slice(at + 1).map((other) => [one, other] as const));
  return (
    known.some(isIt) ||
    pairs.some(([one, other]) => [one + other, Math.abs(one - other), one * other, one / other, other / one].some(isIt))
  );
}
