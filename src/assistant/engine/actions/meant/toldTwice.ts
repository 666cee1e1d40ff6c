import { trimText } from '../../../../core/text/normalizeText.ts';
import type { Asset } from '../../../../core/warehouse/warehouseTypes.ts';
import type { ProposedAction } from '../../orchestrator/requestTypes.ts';
import { saysAll } from './heard.ts';
import { MOVE } from './spokenMovement.ts';

/** «Два сломались» as a write-off of 2 and as the number that is left: the movement says both. */
export function withoutTotals(actions: readonly ProposedAction[], assets: readonly Asset[]): ProposedAction[] {
  const isTold = ({ type, payload: { id, quantity } }: ProposedAction) =>
    type === 'UPDATE_ASSET_DRAFT' &&
    actions.some(({ type: other, payload: { asset_id, quantity_change } }) => {
      const before = Number(assets.find((item) => item.id === id)?.quantity);
      const after = [before - Number(quantity_change), before + Number(quantity_change)];
      return other === MOVE && asset_id === id && after.includes(Number(quantity));
    });
  return actions.filter((action) => !isTold(action));
}

/** One receipt that was called by the item's number, and again by its name, and a payment with an expense beside it. */
export const withoutTwins = (actions: readonly ProposedAction[]): ProposedAction[] =>
  actions.filter((action, place) => {
    const { asset_id, debt_asset_id } = action.payload;
    if (!asset_id && !debt_asset_id) return true;
    const isFirst = actions.findIndex((other) => isTwin(action, other)) === place;
    return isFirst && !(asset_id && actions.some((other) => isPaidBy(action, other)));
  });

const MOVED = ['asset_id', 'debt_asset_id', 'event_type', 'quantity_change'];

const isTwin = ({ type, payload }: ProposedAction, other: ProposedAction): boolean =>
  other.type === type &&
  MOVED.every((field) => other.payload[field] === payload[field]) &&
  // Goods that were counted once are written off once.
  (payload.event_type === 'written_off' || tellAlike(payload.note, other.payload.note)) &&
  tellAlike(payload.target_location, other.payload.target_location);

/** «Заправка» and «[Статья: Топливо] Заправка», or nothing */
const tellAlike = (one: unknown, other: unknown): boolean =>
  saysAll(trimText(one), trimText(other)) || saysAll(trimText(other), trimText(one));

const isPaidBy = ({ payload }: ProposedAction, payment: ProposedAction): boolean =>
  payment.payload.cash_asset_id === payload.asset_id && payment.payload.quantity_change === payload.quantity_change;
