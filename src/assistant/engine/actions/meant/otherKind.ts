/*
 * Checks the kind or size a message speaks of against the stock card picked for it. A card's name
 * is reduced to stems, and cards that share the first stem count as kin, so the noun has to come
 * first there. One path looks beside that noun in the message for a describing word the card
 * lacks, and words a Russian hint that offers the kin by id. The other ranks the kin by the sizes
 * in their names and answers «большой» or «маленький» with the last or the first of them.
 */
import { isMoneyAccount } from '../../../../core/money/ledger.ts';
import { itemStems, nameStems } from '../../../../core/text/matchNames.ts';
import { numeralsToDigits, sizesToDigits } from '../../../../core/text/numerals.ts';
import { russian, says } from '../../../../core/text/russianPattern.ts';
import type { Asset } from '../../../../core/warehouse/warehouseTypes.ts';
import { CHOICES_SHOWN } from '../../parser/answers.ts';
import { inUnitOf } from '../../parser/stock/inUnitOf.ts';
import { unitOfWord } from '../../parser/stock/units.ts';
import { BORDER } from './clauses.ts';
import { listenTo } from './heard.ts';
import type { KnownStock } from './knownRecords.ts';
import { amountsIn, sizesIn } from './spokenAmounts.ts';
import { goodsIn } from './unknownGoods.ts';
import { ANY_KIND } from './whichKind.ts';

const KIND = /(?:[ыио]й|[аяоеыи]я|[оеыи]е|[уюя]ю|[ыи]х|[ое]го|[ое]му|[ыи]м)$/;

/** «Обычное молоко» is the one that the speaker means. */
export const isKind = (word: string): boolean =>
  (word.length >= 5 && KIND.test(word.toLowerCase()) && !ANY_KIND.test(word.toLowerCase()) && !/^обычн/i.test(word)) ||
  /^\d+[а-яa-z]{1,2}$/i.test(word);

/** «Мужские куртки» and «УЗО 63А» are no «Куртки детские» and no «УЗО 40А»: the word beside the name that it lacks. */
export function otherKindSaid(card: Asset, text: string): string | null {
  const own = itemStems(card).split(' ');
  const words = sizesToDigits(text).split(/[\s,.;:!?]+/);
  const noun = words.findIndex((word) => nameStems(word) === own[0]);
  const said = new Set(nameStems(text).split(' '));
  // A card whose every further stem was said is the right one. A name of a single stem has nothing
  // to lack, so it gives null here.
  const lacksOne = own.slice(1).some((word) => !said.has(word));
  if (noun < 0 || !lacksOne || isMoneyAccount(card)) return null;
  const beside = [words[noun - 1], words[noun + 1]].filter((word) => word && !own.includes(nameStems(word)));
  // Digits are cut off before the unit is looked up, so a figure glued to a unit is taken for an
  // amount and not for a kind.
  const other = beside.find(
    (word) => listenTo(word)(card.name).length === 0 && isKind(word) && unitOfWord(word.replace(/^\d+/, '')) === null,
  );
  return other ? `${words[noun]} ${other}` : null;
}

export const kinOf = (card: Asset, stock: KnownStock): Asset[] =>
  goodsIn(stock).filter((item) => itemStems(item).split(' ')[0] === itemStems(card).split(' ')[0]);

/** The other kinds of it go by their ids. */
export function otherKindHint(card: Asset, said: string, kin: readonly Asset[]): string {
  // The card is left out by identity, so kin must hold the same object and not a copy.
  const listed = kin
    .filter((item) => item !== card)
    .slice(0, CHOICES_SHOWN)
    .map(({ id, name }) => `${id} «${name}»`)
    .join(', ');
  return `это «${card.name}», а человек говорит «${said}»${listed && `. Есть и ${listed}`}`;
}

/**
 * Names are rewritten into both units in turn. Compared by bare figures, 1 кг would sort below 250
 * г.
 */
const SMALLEST_UNITS = ['г', 'мл'];
const LARGE = russian`\<(?:больш|крупн)`;
/**
 * The endings are spelled out so that «малина» is not heard as small.
 */
const SMALL = russian`\<(?:мал(?:еньк|ый|ая|ую|ые|ых|ого|ой)|мелк)`;

/** «Большой раствор» is the one of 360 ml, and no other kind than the one of 100 ml. */
export function ofSize(card: Asset, moved: unknown, stock: KnownStock): Asset | undefined {
  // «20 больших ящиков и 10 маленьких»
  const isOfThis = (part: string) =>
    amountsIn(part).includes(Number(moved)) && (says(part, LARGE) || says(part, SMALL));
  // With 10 moved, «20 больших ящиков и 10 маленьких» leaves the second part, so «больших» does
  // not decide. If no part has both the amount and a size word, the whole text is used.
  const said = stock.text.split(BORDER).find(isOfThis) ?? stock.text;
  // «250 г» is less than «1 кг».
  const inSmallest = (name: string) => SMALLEST_UNITS.reduce((written, unit) => inUnitOf(written, { unit }), name);
  // Several sizes in one name are multiplied: 2 and 3 rank as 6.
  const sizeOf = ({ name }: Asset) => sizesIn(inSmallest(name)).reduce((size, one) => size * one, 1);
  const kin = kinOf(card, stock).toSorted((one, other) => sizeOf(one) - sizeOf(other));
  // «Мелкую, 41/50» names the size itself.
  const figures = numeralsToDigits(said).match(/\d{1,6}/g) ?? [];
  const numbers = figures.map(Number).filter((figure) => figure !== moved);
  // A size word decides only between two or more kin that all have a size in their names. One
  // figure in the message equal to any of those sizes turns the choice off.
  const isSized =
    kin.length > 1 &&
    kin.every(({ name }) => sizesIn(name).length > 0 && !sizesIn(name).some((size) => numbers.includes(size)));
  // Large is asked first, so it wins when both words occur. With neither there is no choice.
  return isSized ? (says(said, LARGE) ? kin.at(-1) : says(said, SMALL) ? kin[0] : undefined) : undefined;
}
