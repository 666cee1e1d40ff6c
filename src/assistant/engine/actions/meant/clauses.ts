import { AMOUNT } from '../../../../core/text/amount.ts';
import { numeralsToDigits } from '../../../../core/text/numerals.ts';
import { replaceAllMatches, russian, says } from '../../../../core/text/russianPattern.ts';
import { UNIT_WORD } from '../../parser/stock/units.ts';
import { listenExactly, listenTo } from './heard.ts';
import { tellsOfDeed } from './spokenMovement.ts';

/** What a message says of one of several things. */
interface Told {
  /** The part that names it. */
  own: string;
  /** The parts that name other things. */
  others: readonly string[];
  /** The whole clause, with the verb, the people and the place that it shares with other things, and without their numbers. */
  clause: string;
}

interface Part {
  words: string;
  /** The goods that it names best. */
  names: readonly string[];
}

/** Each part keeps the comma or the word that joins it to the one before. */
export const BORDER = /(?=,\s|;\s|\.\s+[А-ЯЁ]|\s(?:и(?! так\s)|а|но|плюс)\s)/;

/** Thousands of names are compared with each part, and a longer text is a list or a letter. */
const MOST_PARTS = 20;

/** «Полотенца, 6 штук, и халат»: a number with its unit alone counts what stands before it. */
const ONLY_COUNT = russian`^, ${AMOUNT} ?${UNIT_WORD}$`;

export function partsOf(text: string, names: readonly string[]): Part[] {
  const parts: string[] = [];
  for (const part of text.split(BORDER, MOST_PARTS + 1)) {
    if (parts.length > 0 && says(numeralsToDigits(part), ONLY_COUNT)) parts.push(parts.pop() + part);
    else parts.push(part);
  }
  const isRead = parts.length > 1 && parts.length <= MOST_PARTS;
  return isRead ? parts.map((words) => ({ words, names: namedBest(words, names) })) : [{ words: text, names: [] }];
}

function namedBest(words: string, names: readonly string[]): string[] {
  const heard = listenExactly(words);
  const counted = names.map((name) => ({ name, count: heard(name).length })).filter(({ count }) => count > 0);
  const most = Math.max(...counted.map(({ count }) => count));
  return counted.filter(({ count }) => count === most).map(({ name }) => name);
}

/** What a message says of the thing of this name; null where no part names it, and where there is nothing to tell apart. */
export type TellApart = (name: string) => Told | null;

/** Reads a message clause by clause: «огурцов 5 кг привезли, а бананов 10 забрала столовая». */
export function tellApart(text: string, names: readonly string[]): TellApart {
  let clauses: Part[][] | undefined;
  return (name) => {
    if (!names.includes(name)) return null;
    clauses ??= clausesOf(partsOf(text, names));
    const parts = clauses.flat();
    const exact = parts.filter((part) => part.names.includes(name));
    const own = exact.length > 0 ? exact : parts.filter(({ words }) => listenTo(words)(name).length > 0);
    const others = parts.filter((part) => part.names.length > 0 && !own.includes(part));
    if (own.length === 0 || others.length === 0) return null;
    const isCounted = own.some(({ words }) => says(numeralsToDigits(words), COUNTED));
    const clause = clauses.filter((clause) => own.some((part) => clause.includes(part))).flat();
    return {
      own: wordsOf(own),
      others: others.map(({ words }) => words),
      clause: clause.map((part) => (others.includes(part) ? withoutGoods(part, isCounted) : part.words)).join(''),
    };
  };
}

const wordsOf = (parts: readonly Part[]): string => parts.map(({ words }) => words).join('');

/** A clause ends where other goods have a verb of their own. */
function clausesOf(parts: readonly Part[]): Part[][] {
  const clauses: Part[][] = [];
  for (const part of parts) {
    const last = clauses.at(-1);
    const isNext = last?.some(({ names }) => names.length > 0) && part.names.length > 0;
    if (last && !(isNext && hasVerb(part) && last.some(hasVerb))) last.push(part);
    else clauses.push([part]);
  }
  return clauses;
}

/** «Соли» and «мыла» are no verbs, and «мы им» and «они нам» need none. */
const hasVerb = (part: Part): boolean => says(part.words, SIDES) || tellsOfDeed(withoutGoods(part, true));
const SIDES = russian`\<(?:мы|нам)\>`;

const COUNTED = russian`\<(?<each>по )?${AMOUNT}(?: ?${UNIT_WORD})?`;

/** «Розы и тюльпаны по 10»: that number is everybody's. */
function withoutGoods({ words, names }: Part, isCounted: boolean): string {
  const uncounted = replaceAllMatches(numeralsToDigits(words), COUNTED, (found, { each }) =>
    each && !isCounted ? found : ' ',
  );
  const rest = uncounted.split(' ').filter((word) => !names.some((name) => listenExactly(word)(name).length > 0));
  return /[а-яё]{2}/i.test(rest.join('')) ? rest.join(' ') : '';
}
