import { isNameInDative } from '../../../../core/people/firstNames.ts';
import { AMOUNT } from '../../../../core/text/amount.ts';
import { allMatches, replaceAllMatches, russian, says } from '../../../../core/text/russianPattern.ts';
import { isMeasuredUnit, unitOfWord } from '../../../../core/text/unitWords.ts';
import { findAssets, findSection } from '../../../../core/warehouse/findAssets.ts';
import type { StockMoveType } from '../../../../core/warehouse/movementTable.ts';
import { isStockItem } from '../../../../core/warehouse/stockItems.ts';
import type { Asset } from '../../../../core/warehouse/warehouseTypes.ts';
import { PRICE_OR_TIME } from '../namePattern.ts';
import { ofSize, type PackSize, sizeIn } from './packSize.ts';
import { countsGoods, isReason, type Known, readPlaces, type SpokenPlaces, splitNote } from './places.ts';
import { isRecipient } from './recipient.ts';
import { isName, type Phrase, wordsOf } from './spokenWords.ts';

interface SpokenGoods {
  /** «мешков торфа» */
  item: string;
  /** The cards that this can mean. */
  cards: Asset[];
  /** «5»; empty when the order does not count the goods: how many is asked, never assumed. */
  written: string;
  /** «5 мешков торфа» */
  counted: string;
}

export interface SpokenMovement extends SpokenGoods {
  /** Null when the order says more than places and a note, since that would be lost. */
  places: SpokenPlaces | null;
  size?: PackSize;
}

type Find = (item: string) => Asset[];

/** «саморезов, 1 дрель» are two, unless a card is called so. */
function findWhole(goods: readonly Asset[], item: string): Asset[] {
  const cards = findAssets(goods, item);
  return countsGoods(item, goods) ? cards.filter(({ name }) => countsGoods(name, goods)) : cards;
}

/** What moves, where from, where to and why, in whatever order people say it; null when no goods are named. */
export function readMovement(said: string, type: StockMoveType, known: Known): SpokenMovement | null {
  const size = sizeIn(said);
  const whole = size?.isEach ? null : readWhole(said, type, known);
  if (!size || whole?.cards.length) return whole;
  const told = readWhole(size.others, type, known);
  const sized = told?.written ? ofSize(told, size) : null;
  return sized && (size.isEach || sized.cards.length > 0) ? sized : (whole ?? readWhole(said, type, known));
}

function readWhole(said: string, type: StockMoveType, known: Known): SpokenMovement | null {
  const goods = known.assets.filter(isStockItem);
  const found = new Map<string, Asset[]>();
  const find: Find = (item) => {
    const cards = found.get(item) ?? findWhole(goods, item);
    found.set(item, cards);
    return cards;
  };
  const aside = allMatches(said, PRICE_OR_TIME).map(([words]) => words.trim());
  const read: ReadWords = (words, reason = '') => {
    const { phrases, note } = splitNote(words, type === 'written_off', known.sections);
    const spoken = findGoods(phrases, find, known);
    const why = [reason, note, ...aside].filter(Boolean).join(', ');
    return spoken && { ...spoken, places: readPlaces(spoken.others, why, type, known) };
  };
  const line = replaceAllMatches(said, PRICE_OR_TIME, ' ')
    .replace(/\s*\n\s*/g, ', ')
    .replace(/[.!\s]+$/, '');
  const words = wordsOf(line, known.sections, goods);
  const whole = read(words);
  if (type !== 'written_off') return whole;
  const told = (!whole?.places?.note && readReason(words, whole, read, goods)) || whole;
  return told?.cards.length === 0 ? (withoutAdjective(words, read) ?? told) : told;
}

/** «Просроченные», «битый», «завядшие», but «взрослый» and «высший» tell which */
const BROKEN = russian`^[а-яё]{1,20}(?:[аео]нн|[вбгдкх]ш|[аио]сш|[иуы]т|рван|гнил|тухл|мят|кисл|ржав|плох|негодн|бракованн|стар)(?:ых|ые|ый|ой|ую|ого|ое|их|ие|ий|его|ее)$`;

/** «2 просроченные вакцины»: goods that go are in the stock, so a word that none is called by tells why. */
function withoutAdjective(words: readonly string[], read: ReadWords): SpokenMovement | null {
  const ways = words.map((word, at) => says(word, BROKEN) && read(words.toSpliced(at, 1), word));
  return ways.find((way) => way && way.cards.length > 0) || null;
}

type ReadWords = (words: readonly string[], reason?: string) => SpokenMovement | null;

/** «2 лампы со склада разбились»: nobody writes the comma. */
function readReason(
  words: readonly string[],
  whole: SpokenMovement | null,
  read: ReadWords,
  goods: readonly Asset[],
): SpokenMovement | null {
  const named = whole?.cards.length ? whole.item.split(' ') : [];
  for (const [at, word] of words.entries()) {
    const reason = words.slice(at).join(' ');
    if (at === 0 || named.includes(word) || !isReason(reason)) continue;
    // «брак, 3 стакана», «3 л масла»: what sounds like «сломана» or «протекла» may be other goods.
    const isCounted = words.slice(Math.max(at - 2, 0), at).some(isAmount);
    if (isCounted && findAssets(goods, word).length > 0) continue;
    const told = read(words.slice(0, at), reason);
    if (told?.places && told.cards.length > 0) return told;
  }
  return null;
}

/** The goods with the phrases that stand around them. */
interface FoundGoods extends SpokenGoods {
  others: Phrase[];
}

/** The goods stand alone, or behind a place: «из гаража 30 литров бензина», «со склада насос». */
function findGoods(phrases: readonly Phrase[], find: Find, { people, sections }: Known): FoundGoods | null {
  const starts = phrases.flatMap(({ role, words }) =>
    role === 'plain' ? { words, at: 0 } : words.map((_, at) => ({ words, at })).slice(1),
  );
  const isLikely = ({ words, at }: { words: string[]; at: number }) =>
    at === 0 || isAmount(words[at]) || isName(words[at]);
  for (const { words, at } of [...starts.filter(isLikely), ...starts]) {
    const { whom, ...goods } = readGoods(words.slice(at), find, people);
    const isNew =
      goods.written && isItem(goods.item) && (at === 0 || findSection(sections, words.slice(0, at).join(' ')));
    if (goods.cards.length === 0 && !isNew) continue;
    const others = phrases.flatMap((phrase, index): Phrase | [] => {
      if (phrase.words === words) return at > 0 ? { ...phrase, words: words.slice(0, at) } : [];
      // «соседу со склада насос»
      const isWhom = index === 0 && phrase.role === 'plain' && isRecipient(phrase.words, people, true);
      return isWhom ? { ...phrase, role: 'whom' } : phrase;
    });
    return withCount({ ...goods, others: whom.length > 0 ? [...others, { role: 'whom', words: whom }] : others });
  }
  return null;
}

/** «бензин из гаража 30 литров» */
function withCount(goods: FoundGoods): FoundGoods {
  const countIn = (words: string[]) => words.findIndex((word, at) => isAmount(word) && unitOfWord(words[at + 1]));
  const counting = goods.written ? undefined : goods.others.find(({ words }) => countIn(words) >= 0);
  if (!counting) return goods;
  const at = countIn(counting.words);
  const [written, unit] = counting.words.slice(at);
  const rest = counting.words.filter((_, place) => place !== at && place !== at + 1);
  const others = goods.others.map((phrase) => (phrase === counting ? { ...phrase, words: rest } : phrase));
  return {
    ...goods,
    ...{ written, counted: `${written} ${unit}` },
    others: others.filter(({ role, words }) => role !== 'plain' || words.length > 0),
  };
}

const NO_ITEM = russian`^(?:$|(?:или|и|по|за|раза?|\d{1,9})(?: |$)|шт[а-яё]{0,3}$|[^а-яёa-z0-9«"])`;
const isItem = (words: string): boolean => !says(words, NO_ITEM) && !isMeasuredUnit(words);

/** «Кофе» and «воду» only look like it. */
const SURELY_WHOM = russian`(?:[ая]м|[кц]е|[нчщ]ику|телю)$`;

/** «Всю краску» is the paint: how much that is, is asked. */
const ALL = russian`^(?:все|всю|весь)$`;

type SplitGoods = SpokenGoods & { whom: string[] };

/** «5 мешков торфа Ромашке», «Петру насос»: who gets the goods stands on either side of them. */
function readGoods(words: readonly string[], find: Find, people: Known['people']): SplitGoods {
  const lengths = [3, 2, 1].filter((length) => length < words.length);
  // «Школе № 7», «учебники группе 14», but not «саморезы Петру 14» and «бригаде 5 досок»
  const isNumbered = (before: string, goods: readonly string[]) =>
    before === '№' ||
    (/^[а-яё]/.test(before) && !isNameInDative(before) && (goods[0] === words[0] || isAmount(goods[0])));
  const ways = [
    { whom: [], goods: words },
    ...lengths.map((length) => ({ whom: words.slice(0, length), goods: words.slice(length) })),
    ...lengths.map((length) => ({ whom: words.slice(-length), goods: words.slice(0, -length) })),
  ]
    .filter(
      ({ whom, goods }) =>
        whom.length === 0 ||
        (isRecipient(whom, people, true) &&
          !says(whom.at(-1), ALL) &&
          !whom.some((word, at) => isAmount(word) && !isNumbered(whom[at - 1], goods))),
    )
    .map(({ whom, goods }) => ({ whom, ...countGoods(goods, find) }));
  const isClear = ({ whom, item, counted }: SplitGoods) =>
    whom.length > 0 && isItem(item) && (isRecipient(whom, people) || (counted && words.indexOf(whom[0]) === 0));
  const known = ways.filter(({ cards }) => cards.length > 0);
  const counted = known.filter(({ written }) => written);
  // «Петру насос» is no kind of pump, nor «соседке насос».
  const isNamed = ({ whom }: SplitGoods) =>
    whom.length > 0 && (isRecipient(whom, people) || says(whom[0], SURELY_WHOM));
  return counted.find(isNamed) ?? counted[0] ?? known.find(isNamed) ?? known[0] ?? ways.find(isClear) ?? ways[0];
}

const ONLY_AMOUNT = russian`^${AMOUNT}$`;
const isAmount = (word: string): boolean => says(word, ONLY_AMOUNT);

/** «5 мешков торфа», «торф 5 мешков», «торф 5», «весь торф» */
function countGoods(spoken: readonly string[], find: Find): SpokenGoods {
  const words = spoken.length > 1 && says(spoken[0], ALL) ? spoken.slice(1) : spoken;
  const said = words.join(' ');
  const at = words.length > 1 && isAmount(words[0]) ? 0 : words.findLastIndex(isAmount);
  const unit = words.slice(at + 1).join(' ');
  const isBehind = at > 0 && (unit ? unitOfWord(unit) !== null : find(said).length === 0);
  if (at !== 0 && !isBehind) return { item: said, cards: find(said), written: '', counted: '' };
  const item = isBehind ? words.slice(0, at).join(' ') : unit;
  return { item, cards: find(item), written: words[at], counted: `${words[at]} ${unit}` };
}
