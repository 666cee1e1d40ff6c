import { isMoneyAccount } from '../../../../core/money/ledger.ts';
import { amountPattern, readAmount } from '../../../../core/text/amount.ts';
import { numeralsToDigits } from '../../../../core/text/numerals.ts';
import { russian, says } from '../../../../core/text/russianPattern.ts';
import type { Asset, InventoryEvent } from '../../../../core/warehouse/warehouseTypes.ts';
import type { ProposedAction } from '../../orchestrator/requestTypes.ts';
import { TOMORROW } from '../../parser/russianDay.ts';
import { unitOfAmount, unitQuestion } from '../../parser/stock/units.ts';
import { amountsIn } from './amountAsSaid.ts';
import type { Outcome } from './doubt.ts';
import { saidAmounts } from './heard.ts';
import { isRecounted, saidDirections } from './spokenMovement.ts';

interface Told {
  text: string;
  assets: readonly Asset[];
  /** Newest first. */
  events?: readonly InventoryEvent[];
}

/** What a movement, or an edited quantity, is by the user's own words, if it is something else; null when it may be one. */
export function toldOtherwise(action: ProposedAction, { text, assets, events = [] }: Told): Outcome | null {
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
  if (isStillToCome(text)) {
    return {
      ask: `«${card.name}»: это уже произошло, или поставить задачу?`,
      hint: 'человек говорит о том, что ещё будет. Движение записывают, когда оно произошло: поставь задачу, CREATE_TASK_DRAFT',
    };
  }
  // «Стаканы 250 пересчитала, их 740»
  const ofName = saidAmounts(card.name);
  const [amount, ...others] = amountsIn(text).filter((said) => said === quantity || !ofName.includes(said));
  if (amount !== quantity) return null;
  // Two sacks are not two kilograms.
  const isMoney = isMoneyAccount(card);
  const inOtherUnit = !isMoney && unitQuestion(unitOfAmount(numeralsToDigits(text), quantity), card);
  if (inOtherUnit) return { ask: inOtherUnit };
  if (!isRecounted(text) || saidDirections(text).length > 0 || others.length > 0) return null;
  const total = { id: card.id, quantity, ...(isMoney && { _to_confirm: true }) };
  return [{ ...action, type: 'UPDATE_ASSET_DRAFT', payload: total }];
}

/** «Не 5, а 8» */
const NOT_BUT = russian`\<не ${amountPattern('wrong')}[^\d]{0,20} а ${amountPattern('right')}`;

const WILL_BE = russian`\<(?:при|за|под|до|у|вы)везут|\<прид(?:е|у)т|\<приед(?:е|у)т|\<доставят|\<(?:за)?берут|\<поступ(?:и|я)т\>|\<(?:за|о)плат(?:им|ит|ят|ить)\>`;
const WANTED = russian`\<(?:надо|нужн|пусть|закаж|заказа|закуп(?:и|ать)(?!л)|купи(?:ть|те)?\>|напомни|не забы|(?:за)?кончается|заканчивается)`;

/** Nothing has moved yet: it is only planned, wanted or ordered. */
const isStillToCome = (text: string): boolean =>
  says(text, WILL_BE) || (saidDirections(text).length === 0 && (says(text, WANTED) || says(text, TOMORROW)));
