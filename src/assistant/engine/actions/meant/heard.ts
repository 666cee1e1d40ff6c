import { AMOUNT, readAmount } from '../../../../core/text/amount.ts';
import { roughStem, wordStem } from '../../../../core/text/matchNames.ts';
import { normalizeForMatch } from '../../../../core/text/normalizeText.ts';
import { numeralsToDigits } from '../../../../core/text/numerals.ts';
import { allMatches, russian, says } from '../../../../core/text/russianPattern.ts';
import { unitOfWord } from '../../parser/stock/units.ts';

interface Word {
  stem: string;
  /** Without its case ending. */
  beginning: string;
  /** «10 пар» says nothing of «Парафин». */
  isUnit: boolean;
}

const wordsOf = (text: string): Word[] =>
  normalizeForMatch(text)
    .split(' ')
    .filter((word) => word.length >= 3)
    .map((word) => ({ stem: wordStem(word), beginning: roughStem(word), isUnit: unitOfWord(word) !== null }));

/** One word in two forms, or two that begin alike: «картошки» and «Картофель», «сап» and «Сапборд». */
function isAlike(one: Word, said: Word): boolean {
  if (one.stem === said.stem) return true;
  const [short, long] = [one.beginning, said.beginning].sort((a, b) => a.length - b.length);
  let shared = 0;
  while (shared < short.length && short[shared] === long[shared]) shared += 1;
  return !said.isUnit && shared >= 3 && (shared === short.length || (shared > 3 && shared > 0.6 * short.length));
}

/** Tells of a name which of its words somebody has said, in whatever form. */
export function listenTo(text: string): (name: string) => string[] {
  const said = wordsOf(text);
  return (name) =>
    wordsOf(name)
      .filter((word) => said.some((other) => isAlike(word, other)))
      .map(({ stem }) => stem);
}

/** Whether one text says every word of the other. */
export const saysAll = (text: string, other: string): boolean => listenTo(text)(other).length === wordsOf(other).length;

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
/** Behind a number they belong to that one. */
const THOUSAND = russian`(?:^|[^\d ]) ?тысяч[ау]\>`;
const BOTH = russian`(?:^|[^\d ]) ?(?:пару|обе|оба|обоих|обеих)\>`;

/** The amounts that somebody has said. What is glued to a word belongs to a name: «М500», «А4». */
export function saidAmounts(text: string): number[] {
  const amounts = allMatches(numeralsToDigits(text), AMOUNTS).map(({ groups }) => readAmount(groups?.amount));
  const inWords = [...(says(text, THOUSAND) ? [1000] : []), ...(says(text, BOTH) ? [2] : [])];
  return [...amounts.filter((amount) => amount !== null), ...inWords];
}
