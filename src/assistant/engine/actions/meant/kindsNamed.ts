import { readAmount } from '../../../../core/text/amount.ts';
import { itemStems, nameStems } from '../../../../core/text/matchNames.ts';
import { numeralsToDigits, sizesToDigits } from '../../../../core/text/numerals.ts';
import type { Asset } from '../../../../core/warehouse/warehouseTypes.ts';
import type { ActionPayload } from '../../orchestrator/requestTypes.ts';
import { unitOfAmount, unitOfWord } from '../../parser/stock/units.ts';
import { BORDER } from './clauses.ts';
import { amountsFor, EACH } from './spokenAmounts.ts';
import { tellingWords } from './whichKind.ts';

/** «С0 и с1 побились, по 20 штук», «4 футболки L и 2 M»: the kinds that have each their own word and number there. */
export function kindsCounted(cards: readonly Asset[], text: string): { card: Asset; quantity_change: number }[] {
  const each = readAmount(numeralsToDigits(text).match(EACH)?.groups?.amount);
  const parts = text.split(BORDER).map((part) => ({ part, stems: nameStems(part).split(' ') }));
  const wordsOf = (card: Asset) => itemStems(card).split(' ');
  return cards.flatMap((card) => {
    const own = wordsOf(card).filter((word) =>
      cards.every((other) => other === card || !wordsOf(other).includes(word)),
    );
    const told = parts.find(({ stems }) => own.some((word) => stems.includes(word)));
    const [amount = each, ...more] = told && !each ? amountsFor(told.part, [card], undefined) : [];
    return told && amount && more.length === 0 ? [{ card, quantity_change: amount }] : [];
  });
}

/** Of several kinds the one whose own word was said, or which is counted in the unit that was: «две кроны», «6 кило». */
export function bestSaid(cards: readonly Asset[], { quantity_change }: ActionPayload, text: string): Asset | undefined {
  const said = new Set(nameStems(sizesToDigits(text)).split(' '));
  const shared = (card: Asset) => tellingWords(itemStems(card)).filter((word) => said.has(word)).length;
  const most = Math.max(...cards.map(shared));
  const best = cards.filter((card) => shared(card) === most);
  const unit = unitOfAmount(numeralsToDigits(text), Number(quantity_change));
  const counted = best.filter((card) => unit !== null && unitOfWord(card.unit ?? '') === unit);
  return [best, counted].find((found) => found.length === 1)?.[0];
}
