import { itemStems, wordStem } from '../core/text/matchNames.ts';
import { normalizeText } from '../core/text/normalizeText.ts';
import { russian, says } from '../core/text/russianPattern.ts';
import { ANY_MONTH } from '../core/time/monthNames.ts';

interface NamedInFull<Item> {
  items: Item[];
  /** Where the names stand. */
  places: { from: number; to: number }[];
  /** The message without their names: the «1/2» of a tap is no date. */
  rest: string;
}

/** «сколько ламп 5 марта» asks about a day, also where there is a «Лампа 5». */
const REST_OF_DATE = russian`^(?:[./-]\d| ?${ANY_MONTH})`;

/** «2018+», «Краска (белая)»: they belong to the name, too. */
const LAST_SIGNS = /[^\p{L}\p{N}\s]+$/u;

/**
 * The items whose whole names stand in the message, in any grammatical case: «болтов М8 60» are one of many bolts.
 * A name of one word isn't looked for, since it may as well stand for all of its kind.
 */
export function namedInFull<Item extends { name: string }>(message: string, items: readonly Item[]): NamedInFull<Item> {
  const words = [...message.matchAll(/[\p{L}\p{N}]+/gu)];
  const said = words.map(([word]) => wordStem(normalizeText(word)));
  const found = items.flatMap((item) => {
    const name = itemStems(item).split(' ');
    const first = said.findIndex((_, at) => name.every((stem, next) => said[at + next] === stem));
    if (first < 0 || name.length < 2) return [];
    const last = words[first + name.length - 1];
    const end = last.index + last[0].length;
    const signs = item.name.trim().match(LAST_SIGNS)?.[0] ?? '';
    const place = { item, from: words[first].index, to: message.startsWith(signs, end) ? end + signs.length : end };
    return says(message.slice(place.to), REST_OF_DATE) ? [] : [place];
  });
  // «болт М8 60» names no «Болт М8».
  const meant = found.filter(
    ({ from, to }) => !found.some((other) => other.from <= from && other.to >= to && other.to - other.from > to - from),
  );
  return {
    items: meant.map(({ item }) => item),
    places: meant.map(({ from, to }) => ({ from, to })),
    rest: meant.reduce((text, { from, to }) => text.slice(0, from) + ' '.repeat(to - from) + text.slice(to), message),
  };
}
