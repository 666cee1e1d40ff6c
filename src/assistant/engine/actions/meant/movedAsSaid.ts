/*
 * Settles one proposed movement against the words that were said, ending in a question or in a
 * list of actions. A denial or goods without a spoken amount can end it early. Otherwise money is
 * settled first, and only what is still a movement goes on to have its direction and then its
 * shelves checked. A shelf found for a single movement adds an update of the card's section.
 */
import type { ProposedAction } from '../../orchestrator/requestTypes.ts';
import { NOTHING_WRITTEN } from '../../parser/conversation.ts';
import { betweenShelves, shelfOfAll } from './betweenShelves.ts';
import { isDoubt, type Outcome } from './doubt.ts';
import type { HeardRecords } from './knownRecords.ts';
import { moneyAsMeant } from './moneyAsMeant.ts';
import { isIncoming, movementAsSaid } from './movementAsSaid.ts';
import { amountsFor, amountsIn, withoutName } from './spokenAmounts.ts';
import { isDenied, MOVE, onlyStays } from './spokenMovement.ts';
import { taskInsteadOf } from './taskOrMovement.ts';
import { uncounted } from './withoutNumber.ts';

/** Goods and money that have moved, by the words that tell of them; `message` is all that was said. */
export function movedAsSaid(action: ProposedAction, stock: HeardRecords, message: string): Outcome {
  const { text, assets } = stock;
  const { asset_id, quantity_change } = action.payload;
  if (quantity_change && isDenied(text)) return { ask: NOTHING_WRITTEN, hint: 'этого не было' };
  const card = assets.find(({ id, kind }) => id === asset_id && kind === 'goods');
  // «Дальше» leaves the numbers where they were said.
  const isHeard = amountsIn(stock.earlier).includes(Number(quantity_change));
  const isUncounted = card && !isHeard && amountsFor(text, [card], undefined).length === 0;
  const instead = isUncounted ? (taskInsteadOf(action, card, stock) ?? uncounted(action, card, text)) : null;
  if (instead) return instead;
  const money = moneyAsMeant(action, stock);
  if (isDoubt(money) || money.type !== MOVE) return isDoubt(money) ? money : [money];

  // Booked movements that all come in, or all do not, leave a set of one. One receipt and one
  // issue leave two, and nothing booked leaves none, so neither counts as one way. A text that is
  // only part of the message passes whatever was booked.
  const isOneWay = goOneWay(stock.booked ?? []) || text !== message;
  const movement = movementAsSaid(money.payload, stock, isOneWay, message);
  const moves = betweenShelves(movement, stock).map((payload) => ({ ...money, payload }));
  const shelf = moves.length === 1 ? shelfOfAll(movement, stock) : null;
  if (!shelf) return moves;
  const named = [card, ...stock.sections].map((one) => one?.name).join(' ');
  // Names of the card and the shelves are taken out first, so that a word inside a name is not
  // heard as part of a correction. When only the place is put right, the movement is dropped and
  // the section update goes alone.
  const isCorrected = onlyStays(withoutName(text, named));
  return [
    ...(isCorrected ? [] : moves),
    { ...action, type: 'UPDATE_ASSET_DRAFT', payload: { id: movement.asset_id, section_id: shelf } },
  ];
}

/** With goods and money going both ways, nobody can say which verb belongs to which. */
const goOneWay = (booked: readonly ProposedAction[]): boolean =>
  new Set(booked.filter(({ type }) => type === MOVE).map(({ payload }) => isIncoming(payload.event_type))).size === 1;
