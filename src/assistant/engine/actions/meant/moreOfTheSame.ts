/*
 * Turns a proposed change of a recorded movement into a new movement when the words say «ещё» with
 * an amount. That amount is read from the text and checked against the proposed one, and the
 * earlier event then lends its type, goods and places. When any check fails, the action goes back
 * untouched.
 */
import { AMOUNT, readAmount } from '../../../../core/text/amount.ts';
import { numeralsToDigits } from '../../../../core/text/numerals.ts';
import { russian } from '../../../../core/text/russianPattern.ts';
import type { ProposedAction } from '../../orchestrator/requestTypes.ts';
import { wordsInstead } from '../../parser/wordsInstead.ts';
import { guessed } from './doubt.ts';
import type { KnownRecords } from './knownRecords.ts';
import { MOVE } from './spokenMovement.ts';

/** «Допечатали, ещё 150» */
const MORE = russian`\<еще (?:[а-яё]{2,20} ){0,2}${AMOUNT}`;

export const saidMore = (text: string): number | null => readAmount(numeralsToDigits(text).match(MORE)?.groups?.amount);

/** «Грузчикам ещё 1500» as a new amount of what they got before: it comes on top. */
export function moreOfTheSame(action: ProposedAction, { text, events = [] }: KnownRecords): ProposedAction {
  const { id, quantity_change, note } = action.payload;
  const before = events.find((event) => event.id === id);
  const more = saidMore(text);
  if (!before || !more || wordsInstead(text, '') !== null) return action;
  // With 100 booked and «ещё 150» said, the proposal may carry 150 or the new total of 250; either
  // becomes a movement of 150. A proposal of 300 fits neither reading and stays a change.
  if (![more, Number(before.quantity_change) + more].includes(Number(quantity_change))) return action;
  const { event_type, asset_id, source_location, target_location } = before;
  const places = { source_location, target_location, note: note ?? before.note };
  const payload = { event_type, quantity_change: more, asset_id, ...places };
  return guessed({ ...action, type: MOVE, payload }, `«ещё» — это новое движение, ${MOVE}`);
}
