import { trimText } from '../../../../core/text/normalizeText.ts';
import { russian, says } from '../../../../core/text/russianPattern.ts';
import { saysCode } from '../../orchestrator/codeWords.ts';
import type { ActionPayload, ProposedAction } from '../../orchestrator/requestTypes.ts';
import { guessed, type Outcome } from './doubt.ts';
import { saysOne, saysSeveral, WHOLE } from './howMany.ts';
import type { KnownStock } from './knownRecords.ts';
import { peopleNamed } from './peopleNamed.ts';
import { placesOf } from './places.ts';
import { amountsFor } from './spokenAmounts.ts';
import { MOVE, saidDirections } from './spokenMovement.ts';

const IS_MOVEMENT = 'что пришло или ушло — это движение, CREATE_INVENTORY_EVENT_DRAFT, а не состояние';
export const ONLY_PART = 'речь только о части: запиши движение, CREATE_INVENTORY_EVENT_DRAFT';

/**
 * «Один ламинатор сгорел» as a status of all that there are, «Эдуард взял лупу» as one, or as a note: as many have moved
 * as were said.
 */
export function statusOfSome({ payload, ...action }: ProposedAction, stock: KnownStock): Outcome | null {
  const { text, assets } = stock;
  const card = assets.find(({ id }) => id === (payload.entity_id ?? payload.id));
  if (!card || payload.quantity !== undefined) return null;
  const status = payload.proposed_status ?? payload.status;
  const directions = saidDirections(text);
  const held = Number(card.quantity);
  const holder = holderIn(payload, stock);
  const isTaken = Boolean(holder) || (AWAY.includes(status) && directions.includes('issued'));
  const isOne = held === 1 || saysOne(text, card) || (isTaken && !saysSeveral(text, card));
  const [amount = says(text, WHOLE) ? held : isOne ? 1 : 0] = amountsFor(text, [card], undefined);
  // «Поставили на ворота один замок», but «цемент занят»
  const isPart = status === 'in_use' && !saysCode(text, status) && amount > 0 && amount < held;
  const event_type = status === 'written_off' ? status : isTaken || isPart ? 'issued' : null;
  if (!event_type) {
    // «Пришла шерсть, 25 метров» as the status of the wool
    const isThere = payload.proposed_status === 'available' || payload.proposed_status === 'in_use';
    const isMoved = amount > 1 || directions.length > 0;
    return isThere && isMoved && !saysCode(text, String(status))
      ? [guessed({ ...action, payload }, IS_MOVEMENT)]
      : null;
  }
  if (amount > held || (amount === held && !isTaken)) return null;
  if (!amount) return [{ ...action, payload: { ...payload, _to_confirm: true } }];
  const places = placesOf(event_type, card, { target_location: holder }, stock);
  const note = payload.description ? { note: payload.description } : {};
  const movement = { event_type, quantity_change: amount, asset_id: card.id, ...places, ...note };
  const moved = { ...action, type: MOVE, payload: movement };
  return [isPart && !isTaken ? guessed(moved, ONLY_PART) : moved];
}

/** What models call the state of things that somebody has taken. */
const AWAY: readonly unknown[] = ['in_use', 'unavailable'];
const HELD = russian`^(?:(?:теперь|сейчас|пока) )?у `;

/** «У Алисы на свадьбе» on the card of what Алиса has taken */
function holderIn({ description, status }: ActionPayload, { text, people = [] }: KnownStock): string | undefined {
  const note = trimText(description);
  const isTold = says(note, HELD) || saidDirections(`${text} ${note}`).includes('issued');
  return isTold && (!status || AWAY.includes(status)) ? peopleNamed(note, people)[0] : undefined;
}
