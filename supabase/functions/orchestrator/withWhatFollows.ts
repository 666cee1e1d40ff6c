import type { ProposedAction } from '../../../src/assistant/engine/orchestrator/requestTypes.ts';
import { betweenShelves } from '../../../src/assistant/engine/parser/stock/betweenShelves.ts';
import { isDebt, isMoneyAccount } from '../../../src/core/money/ledger.ts';
import { isSameValue } from '../../../src/core/records/sameValue.ts';
import { normalizeNameKey, trimText } from '../../../src/core/text/normalizeText.ts';
import type { Stock } from './records.ts';

const isMovement = ({ type }: ProposedAction): boolean => type === 'CREATE_INVENTORY_EVENT_DRAFT';

/** The same actions with what the records alone make of them, whatever was said. */
export function withWhatFollows(actions: readonly ProposedAction[], stock: Stock): ProposedAction[] {
  const whole = actions.flatMap((action) => {
    if (!isMovement(action)) return [action];
    const transfer = asTransfer(action, actions, stock);
    return transfer ?? betweenShelves(action.payload, stock).map((payload) => ({ ...action, payload }));
  });
  // Both halves of one transfer were sent.
  const isHalf = (action: ProposedAction, at: number) =>
    !actions.includes(action) &&
    TRANSFERS.includes(action.type) &&
    whole.findIndex((one) => isSameValue(one, action)) < at;
  return whole
    .filter((action, at) => !isHalf(action, at))
    .map((action) => withoutItsReceipt(withReceiver(action, stock), actions));
}

const TRANSFERS = ['TRANSFER_MONEY', 'PAY_DEBT'];

/**
 * Money that goes from one account to another leaves the first and comes to the second; a debt gets less. The other
 * account stands in the same movement, or in a second one of the same sum.
 */
function asTransfer(
  { payload, ...action }: ProposedAction,
  actions: readonly ProposedAction[],
  { assets }: Stock,
): ProposedAction | null {
  const { asset_id, event_type, quantity_change, unit, source_location, target_location } = payload;
  const own = assets.find(({ id }) => id === asset_id);
  const accountAt = (place: unknown) =>
    assets.find((item) => isMoneyAccount(item) && normalizeNameKey(item.name) === normalizeNameKey(place));
  if (!isMoneyAccount(own)) return null;
  const comes = event_type === 'received';
  const half = actions.find(
    (other) =>
      isMovement(other) &&
      other.payload.quantity_change === quantity_change &&
      (other.payload.event_type === 'received') !== comes,
  );
  const other = assets.find((item) => isMoneyAccount(item) && !isDebt(item) && item.id === half?.payload.asset_id);
  const from = accountAt(source_location) ?? (comes ? other : own);
  const to = accountAt(target_location) ?? (comes ? own : other);
  if (!from || !to || from === to || isDebt(from)) return null;
  return isDebt(to)
    ? { ...action, type: 'PAY_DEBT', payload: { quantity_change, debt_asset_id: to.id, cash_asset_id: from.id } }
    : {
        ...action,
        type: 'TRANSFER_MONEY',
        payload: { from_asset_id: from.id, to_asset_id: to.id, quantity_change, ...(unit ? { unit } : {}) },
      };
}

/** Goods that nobody has got are used up. */
function withReceiver(action: ProposedAction, { assets }: Stock): ProposedAction {
  const { event_type, asset_id, target_location } = action.payload;
  const isGoods = assets.some(({ id, kind }) => id === asset_id && kind === 'goods');
  return isMovement(action) && isGoods && event_type === 'issued' && !trimText(target_location)
    ? { ...action, payload: { ...action.payload, target_location: 'Расход' } }
    : action;
}

/** A new card of 20 and a receipt of 20: they came once. */
function withoutItsReceipt(action: ProposedAction, actions: readonly ProposedAction[]): ProposedAction {
  const { quantity, client_ref, name } = action.payload;
  const isReceipt = ({ type, payload }: ProposedAction) =>
    type === 'CREATE_INVENTORY_EVENT_DRAFT' &&
    payload.event_type === 'received' &&
    payload.quantity_change === quantity &&
    (trimText(payload.asset_ref) === trimText(client_ref || name) ||
      normalizeNameKey(payload.asset_name) === normalizeNameKey(name));
  return action.type === 'CREATE_ASSET_DRAFT' && quantity && actions.some(isReceipt)
    ? { ...action, payload: { ...action.payload, quantity: 0 } }
    : action;
}
