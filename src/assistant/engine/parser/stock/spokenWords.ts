import { onceForEach } from '../../../../core/records/onceForEach.ts';
import { AMOUNT } from '../../../../core/text/amount.ts';
import { numeralsToDigits } from '../../../../core/text/numerals.ts';
import { replaceAllMatches, russian, says } from '../../../../core/text/russianPattern.ts';
import { ANY_UNIT, UNIT_WORD, unitOfWord } from '../../../../core/text/unitWords.ts';
import type { Asset, AssetSection } from '../../../../core/warehouse/warehouseTypes.ts';
import { namedInFull } from '../../../../reports/namedInFull.ts';

interface Place {
  from: number;
  to: number;
}

/**
 * The words of an order. What a shelf or an item is called holds together as one word, whatever it says: «зала выдачи»,
 * «рулета с маком», «шнура 5 м». Numbers are digits without blanks.
 */
export function wordsOf(said: string, sections: readonly AssetSection[], goods: readonly Asset[] = []): string[] {
  const shelves = namedInFull(said, sections);
  const names = new Map([...shelves.places, ...itemNamed(shelves.rest, goods)].map((place) => [place.from, place]));
  const words: string[] = [];
  let at = 0;
  for (const { from, to } of [...names.values()].toSorted((one, other) => one.from - other.from)) {
    words.push(...plainWords(said.slice(at, from).replace(/[«"“]$/, '')), said.slice(from, to));
    at = /[»"”]/.test(said.charAt(to)) ? to + 1 : to;
  }
  return [...words, ...plainWords(said.slice(at))];
}

export const isName = (word: string): boolean => /\s/.test(word);

const QUOTED_OR_WORD = /[«"“][^«»"“”]{1,120}[»"”][.,!]?|\S+/g;
const COUNT = russian`(?<before>\<)${AMOUNT}(?: ?(?<unit>${ANY_UNIT}))?`;

const plainWords = (text: string): string[] =>
  replaceAllMatches(
    numeralsToDigits(text),
    COUNT,
    (_, { before = '', amount = '', unit = '' }) => before + amount.replace(/\s/g, '') + (unit && ` ${unit}`),
  ).match(QUOTED_OR_WORD) ?? [];

/** The first item that is named in full, or up to where its name would part the order. */
function itemNamed(said: string, goods: readonly Asset[]): Place[] {
  const inFull = namedInFull(said, goods);
  const { places } = inFull.items.length > 0 ? inFull : namedInFull(said, goods.flatMap(beginningsOf));
  const [first] = places.toSorted((one, other) => one.from - other.from);
  return first && !endsInCount(said.slice(first.from, first.to), said.slice(first.to)) ? [first] : [];
}

const ABOUT = /\s(?:со?|из|для|на|во?|от|по|под|без)\s+\S+(?=\s)/gi;

/** «плёнки для ламинации» stands for «Плёнка для ламинации А4». */
const beginningsOf = onceForEach(({ name }: Asset) =>
  [...name.matchAll(ABOUT)].map((found) => ({ name: name.slice(0, found.index + found[0].length) })),
);

/** «20 шт» of «труба 20 шт» counts the pipes, also where there is a card «Труба 20». */
const UNIT_BEHIND = russian`^ ?${UNIT_WORD}`;
const endsInCount = (name: string, rest: string): boolean => /\s\d+$/.test(name) && says(rest, UNIT_BEHIND);

/** Words that belong together: what stands behind one preposition, or behind none. */
export interface Phrase {
  role: 'from' | 'to' | 'whom' | 'plain';
  words: string[];
}

const FROM = /^(?:со?|из|от)$/i;
/** «Блинов с рыбой на склад», but «с большой полки», «с мастерской», «с кладовой» and «со второй» */
const WITH = russian`^со? (?!(?:втор|четверт|пят|шест|девят|десят|гостин)ой)[а-яё]{1,20}(?:[бзлпрстхжш]ой|[аи]ной|[^ое]вой|[жшц]ей|шней)(?: (?:со?|из|от|на|во?|для|к))?$`;
/** «у Глеба», but not «у нас» */
const AT_SOMEBODY = /^[Уу] [А-ЯЁ]/;
const TO = /^(?:на|во?|для|к)$/i;
/** «кому Петру» is as good as «Петру». */
const WHOM = /^кому$/i;
/** They tell nothing of goods and places. */
const NO_PART = /^(?:обратно|назад|срочно|сейчас|сегодня|ещ[её])$/i;
/** All movements are of today. */
const OTHER_DAY = /^(?:(?:поза)?вчера|(?:после)?завтра)$/i;
export const isOtherDay = (word: string): boolean => OTHER_DAY.test(word);
const DASH = /^[—–→-]$/;
const CLAUSE_END = /[,;:]$/;

/** The words up to each comma or dash. «на Лесную, 5» is one place. */
export function clausesOf(words: readonly string[]): string[][] {
  const clauses: string[][] = [[]];
  for (const [at, word] of words.entries()) {
    const isAddress =
      word.endsWith(',') && /^\d/.test(words[at + 1] ?? '') && !unitOfWord(words[at + 2]?.replace(CLAUSE_END, ''));
    const isLast = CLAUSE_END.test(word) && !isAddress;
    if (!DASH.test(word)) clauses.at(-1)?.push(isLast ? word.slice(0, -1) : word);
    if (isLast || DASH.test(word)) clauses.push([]);
  }
  return clauses.map((clause) => clause.filter(Boolean)).filter((clause) => clause.length > 0);
}

/** «2 дымаря Матвею из омшаника» → «2 дымаря Матвею», from «омшаника» */
export function phrasesOf(clause: readonly string[]): Phrase[] {
  const phrases: Phrase[] = [{ role: 'plain', words: [] }];
  for (const [at, word] of clause.entries()) {
    const isWith = says(clause.slice(at, at + 3).join(' '), WITH);
    const isFrom = (FROM.test(word) && !isWith) || AT_SOMEBODY.test(`${word} ${clause[at + 1]}`);
    const role = isFrom ? 'from' : TO.test(word) ? 'to' : 'plain';
    if (role !== 'plain' || WHOM.test(word)) phrases.push({ role, words: [] });
    else if (isOtherDay(word)) phrases.push({ role, words: [word] }, { role, words: [] });
    else if (!NO_PART.test(word)) phrases.at(-1)?.words.push(word);
  }
  return phrases.filter(({ role, words }) => role !== 'plain' || words.length > 0);
}
