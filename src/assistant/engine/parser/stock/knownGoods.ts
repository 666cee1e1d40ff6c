import { stripLeadingUnitWord } from '../../../../core/text/matchNames.ts';
import { numeralsToDigits } from '../../../../core/text/numerals.ts';
import { russian, says } from '../../../../core/text/russianPattern.ts';
import { findAssets } from '../../../../core/warehouse/findAssets.ts';
import { isStockItem } from '../../../../core/warehouse/stockItems.ts';
import type { Asset } from '../../../../core/warehouse/warehouseTypes.ts';
import { namedInFull } from '../../../../reports/namedInFull.ts';
import type { IntentContext } from '../intentTypes.ts';
import { isMember } from '../tasks/personName.ts';
import { UNIT_WORD } from './units.ts';

/** Stands in an order for the goods that it names in full. */
export const MARK = '«№№»';

export interface GoodsOrder {
  /** The order with the mark: what a name holds («с корицей», «для торта», «5 м») means nothing else any more. */
  order: string;
  /** The cards that a word of the order means. */
  find(hint: string): Asset[];
}

export function readGoods(order: string, { assets, people }: Pick<IntentContext, 'assets' | 'people'>): GoodsOrder {
  const goods = assets.filter(isStockItem);
  const { items, places } = namedInFull(order, goods);
  const [first] = places.toSorted((one, other) => one.from - other.from);
  const rest = first ? order.slice(first.to) : '';
  const isNamed = first && !endsInCount(order.slice(first.from, first.to), rest);
  const named = isNamed ? items.filter((_, index) => places[index].from === first.from) : [];
  const marked = isNamed
    ? `${order.slice(0, first.from).replace(/[«"“]$/, '')}${MARK}${rest.replace(/^[»"”]/, '')}`
    : order;
  return {
    order: recipientLast(numeralsToDigits(marked), people),
    // «мешка «№№»»
    find: (hint) => (MARK.includes(stripLeadingUnitWord(hint).trim()) ? named : findAssets(goods, hint)),
  };
}

/** «20 шт» of «труба 20 шт» counts the pipes, also where there is a card «Труба 20». */
const UNIT_BEHIND = russian`^ ?${UNIT_WORD}`;
const endsInCount = (name: string, rest: string): boolean => /\s\d+$/.test(name) && says(rest, UNIT_BEHIND);

/** «выдай Рустаму 2 молотка со склада», «выдай 2 молотка Рустаму со склада» → «выдай 2 молотка со склада Рустаму» */
function recipientLast(order: string, people: readonly string[] | undefined): string {
  const words = order.split(/\s+/);
  for (const at of [1, words.indexOf(MARK) + 1]) {
    const length = [2, 1].find((count) => isMember(words.slice(at, at + count).join(' '), people));
    if (length) return [...words.slice(0, at), ...words.slice(at + length), ...words.slice(at, at + length)].join(' ');
  }
  return order;
}
