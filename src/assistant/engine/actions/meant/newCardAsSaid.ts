import { AMOUNT, readAmount } from '../../../../core/text/amount.ts';
import { wordStem } from '../../../../core/text/matchNames.ts';
import { trimText } from '../../../../core/text/normalizeText.ts';
import { numeralsToDigits } from '../../../../core/text/numerals.ts';
import { russian } from '../../../../core/text/russianPattern.ts';
import type { ProposedAction } from '../../orchestrator/requestTypes.ts';
import { unitOfWord } from '../../parser/stock/units.ts';
import { countsIn } from './howMany.ts';
import type { HeardRecords } from './knownRecords.ts';
import { names } from './spokenAmounts.ts';

const BREAK = /[ ,;:(–—-]{1,4}/g;
/** «, десять штук», «(8 шт.)» */
const COUNT = russian`^[ ,;:(–—-]{1,4}${AMOUNT} ?(?<unit>[а-яё²³]{1,12})\.?\)?$`;

/** What a name ends with, where that only counts. */
function countBehind(name: string): { plain?: string; amount?: string; unit?: string } {
  for (const { index } of name.matchAll(BREAK)) {
    const count = numeralsToDigits(name.slice(index)).match(COUNT)?.groups;
    if (count) return { ...count, plain: name.slice(0, index) };
  }
  return {};
}

/** A new card with the number that was said of its goods, and without it in the name: «Гофра 50 м» of what is kept in metres. */
export function newCardAsSaid(
  action: ProposedAction,
  said: Pick<HeardRecords, 'text' | 'assets' | 'about'>,
): ProposedAction {
  const name = trimText(action.payload.name);
  const unit = trimText(action.payload.unit) || 'шт';
  const { quantity: given } = action.payload;
  const { plain, amount, unit: written } = countBehind(name);
  const counted = readAmount(amount);
  const isCount = wordStem(written ?? '') === wordStem(unit) || (unitOfWord(written) ?? '') === unitOfWord(unit);
  if (counted && isCount && (!given || given === counted))
    return { ...action, payload: { ...action.payload, name: plain, quantity: counted } };
  if (given) return action;
  // «Пришли губки 50 и сгоны 10» as new goods without their number
  const own = said.about(name)?.own ?? said.text;
  const [quantity, ...others] = names(own, name) ? countsIn(own, { name, unit }, said) : [];
  return quantity && others.length === 0 ? { ...action, payload: { ...action.payload, quantity } } : action;
}
