import { MULTIPLIER } from '../../../core/text/amount.ts';
import { nameStems } from '../../../core/text/matchNames.ts';
import { numeralsToDigits } from '../../../core/text/numerals.ts';
import { russian } from '../../../core/text/russianPattern.ts';
import { amountIn } from './answers.ts';

/** What people say before they put something right. */
const TURN =
  '(?:ой|нет|тьфу|стоп|стой|погоди(?:те)?|(?:точнее|вернее)(?: сказать)?|то есть|в смысле|вру|извини(?:те)?|ошиб(?:ся|л[аи]сь|ка|очка)|неправильно|перепутал[аи]?|на самом деле|вообще-то|(?:я )?(?:имел[аи]? в виду|хотел[аи]? сказать)|поправ(?:к[аи]|очка|лю(?:сь)?)|оговорил(?:ась|ся))';
const CORRECTION = russian`^(?:(?:(?:ну|хотя|а),?|не,(?= ${TURN})) )?(?<turn>(?:${TURN}[,.:! ]{1,3}){1,4})?(?:не (?<wrong>[^,]{1,60}?),? а )?(?<instead>.{1,240})$`;
const CORRECTION_FIRST = russian`^(?<instead>.{1,60}?),? а не (?<wrong>.{1,60})$`;
const SCALE = russian`^${MULTIPLIER}`;

const partsOf = (text: string): Record<string, string | undefined> =>
  (text.match(CORRECTION_FIRST) ?? text.match(CORRECTION))?.groups ?? {};

/** «нет, Софье», «не Рустаму, а Софье», «Софье, а не Рустаму» → «Софье»; null when the text corrects nothing. */
export function wordsInstead(text: string, said: string): string | null {
  const onlyNumber = text.match(/^не, (.{1,60})$/i)?.[1];
  if (onlyNumber && amountIn(onlyNumber) !== null) return onlyNumber;
  const { turn, wrong, instead } = partsOf(text);
  const isAboutThat = wrong && nameStems(said).includes(nameStems(wrong));
  // «Ой, ещё 300 за такси» adds to what was said.
  return (turn || isAboutThat) && instead && !/^ещ[её]\s/i.test(instead) ? instead : null;
}

/** «нет, Софье» may answer the first question, too; «нет крышки» is a reason. */
export const wordsMeant = (text: string): string => (/^\S+[,.!]/.test(text) && wordsInstead(text, '')) || text;

/**
 * An order and its answers with what a message corrects in them: «не 2, а 3», «не красные, а белые», or «нет, 3» where
 * only one number was said. Null when it corrects nothing of them, or may mean several places.
 */
export function withCorrection(said: readonly string[], text: string): string[] | null {
  const { turn, wrong, instead } = partsOf(text);
  const number = instead ? amountIn(instead) : null;
  if (!instead || (!wrong && !(turn && number))) return null;
  const written = said.map(numeralsToDigits);
  const places = written.flatMap((words, at) =>
    (wrong ? findWords(words, amountIn(wrong)?.written ?? wrong) : findNumbers(words)).map((place) => ({
      at,
      ...place,
    })),
  );
  if (places.length !== 1) return null;
  const [{ at, from, to }] = places;
  const after = written[at].slice(to);
  // Behind «10 тысяч», «нет, 9» are thousands as well, but «нет, 9000» and «нет, 11 тысяч» say them themselves.
  const rest = number && number.amount >= 1000 ? after.replace(SCALE, '') : after;
  const corrected = written[at].slice(0, from) + (number?.written ?? instead) + rest;
  return said.map((words, other) => (other === at ? corrected : words));
}

interface Place {
  from: number;
  to: number;
}

const findNumbers = (text: string): Place[] =>
  [...text.matchAll(/\d+(?:[.,]\d+)?/g)].map(({ 0: number, index }) => ({ from: index, to: index + number.length }));

/** Where the words stand, in whatever grammatical case. */
function findWords(text: string, wanted: string): Place[] {
  const words = [...text.matchAll(/\d+(?:[.,]\d+)?|[\p{L}\p{N}]+/gu)];
  const stems = nameStems(wanted).split(' ');
  return words.flatMap(({ index }, at) => {
    const found = words.slice(at, at + stems.length);
    const last = found.at(-1);
    const isWanted = last && nameStems(found.map(([word]) => word).join(' ')) === stems.join(' ');
    return isWanted ? [{ from: index, to: last.index + last[0].length }] : [];
  });
}
