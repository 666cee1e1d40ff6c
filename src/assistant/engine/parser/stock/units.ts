import { AMOUNT, readAmount } from '../../../../core/text/amount.ts';
import { nameStems, wordStem } from '../../../../core/text/matchNames.ts';
import { russian } from '../../../../core/text/russianPattern.ts';
import {
  ANY_UNIT,
  isMeasuredUnit,
  isPackage,
  isPortion,
  unitName,
  unitOfWord,
  unitWithin,
} from '../../../../core/text/unitWords.ts';
import type { Asset } from '../../../../core/warehouse/warehouseTypes.ts';
import { amountIn } from '../answers.ts';
import { answerOrAsk, type IntentContext } from '../intentTypes.ts';

export type Counted = Pick<Asset, 'name' | 'unit'>;

/** The unit of the first number: «2 кабеля 3 м» counts cables. */
const COUNTED = russian`^[^\d]{0,300}${AMOUNT} ?(?<unit>${ANY_UNIT})`;

/** The unit that a sentence counts new goods in. */
export const spokenUnit = (text: string): string => unitOfWord(text.match(COUNTED)?.groups?.unit) ?? 'шт';

/** The word that a sentence counts a card in; none in «5 коробок» of the card «Коробка для торта». */
export function spokenWord(text: string, { name }: Counted): string {
  const word = text.match(COUNTED)?.groups?.unit ?? '';
  return isPackage(word) && nameStems(name).split(' ').includes(wordStem(word)) ? '' : word;
}

export const keptUnit = ({ unit }: Counted): string => unit?.trim() || 'шт';

/** «1.500 саморезов» are hardly one and a half. Of sugar it may well be one and a half kilograms. */
const quantityQuestion = (written: string, card: Counted): string | null =>
  /^\d{1,3}[.,]\d{3}$/.test(written.trim()) && !isMeasuredUnit(keptUnit(card)) ? whichQuantity(card) : null;

const whichQuantity = ({ name }: Counted): string => `Уточни количество для «${name}».`;

/**
 * Asks for the amount in the card's own unit when the user counted in another one: three sacks of a card kept in
 * kilograms are not three kilograms, nor three packs of one kept in boxes three boxes.
 */
function unitQuestion(said: string, card: Counted): string | null {
  const kept = keptUnit(card);
  const [unit, ownUnit] = [unitOfWord(said), unitOfWord(kept) ?? kept];
  const [name, ownName] = [unitName(said), unitName(kept)];
  if (!said || (name && name === ownName)) return null;
  const isOtherMeasure = unit !== ownUnit && (isMeasuredUnit(said) || isMeasuredUnit(kept));
  const isBoxOfPieces = (unit === 'упак.' || unit === 'комп.') && kept === 'шт';
  const isAnyPackage = name === 'упаковка' && isPackage(kept);
  // «2 пачки» of what is kept in tablets
  const isKeptInPortions = unitOfWord(kept) === null || (ownName !== '' && isPortion(kept));
  const isOtherPortion = !isAnyPackage && isPortion(said) && isKeptInPortions;
  if (!isOtherMeasure && !isBoxOfPieces && !isOtherPortion) return null;
  const own = unitWithin(kept);
  return `«${card.name}» ведём в ${own}. Сколько это в ${own}?`;
}

/** How much of a card is meant, in its own unit: as it was written, or as the user says where that leaves a doubt. */
export function amountOf(card: Counted, context: IntentContext, written = '', unit = ''): number {
  const question = written ? (unitQuestion(unit, card) ?? quantityQuestion(written, card)) : whichQuantity(card);
  if (!question) return readAmount(written) ?? 0;
  return answerOrAsk(
    question,
    (words) => {
      const given = amountIn(words);
      const isClear = given && !unitQuestion(spokenWord(words, card), card) && !quantityQuestion(given.written, card);
      return isClear ? given.amount : null;
    },
    context,
  );
}
