import { isDebt, isMoneyAccount } from '../../../../core/money/ledger.ts';
import { AMOUNT } from '../../../../core/text/amount.ts';
import { numeralsToDigits } from '../../../../core/text/numerals.ts';
import { replaceAllMatches, russian, says } from '../../../../core/text/russianPattern.ts';
import { saysCode } from '../../orchestrator/codeWords.ts';
import type { ProposedAction } from '../../orchestrator/requestTypes.ts';
import { inUnitOf } from '../../parser/stock/inUnitOf.ts';
import { unitOfAmount, unitOfWord, unitQuestion } from '../../parser/stock/units.ts';
import { BORDER } from './clauses.ts';
import { guessed, type Outcome } from './doubt.ts';
import type { HeardRecords } from './knownRecords.ts';
import { movementPutRight } from './movementPutRight.ts';
import { isNeeded, workFor } from './neededGoods.ts';
import { wordsOfNumber } from './numbersApart.ts';
import { amountsFor, amountsIn } from './spokenAmounts.ts';
import { isRecounted, MOVE, saidDirections, tellsOfDeed } from './spokenMovement.ts';
import { isStillToCome, ORDERED, stillToCome } from './stillToCome.ts';
import { isOnlyPriced, owes } from './whoPays.ts';

/** What a movement, or an edited quantity, is by the user's own words, if it is something else; null when it may be one. */
export function toldOtherwise(action: ProposedAction, told: HeardRecords): Outcome | null {
  const { type, payload } = action;
  const { text, assets } = told;
  const isMovement = type === MOVE;
  const card = assets.find(({ id }) => id === (payload.asset_id ?? payload.entity_id ?? payload.id));
  const quantity = isMovement ? payload.quantity_change : payload.quantity;
  if (!card) return null;
  if (isMovement && says(wordsOfNumber(text, quantity), STAYED_THERE)) return [];
  const isReceipt = payload.event_type === 'received' && !isMoneyAccount(card);
  // «Заказали 200»
  const isOrdered = isReceipt && says(text, ORDERED) && saidDirections(text).length === 0;
  // «Воск заканчивается, надо купить» as the status of the wax
  const isStatus = Boolean(payload.status ?? payload.proposed_status);
  const isPlanned = isOrdered || ((isMovement || isStatus) && isStillToCome(text));
  // «Дымарь новый нужен» as one that has come. «Нужно три весла» may also ask to hand them out.
  if ((isReceipt || (isStatus && isPlanned)) && isNeeded(text)) return workFor(card.name, quantity, told);
  if (typeof quantity !== 'number') return isPlanned ? stillToCome(card) : null;

  // Whoever takes the wrong movement out books the right one anew.
  const isTakenOut = told.callTypes.includes('DELETE_INVENTORY_EVENT_DRAFT');
  const change = isTakenOut ? null : movementPutRight(action, card, quantity, told);
  if (change || !isMovement) return change;
  if (isMoneyAccount(card) && isOnlyPriced(text) && !(isDebt(card) && owes(text)))
    return { ask: '', hint: 'человек называет цену, денег никто не платил. Цену к задаче пишет ADD_TASK_COMMENT' };
  if (isPlanned) return stillToCome(card);
  // «Диоптриметр в ремонте» as a write-off, «стремянку повёз в ремонт» as one that was given away
  const isBroken =
    payload.event_type === 'written_off'
      ? saysCode(text, 'maintenance')
      : payload.event_type === 'issued' && says(text, TO_REPAIR);
  if (isBroken && quantity === Number(card.quantity) && !saidDirections(text).includes('written_off')) {
    const status = { entity_type: 'asset', entity_id: card.id, proposed_status: 'maintenance' };
    return [
      guessed(
        { ...action, type: 'PROPOSE_STATUS_CHANGE', payload: status },
        'что в ремонте, то не списано и не выдано',
      ),
    ];
  }
  // «Стаканы 250 пересчитала, их 740»
  const counted = replaceAllMatches(numeralsToDigits(text), BEFORE, ' ');
  const [amount, ...others] = amountsFor(counted, [card], quantity);
  if (amount !== quantity) return null;
  // Two sacks are not two kilograms.
  const unit = unitOfAmount(inUnitOf(numeralsToDigits(text), card), quantity);
  // «30 коробок» of what is called «Коробки»
  const isItself = unit !== null && unit === unitOfWord(card.name.split(' ')[0]);
  const inOtherUnit = !isMoneyAccount(card) && !isItself && unitQuestion(unit, card);
  if (inOtherUnit) return { ask: inOtherUnit };
  // «Ой, 8, дед перемерил» puts right a movement that is still to be confirmed.
  const isPutRight = Boolean(payload._replaces) || saidDirections(text).length > 0 || others.length > 0;
  if (isPutRight || !countsAll(text, quantity)) return null;
  const total = { id: card.id, quantity, ...(isMoneyAccount(card) && { _to_confirm: true }) };
  return [{ ...action, type: 'UPDATE_ASSET_DRAFT', payload: total }];
}

/** «Петру на ремонт кухни» has gone to him. */
const TO_REPAIR = russian`\<в ремонт\>`;

/** «Вернул 2, одна осталась у него» */
const STAYED_THERE = russian`\<оста(?:л[аои]с[ья]|лся) у (?!нас|меня)`;

/** «Вернул 12 кронштейнов, остались лишние»: what has its own verb beside the number was not counted. */
function countsAll(text: string, quantity: number): boolean {
  const told = text.split(BORDER).find((part) => amountsIn(part).includes(quantity)) ?? '';
  return isRecounted(text) && (isRecounted(told) || !tellsOfDeed(told));
}

/** «Было 20, стало 14» */
const BEFORE = russian`\<был[оаи]? ${AMOUNT}`;
