/*
 * Tells whether two quantities were booked on each other's goods. Each booked item is paired with
 * the first part of the message that has its number, and money accounts are left out. Two such
 * pairs are then compared crosswise by the words in which their names differ.
 */
import { isMoneyAccount } from '../../../../core/money/ledger.ts';
import { normalizeForMatch } from '../../../../core/text/normalizeText.ts';
import { sizesToDigits } from '../../../../core/text/numerals.ts';
import { BORDER } from './clauses.ts';
import { amountsIn } from './spokenAmounts.ts';
import type { Whole } from './whole.ts';

const SHORTEST = 3;

const IS_NUMBER = /^\d+$/;

/** «Четвёрок» are those of size 4. */
const wordsOf = (text: string): string[] =>
  normalizeForMatch(sizesToDigits(text))
    .split(' ')
    .filter((word) => word.length >= SHORTEST || IS_NUMBER.test(word));

function sharedBeginning(one: string, other: string): number {
  // Digits must be equal as a whole, so 30 is not close to 300. Words score by their common
  // beginning: «кошачьей» and «кошачий» share five letters.
  if (IS_NUMBER.test(one)) return one === other ? SHORTEST : 0;
  let shared = 0;
  while (shared < one.length && one[shared] === other[shared]) shared += 1;
  return shared >= SHORTEST ? shared : 0;
}

/** How well a part of the message fits the words that tell one item from the other. */
function closeness(part: string, name: string, other: string): number {
  const own = wordsOf(name).filter((word) => !wordsOf(other).includes(word));
  // The leading 0 covers an empty list, for which `Math.max` would give minus infinity.
  return Math.max(0, ...own.flatMap((word) => wordsOf(part).map((said) => sharedBeginning(said, word))));
}

/** «Кошачьей 10 и собачьей 15» as 15 for cats and 10 for dogs */
export function numbersSwapped({ actions, assets, text }: Whole): boolean {
  // A part with several numbers cannot show which of them belongs to its words.
  const parts = text.split(BORDER).filter((part) => amountsIn(part).length === 1);
  const booked = actions.flatMap(({ payload: { asset_id, quantity_change } }) => {
    const item = assets.find(({ id }) => id === asset_id);
    const part = parts.find((words) => amountsIn(words).includes(Number(quantity_change)));
    return item && part && !isMoneyAccount(item) ? { name: item.name, part } : [];
  });
  // Both parts must fit the other's item strictly better, so a tie is no swap.
  return booked.some((one) =>
    booked.some(
      (other) =>
        one.part !== other.part &&
        closeness(other.part, one.name, other.name) > closeness(other.part, other.name, one.name) &&
        closeness(one.part, other.name, one.name) > closeness(one.part, one.name, other.name),
    ),
  );
}
