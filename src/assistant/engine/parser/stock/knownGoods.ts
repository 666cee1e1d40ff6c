import { numeralsToDigits } from '../../../../core/text/numerals.ts';
import { russian, says } from '../../../../core/text/russianPattern.ts';
import { stripLeadingUnitWord, UNIT_WORD } from '../../../../core/text/unitWords.ts';
import { findAssets } from '../../../../core/warehouse/findAssets.ts';
import { isStockItem } from '../../../../core/warehouse/stockItems.ts';
import type { Asset } from '../../../../core/warehouse/warehouseTypes.ts';
import { namedInFull } from '../../../../reports/namedInFull.ts';
import type { IntentContext } from '../intentTypes.ts';
import { joinShelfNames } from './shelfNames.ts';
import { inUsualOrder } from './usualOrder.ts';

/** Stands in an order for the goods that it names in full. */
export const MARK = '«№№»';

export interface GoodsOrder {
  /** The order with the mark: what a name holds («с корицей», «для торта», «5 м») means nothing else any more. */
  order: string;
  /** The cards that a word of the order means. */
  find(hint: string): Asset[];
}

type Known = Pick<IntentContext, 'assets' | 'people' | 'sections'>;

/** Several rules read one order, each against thousands of cards. */
const ordersRead = new WeakMap<Known, Map<string, GoodsOrder>>();

export function readGoods(said: string, known: Known): GoodsOrder {
  const read = ordersRead.get(known) ?? new Map<string, GoodsOrder>();
  const goods = read.get(said) ?? readOrder(said, known);
  ordersRead.set(known, read.set(said, goods));
  return goods;
}

function readOrder(said: string, { assets, people, sections }: Known): GoodsOrder {
  const order = joinShelfNames(said, sections);
  const goods = assets.filter(isStockItem);
  const { items, places } = findNamed(order, goods);
  const [first] = places.toSorted((one, other) => one.from - other.from);
  const rest = first ? order.slice(first.to) : '';
  const isNamed = first && !endsInCount(order.slice(first.from, first.to), rest);
  const named = isNamed ? items.filter((_, index) => places[index].from === first.from) : [];
  const marked = isNamed
    ? `${order.slice(0, first.from).replace(/[«"“]$/, '')}${MARK}${rest.replace(/^[»"”]/, '')}`
    : order;
  // «мешка «№№»»
  const search = (hint: string) => (MARK.includes(stripLeadingUnitWord(hint).trim()) ? named : findAssets(goods, hint));
  const found = new Map<string, Asset[]>();
  const find = (hint: string) => {
    const cards = found.get(hint) ?? search(hint);
    found.set(hint, cards);
    return cards;
  };
  return { order: inUsualOrder(numeralsToDigits(marked), (words) => find(words).length > 0, people), find };
}

interface NamedGoods {
  items: Asset[];
  places: { from: number; to: number }[];
}

function findNamed(order: string, goods: readonly Asset[]): NamedGoods {
  const inFull = namedInFull(order, goods);
  if (inFull.items.length > 0) return inFull;
  const begun = namedInFull(order, goods.flatMap(beginningsOf));
  return { items: begun.items.map(({ card }) => card), places: begun.places };
}

const PREPOSITION = /\s(?:со?|из|для|на|во?|от|по|под|без)\s+\S+(?=\s)/gi;

/** «плёнки для ламинации» stands for «Плёнка для ламинации А4», and would part the order where a place begins. */
const beginningsOf = (card: Asset): { name: string; card: Asset }[] =>
  [...card.name.matchAll(PREPOSITION)].map((found) => ({
    name: card.name.slice(0, found.index + found[0].length),
    card,
  }));

/** «20 шт» of «труба 20 шт» counts the pipes, also where there is a card «Труба 20». */
const UNIT_BEHIND = russian`^ ?${UNIT_WORD}`;
const endsInCount = (name: string, rest: string): boolean => /\s\d+$/.test(name) && says(rest, UNIT_BEHIND);
