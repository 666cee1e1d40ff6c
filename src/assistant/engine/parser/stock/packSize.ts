import { AMOUNT, readAmount } from '../../../../core/text/amount.ts';
import { roundQuantity } from '../../../../core/text/formatQuantity.ts';
import { nameStems } from '../../../../core/text/matchNames.ts';
import { allMatches, russian, says, textAfter } from '../../../../core/text/russianPattern.ts';
import {
  ANY_UNIT,
  isMeasuredUnit,
  isPortion,
  MANY_THINGS,
  PIECE_WORD,
  stripLeadingUnitWord,
  unitName,
  unitOfWord,
} from '../../../../core/text/unitWords.ts';
import type { IntentContext } from '../intentTypes.ts';
import type { SpokenMovement } from './readMovement.ts';
import { amountOf, type Counted, keptUnit } from './units.ts';

/** «по 50 кг»: what is in each package, or else in all of them. */
export interface PackSize {
  said: string;
  amount: string;
  unit: string;
  isEach: boolean;
  /** The order without it. */
  others: string;
}

const SIZE = russian` (?:(?<each>по|на) )?${AMOUNT} ?(?<unit>${ANY_UNIT}|${MANY_THINGS}|%)`;
const PIECES = russian`^${PIECE_WORD}$`;
const GOODS_END = russian`^(?:[.,!]|$| (?:во?|на|из|со?|для|от)\>)`;

/** «5 мешков сахара по 50 кг», «масло 82%». Without «по» what follows may be other goods: «2 ведра 3 кг сахара». */
export function sizeIn(order: string): PackSize | null {
  const sizes = allMatches(order, SIZE);
  const size = sizes.findLast(({ groups }) => groups?.each) ?? sizes.at(-1);
  if (!size?.groups) return null;
  const { each, amount, unit } = size.groups;
  const isSize = each || ((unit === '%' || unitOfWord(unit)) && says(textAfter(size), GOODS_END));
  const others = order.slice(0, size.index) + textAfter(size);
  return isSize ? { said: size[0].trim(), amount, unit, isEach: Boolean(each), others } : null;
}

/**
 * «3 шприца по 5 мл» are those that are called so, and «5 мешков сахара по 50 кг» are sugar. Where all that there are have
 * another size, these are new.
 */
export function ofSize(told: SpokenMovement, size: PackSize): SpokenMovement {
  const { said, amount, unit } = size;
  const called = ` ${nameStems(`${amount} ${unit}`)} `;
  const namesakes = told.cards.filter(({ name }) => ` ${nameStems(name)} `.includes(called));
  if (namesakes.length > 0) return { ...told, cards: namesakes };

  const isPacked = told.item !== stripLeadingUnitWord(told.item);
  const isMeant = (name: string) => !says(name, SIZE) && (isPacked || nameStems(name) === nameStems(told.item));
  const cards = told.cards.filter(({ name }) => isMeant(name));
  const note = [said, told.places?.note].filter(Boolean).join(', ');
  const places = told.places && { ...told.places, note, isGuess: true };
  if (cards.length > 0) return { ...told, cards, places, size };
  // «3 коробки открыток по 100 шт»: no goods are called «Открытки 100 шт».
  const isOfPieces = told.cards.length === 0 && isPacked && says(unit, PIECES);
  if (!isOfPieces) return { ...told, cards, item: `${told.item} ${amount} ${unit}` };
  const written = String(inAll(told.written, size));
  return { ...told, places, written, counted: `${written} ${unit}` };
}

const inAll = (packs: string, { amount }: PackSize): number =>
  roundQuantity((readAmount(packs) ?? 0) * (readAmount(amount) ?? 0));

/** «5 мешков по 50 кг» are 250 of a card kept in kilograms, and 5 of one kept in sacks. */
export function amountPacked(card: Counted, context: IntentContext, written: string, word: string, size: PackSize) {
  const kept = keptUnit(card);
  const isCalledSo = (said: string) => unitName(said) === unitName(kept);
  const isOwnUnit = word && (isMeasuredUnit(word) || isCalledSo(word));
  const unit = unitOfWord(size.unit);
  // A pack of napkins holds 100 of them, and no 100 packs.
  const isHeld = unit
    ? unit === unitOfWord(kept) && (!isPortion(kept) || isCalledSo(size.unit))
    : nameStems(size.unit) === nameStems(kept);
  if (!isOwnUnit && isHeld) return size.isEach ? inAll(written, size) : amountOf(card, context);
  return amountOf(card, context, word || !isMeasuredUnit(kept) ? written : '', word);
}
