import { AMOUNT, readAmount } from '../../../../core/text/amount.ts';
import { nameStems } from '../../../../core/text/matchNames.ts';
import { numeralsToDigits } from '../../../../core/text/numerals.ts';
import { allMatches, replaceAllMatches, russian, says } from '../../../../core/text/russianPattern.ts';
import { unitOfWord } from '../../parser/stock/units.ts';
import { TURN } from '../../parser/wordsInstead.ts';
import { listenExactly } from './heard.ts';
import { type Named, tiedToNames, WHEN } from './numbersOfNames.ts';

export interface ReadNumbers {
  /** The message with the numbers that hold. */
  text: string;
  /** Those that were taken back. */
  takenBack: readonly number[];
}

const MOST_CORRECTED = 5;

/**
 * What the numbers of a message are, before anything is held against them: «пришло 12, вру, 10» says 10, «10 утром и
 * столько же вечером» 10 twice, and in «группе 4 выдали рацию» the 4 counts nothing.
 */
export function readNumbers(said: string, items: readonly Named[]): ReadNumbers {
  const takenBack: number[] = [];
  const names = items.map(({ name }) => name);
  let text = said;
  for (let next = corrected(text, names); next && takenBack.length < MOST_CORRECTED; next = corrected(text, names)) {
    text = next.text;
    takenBack.push(next.wrong);
  }
  return { text: tiedToNames(withRepeated(text), items), takenBack };
}

const AS_MANY = russian`\<${AMOUNT}(?<between>[^\d]{1,100}?)столько же\>`;
const withRepeated = (text: string): string =>
  says(text, russian`столько же`)
    ? replaceAllMatches(numeralsToDigits(text), AS_MANY, (_, { amount, between }) => ` ${amount}${between}${amount}`)
    : text;

/** «Не 12» and «какие 12» after that number only deny it. */
const DENIED = russian`\<(?:не|какие|какой|какая|какое) ${AMOUNT}(?:,? а\>)?`;

/** «30 перчаток ой 20» */
const TURNED = russian`^(?<thing>.{0,60}?)[,.!…–— ]{1,4}(?:(?:ну|а|хотя) )?(?<turn>(?:(?:не[,.…]|${TURN})[,.!… ]{1,4}){1,4})$`;
/** «30 перчаток, наврала, 20» */
const SET_OFF = russian`^(?<thing>[^,.;:!?…–—]{0,60})[,.!…–—]{1,3} (?<turn>[а-яё-]{2,15}(?:,? [а-яё-]{2,15}){0,2})[,.!…]{1,3} $`;
/** «Вечером», «в зал» and «красных» add something. */
const ADDS = russian`^(?:и|а|но|плюс|еще|снова|опять|также|тоже|${WHEN}|во?|на|ко?|со?|у|из|от|для|по|за|до|после|через)\>|(?:ых|их|ые|ие|ую|ая|ое|ого)\>`;
/** Nobody is wrong by more: «12 ламп, недорого, 1500» tells the price. */
const FARTHEST = 10;

/** The message without the first number that the next one replaces; null when each of them holds. */
function corrected(said: string, names: readonly string[]): { text: string; wrong: number } | null {
  const plain = numeralsToDigits(said);
  const text = replaceAllMatches(plain, DENIED, (found, { amount = '' }) =>
    plain.indexOf(amount) < plain.indexOf(found) ? ' не,' : found,
  );
  const numbers = allMatches(text, russian`\<${AMOUNT}`).map(({ 0: found, index = 0, groups }) => {
    const written = groups?.amount ?? '';
    const end = index + found.length;
    return { written, amount: readAmount(written) ?? 0, from: end - written.length, end };
  });
  for (const [at, right] of numbers.slice(1).entries()) {
    const { from, end, amount: wrong } = numbers[at];
    const between = text.slice(end, right.from);
    const [behind] = text.slice(right.end).split(/[,.;:!?…–—]/, 1);
    const isFar = Math.max(wrong / right.amount, right.amount / wrong) > FARTHEST;
    // «Две пачки по 24, то есть 48»
    const isProduct = at > 0 && numbers[at - 1].amount * wrong === right.amount;
    const thing = isFar || isProduct ? null : thingCorrected(between, behind, names);
    if (thing !== null) return { text: text.slice(0, from) + right.written + thing + text.slice(right.end), wrong };
  }
  return null;
}

/** What the first number counted, where the words between two numbers take it back; null where they don't. */
function thingCorrected(between: string, behind: string, names: readonly string[]): string | null {
  const { thing, turn = '' } = (between.match(TURNED) ?? between.match(SET_OFF))?.groups ?? {};
  if (thing === undefined) return null;
  const own = nameStems(thing).split(' ');
  // «Нет 3 касок» and «сахар, 10 пачек» go on with something else.
  const isSame = behind.split(' ').every((word) => !word || unitOfWord(word) || own.includes(nameStems(word)));
  if (says(between, TURNED) && (isSame || !says(turn, russian`^нет $`))) return thing;
  const namesThing = names.some((name) => listenExactly(turn)(name).length > 0);
  return isSame && !says(turn, ADDS) && !namesThing ? thing : null;
}
