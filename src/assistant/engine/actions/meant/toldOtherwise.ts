import { isMoneyAccount } from '../../../../core/money/ledger.ts';
import { AMOUNT, amountPattern, readAmount } from '../../../../core/text/amount.ts';
import { numeralsToDigits } from '../../../../core/text/numerals.ts';
import { replaceAllMatches, russian, says } from '../../../../core/text/russianPattern.ts';
import type { Asset, InventoryEvent } from '../../../../core/warehouse/warehouseTypes.ts';
import type { ActionPayload, ProposedAction } from '../../orchestrator/requestTypes.ts';
import { TOMORROW } from '../../parser/russianDay.ts';
import { inUnitOf, UNIT_WORD, unitOfAmount, unitOfWord, unitQuestion } from '../../parser/stock/units.ts';
import { amountsFor, amountsIn } from './amountAsSaid.ts';
import type { Outcome } from './doubt.ts';
import { isRecounted, saidDirections } from './spokenMovement.ts';
import { changesLast } from './stillToDo.ts';
import { isOnlyPriced } from './whoPays.ts';

interface Told {
  text: string;
  assets: readonly Asset[];
  /** Newest first. */
  events?: readonly InventoryEvent[];
  /** What the last message has led to. */
  carriedOut?: readonly Pick<ProposedAction, 'type' | 'payload'>[];
}

/** What a movement, or an edited quantity, is by the user's own words, if it is something else; null when it may be one. */
export function toldOtherwise(
  action: ProposedAction,
  { text, assets, events = [], carriedOut = [] }: Told,
): Outcome | null {
  const { type, payload } = action;
  const isMovement = type === 'CREATE_INVENTORY_EVENT_DRAFT';
  const card = assets.find(({ id }) => id === (isMovement ? payload.asset_id : payload.id));
  const quantity = isMovement ? payload.quantity_change : payload.quantity;
  if (!card || typeof quantity !== 'number') return null;

  const correction = numeralsToDigits(text).match(NOT_BUT)?.groups;
  const corrected = events.find(
    ({ asset_id, quantity_change }) =>
      asset_id === card.id && Number(quantity_change) === readAmount(correction?.wrong) && correction !== undefined,
  );
  if (corrected) {
    const change = { id: corrected.id, quantity_change: readAmount(correction?.right) };
    return [{ ...action, type: 'UPDATE_INVENTORY_EVENT_DRAFT', payload: change }];
  }
  if (!isMovement) return null;
  const isMoney = ({ asset_id }: ActionPayload) => isMoneyAccount(assets.find(({ id }) => id === asset_id));
  const [last, ...before] = !changesLast(text, '') ? [] : carriedOut.filter(({ type: done }) => done === type);
  const isSameKind = last?.payload.event_type === payload.event_type && isMoneyAccount(card) === isMoney(last.payload);
  const mistaken = events.find(
    ({ asset_id }) => last && isSameKind && before.length === 0 && asset_id === last.payload.asset_id,
  );
  // «Ой, 20» after an issue of 10
  if (mistaken) {
    const { asset_id, target_location } = payload;
    const fields = { asset_id, quantity_change: quantity, target_location };
    const changes = Object.entries(fields).filter(([key, value]) => value && value !== last.payload[key]);
    return [
      { ...action, type: 'UPDATE_INVENTORY_EVENT_DRAFT', payload: { id: mistaken.id, ...Object.fromEntries(changes) } },
    ];
  }
  if (isMoneyAccount(card) && isOnlyPriced(text))
    return { ask: '', hint: 'человек называет цену, а не говорит, что деньги пришли или ушли' };
  if (isStillToCome(text)) {
    return {
      ask: `«${card.name}»: это уже произошло, или поставить задачу?`,
      hint: 'человек говорит о том, что ещё будет. Движение записывают, когда оно произошло: поставь задачу, CREATE_TASK_DRAFT',
    };
  }
  // «Стаканы 250 пересчитала, их 740»
  // «Там литр всего»
  const isOneUnit = quantity === 1 && amountsIn(text).length === 0 && says(text, SAID_UNIT);
  // «Не 80, а 60»
  const counted = replaceAllMatches(numeralsToDigits(text), NOT_THAT, ' ');
  const [amount, ...others] = isOneUnit ? [1] : amountsFor(counted, [card], quantity);
  if (amount !== quantity) return null;
  // Two sacks are not two kilograms.
  const unit = unitOfAmount(inUnitOf(numeralsToDigits(text), card), quantity);
  // «30 коробок» of what is called «Коробки»
  const isItself = unit !== null && unit === unitOfWord(card.name.split(' ')[0]);
  const inOtherUnit = !isMoneyAccount(card) && !isItself && unitQuestion(unit, card);
  if (inOtherUnit) return { ask: inOtherUnit };
  if (!isRecounted(text) || saidDirections(text).length > 0 || others.length > 0) return null;
  const total = { id: card.id, quantity, ...(isMoneyAccount(card) && { _to_confirm: true }) };
  return [{ ...action, type: 'UPDATE_ASSET_DRAFT', payload: total }];
}

const SAID_UNIT = russian`\<${UNIT_WORD}`;

/** «Не 5, а 8» */
const NOT_THAT = russian`\<не ${AMOUNT}`;
const NOT_BUT = russian`\<не ${amountPattern('wrong')}[^\d]{0,20} а ${amountPattern('right')}`;

const WILL_BE = russian`\<(?:при|за|под|до|у|вы)везут|\<прид(?:е|у)т|\<приед(?:е|у)т|\<доставят|\<(?:за)?берут|\<поступ(?:и|я)т\>|\<(?:за|о)плат(?:им|ит|ят|ить)\>`;
const WANTED = russian`\<(?:надо|нужн|пусть|закаж|заказа|закуп(?:и|ать)(?!л)|купи(?:ть|те)?\>|напомни|не забы|(?:за)?кончается|заканчивается)`;

const HAPPENED = russian`\<[а-яё]{3,20}ли\>`;

/** Somebody has done something, whatever the verb. */
export const tellsOfDeed = (text: string): boolean => says(text, HAPPENED);

/** Nothing has moved yet: it is only planned, wanted or ordered. */
export const isStillToCome = (text: string): boolean =>
  says(text, WILL_BE) ||
  (saidDirections(text).length === 0 && !tellsOfDeed(text) && (says(text, WANTED) || says(text, TOMORROW)));
