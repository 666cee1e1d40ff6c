import { saysCode } from '../../orchestrator/codeWords.ts';
import type { ProposedAction } from '../../orchestrator/requestTypes.ts';
import { guessed, type Outcome } from './doubt.ts';
import { saysOne } from './howMany.ts';
import type { KnownStock } from './knownRecords.ts';
import { placesOf } from './places.ts';
import { amountsFor } from './spokenAmounts.ts';
import { MOVE, saidDirections } from './spokenMovement.ts';

const IS_MOVEMENT = 'что пришло или ушло — это движение, CREATE_INVENTORY_EVENT_DRAFT, а не состояние';

/** «Один ламинатор сгорел» and «Эдуард взял лупу» as a status of all that there are: as many have moved as were said. */
export function statusOfSome({ payload, ...action }: ProposedAction, stock: KnownStock): Outcome | null {
  const card = stock.assets.find(({ id }) => id === (payload.entity_id ?? payload.id));
  if (!card || payload.quantity !== undefined) return null;
  const status = payload.proposed_status ?? payload.status;
  const directions = saidDirections(stock.text);
  const isTaken = status === 'in_use' && directions.includes('issued');
  const event_type = status === 'written_off' ? status : isTaken ? 'issued' : null;
  const [amount = isTaken || saysOne(stock.text, card) ? 1 : 0] = amountsFor(stock.text, [card], undefined);
  if (!event_type) {
    // «Пришла шерсть, 25 метров» as the status of the wool
    const isThere = payload.proposed_status === 'available' || payload.proposed_status === 'in_use';
    const isMoved = amount > 1 || directions.length > 0;
    return isThere && isMoved && !saysCode(stock.text, String(status))
      ? [guessed({ ...action, payload }, IS_MOVEMENT)]
      : null;
  }
  if (amount >= Number(card.quantity)) return null;
  if (!amount) return [{ ...action, payload: { ...payload, _to_confirm: true } }];
  const movement = { event_type, quantity_change: amount, asset_id: card.id };
  return [{ ...action, type: MOVE, payload: { ...movement, ...placesOf(event_type, card, {}, stock) } }];
}
