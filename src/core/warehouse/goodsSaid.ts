import { onceForEach } from '../records/onceForEach.ts';
import { nameStems } from '../text/matchNames.ts';
import { sizesToDigits } from '../text/numerals.ts';
import { russian, says } from '../text/russianPattern.ts';
import { stripLeadingUnitWord, unitOfWord } from '../text/unitWords.ts';
import { findAssets, type NamedAsset } from './findAssets.ts';

export interface GoodsSaid<Card> {
  /** «зелёной шерсти» */
  words: string;
  /** What that can mean; none for goods of another kind than the stock has. */
  cards: Card[];
  /** What is said before and behind them. */
  before: string;
  behind: string;
}

/** What sets goods of one kind apart: «зелёная», «9%», «5W-30», «А4», «XL», «350 мл» */
const KIND = russian`^(?!(?:нов|стар|последн|свеж|хорош|друг|как|котор|кажд|цел|сам|карт|налич|машин|почт)[а-яё]{2,4}$|(?:просроч|испорч|слома|брако|разби|лишн)|[а-яё]{2,20}[ае]ние$)(?:[а-яё]{2,20}(?:[ыи]й|[ая]я|[ыиое]е|[ыи]х|[ую]ю|[ое]го|[нвтклр]ой)|\d{1,5}(?:%|[a-z]\S{0,6})|[а-яёa-z]{1,2}\d{1,4}|x{0,3}[sl]|m)$`;
const SIZE = russian`^\d{1,5} (?:мм|см|мл)$`;
const NAMES_SOMETHING = /\p{L}{3}|\p{L}\d/u;

/** «Масло 5» is no «Масло 82,5%». */
function isFraction(said: string, { name }: NamedAsset): boolean {
  const [, number] = said.match(/ (\d+)$/) ?? [];
  return number !== undefined && !name.split(/[^\d.,]+/).includes(number);
}

/** The goods that have a word in their names. */
const cardsByStem = onceForEach((goods: readonly NamedAsset[]) => {
  const cards = new Map<string, Set<NamedAsset>>();
  for (const card of goods) {
    for (const stem of nameStems(card.name).split(' ')) cards.set(stem, (cards.get(stem) ?? new Set()).add(card));
  }
  return cards;
});

/** «20 на 20», «9 процентов», «настилов по 2 м», as names are written */
const asWritten = (text: string): string =>
  sizesToDigits(text)
    .replace(/-(?:то|ка)(?=\s|$)/gi, '')
    .replace(/(^|\s)(\d{1,4}) на (?=\d{1,3}(?!\d))/g, '$1$2х')
    .replace(/(\d) процент[а-яё]*/gi, '$1%')
    .replace(/ (?:по|на) (?=\d{1,5}(?:[.,]\d)? ?(?:мм|см|мл|м|кг|г|л)(?:\s|$))/gi, ' ');

/**
 * Whether a run of words can be a name. To look for each of them through a large stock takes seconds: a long one has a card
 * with all its words, and none of them twice.
 */
function namesIn(words: readonly string[], goods: readonly NamedAsset[]): (from: number, end: number) => boolean {
  const cards = cardsByStem(goods);
  const stems = words.map((word) => nameStems(word).split(' '));
  return (from, end) => {
    const said = new Set(stems.slice(from, end).flat());
    const [first, ...others] = [...said].map((stem) => cards.get(stem));
    if (!first || others.includes(undefined) || said.size < end - from) return false;
    return end - from < 3 || [...first].some((card) => others.every((having) => having?.has(card)));
  };
}

/** The goods that a sentence speaks of, wherever they stand in it. */
export function goodsSaid<Card extends NamedAsset>(text: string, goods: readonly Card[]): GoodsSaid<Card> | undefined {
  const words = asWritten(text).split(/[\s;:!?()«»"]+|,(?!\d)/);
  const mayName = namesIn(words, goods);
  const tried = new Set<string>();
  const isFound = (name: string) =>
    !tried.has(name) && tried.add(name) && findAssets(goods, name).some((card) => !isFraction(name, card));
  const phrase = (from: number, to?: number) => words.slice(Math.max(from, 0), to).join(' ');
  // A run that can be no name begins no longer one. Somebody may ask in the middle of a long letter.
  const runsFrom = (from: number) => {
    let end = from;
    while (end < words.length && mayName(from, end + 1)) end += 1;
    return Array.from({ length: end - from }, (_, more) => ({ from, end: from + more + 1 }));
  };
  const named = words
    .flatMap((_, from) => runsFrom(from))
    .filter(({ from, end }) => NAMES_SOMETHING.test(phrase(from, end)))
    .map(({ from, end }) => {
      // «Белых» alone may mean anything white, and «3 банки сметаны» are no «Банка».
      const isNoun = words.slice(from, end).some((word) => !says(word, KIND) && !unitOfWord(word));
      const isCounted = /\d(?: \S+)?$/.test(phrase(from - 2, from));
      return { from, end, rank: Number(isNoun) * 100 + (end - from) * 10 + Number(isCounted) };
    })
    .toSorted((one, other) => other.rank - one.rank)
    .find(({ from, end }) => isFound(phrase(from, end)));
  if (!named) return undefined;
  const from = named.from - Number(says(words[named.from - 1], KIND));
  const size = phrase(named.end, named.end + 2);
  // «Пихта 30 мл» is how much of it, where it is kept in millilitres.
  const isSize =
    says(size, SIZE) &&
    findAssets(goods, phrase(named.from, named.end)).every(({ unit }) => !unit || !size.endsWith(unit));
  const end = named.end + (isSize ? 2 : Number(says(words[named.end], KIND)));
  const whole = phrase(from, end);
  const said = stripLeadingUnitWord(whole);
  const before = `${phrase(0, from)} ${whole.slice(0, whole.length - said.length)}`.trim();
  // «Чай 2 пачки, кофе 1»: the packs are no coffee.
  const isNext = from > 0 && words[from - 1] === '';
  return { words: said, cards: findAssets(goods, said), before: isNext ? `${before},` : before, behind: phrase(end) };
}
