import { AMOUNT, readAmount } from '../../../../core/text/amount.ts';
import { wordStem } from '../../../../core/text/matchNames.ts';
import { normalizeForMatch } from '../../../../core/text/normalizeText.ts';
import { numeralsToDigits } from '../../../../core/text/numerals.ts';
import { allMatches, russian, says } from '../../../../core/text/russianPattern.ts';

const wordsOf = (text: string): string[] =>
  normalizeForMatch(text)
    .split(' ')
    .filter((word) => word.length >= 3)
    .map(wordStem);

/** «Картошка» and «Картофель», «сап» and «Сапборд»: most of the shorter word begins the other one. */
function isAlike(one: string, other: string): boolean {
  let shared = 0;
  while (shared < one.length && one[shared] === other[shared]) shared += 1;
  return shared >= 3 && shared > 0.6 * Math.min(one.length, other.length);
}

/** Tells of a name which of its words somebody has said, in whatever form. */
export function listenTo(text: string): (name: string) => string[] {
  const said = [...new Set(wordsOf(text))];
  return (name) => wordsOf(name).filter((word) => said.some((other) => isAlike(word, other)));
}

export interface Named {
  id: string;
  name: string;
}

/** Those of the records that the words name best, the best first. */
export function recordsHeard<Row extends Named>(rows: readonly Row[], text: string): Row[] {
  const heard = listenTo(text);
  const named = rows.map((row) => ({ row, words: heard(row.name).length })).filter(({ words }) => words > 0);
  return named.sort((one, other) => other.words - one.words).map(({ row }) => row);
}

const AMOUNTS = russian`\<${AMOUNT}`;
/** Behind a number it belongs to that one. */
const THOUSAND = russian`(?:^|[^\d ]) ?тысяч[ау]\>`;
const BOTH = russian`\<(?:пар[ауы]|об[ае]|обоих|обеих)\>`;

/** The amounts that somebody has said. What is glued to a word belongs to a name: «М500», «А4». */
export function saidAmounts(text: string): number[] {
  const amounts = allMatches(numeralsToDigits(text), AMOUNTS).map(({ groups }) => readAmount(groups?.amount));
  const inWords = [...(says(text, THOUSAND) ? [1000] : []), ...(says(text, BOTH) ? [2] : [])];
  return [...amounts.filter((amount) => amount !== null), ...inWords];
}
