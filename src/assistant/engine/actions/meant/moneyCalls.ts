import { isMoneyAccount } from '../../../../core/money/ledger.ts';
import { nameStems } from '../../../../core/text/matchNames.ts';
import { trimText } from '../../../../core/text/normalizeText.ts';
import type { Asset } from '../../../../core/warehouse/warehouseTypes.ts';
import type { ActionPayload, ProposedAction } from '../../orchestrator/requestTypes.ts';
import type { HeardRecords, KnownRecords } from './knownRecords.ts';
import type { SpokenMoney } from './spokenMoney.ts';
import { MOVE } from './spokenMovement.ts';

export type Known = Pick<KnownRecords, 'text' | 'assets' | 'heard' | 'people' | 'currency'> &
  Partial<Pick<HeardRecords, 'isOnlyCall' | 'booked'>>;

/** The same with what the words say of the money. */
export type Told = Known & { money: SpokenMoney };

export const moved = (action: ProposedAction, payload: ActionPayload): ProposedAction => ({
  ...action,
  type: MOVE,
  payload,
});
export const EXPENSE = `Оплату, которая не гасит долг, записывай расходом со счёта: ${MOVE}, event_type issued`;

export const expense = (action: ProposedAction, { id: asset_id }: Asset): ProposedAction => {
  const { quantity_change, target_location, note } = action.payload;
  return moved(action, { event_type: 'issued', quantity_change, asset_id, target_location, note });
};

/** The debt that is paid off from an account. A debt is paid in roubles only, and the application says so. */
export function payment(action: ProposedAction, debt: Asset, payer: Asset, { currency = 'RUB' }: Told): ProposedAction {
  const { quantity_change, unit = currency === 'RUB' ? undefined : currency } = action.payload;
  const payload = { quantity_change, ...(unit ? { unit } : {}), debt_asset_id: debt.id, cash_asset_id: payer.id };
  return { ...action, type: 'PAY_DEBT', payload };
}

export function transfer(action: ProposedAction, from: Asset, to: Asset): ProposedAction {
  const { quantity_change, unit } = action.payload;
  const payload = { quantity_change, ...(unit ? { unit } : {}), from_asset_id: from.id, to_asset_id: to.id };
  return { ...action, type: 'TRANSFER_MONEY', payload };
}

/** Money that goes the other way than the model has booked it: whichever of the two is wrong, the user sees it first. */
export function isTurned(
  { type, payload }: ProposedAction,
  given: readonly ProposedAction[],
  assets: readonly Asset[],
) {
  if (type !== MOVE || !assets.some(({ id, kind }) => id === payload.asset_id && kind === 'account')) return false;
  const ways = given
    .filter((one) => one.type === MOVE && Number(one.payload.quantity_change) === payload.quantity_change)
    .map((one) => one.payload.event_type === 'received');
  return ways.length > 0 && !ways.includes(payload.event_type === 'received');
}

/** The same amount out of one account and into another is one transfer, and neither an expense nor an income. */
export function withTransfer(actions: readonly ProposedAction[], assets: readonly Asset[]): ProposedAction[] {
  const [from, to] = [false, true].map((isIn) =>
    actions.filter(({ type, payload }) => type === MOVE && (payload.event_type === 'received') === isIn),
  );
  const [left, reached] = [from, to].map(([one, ...others]) =>
    assets.find(({ id, kind }) => others.length === 0 && id === one?.payload.asset_id && kind === 'account'),
  );
  const isOneSum = from[0]?.payload.quantity_change === to[0]?.payload.quantity_change;
  if (!left || !reached || left === reached || !isOneSum) return [...actions];
  return actions.flatMap((one) => (one === to[0] ? [] : one === from[0] ? transfer(one, left, reached) : one));
}

/** «С карты» and «на карту»; undefined where the words don't say it. */
export function leavesAccount({ from, to }: SpokenMoney, account: Asset): boolean | undefined {
  return from.includes(account) === to.includes(account) ? undefined : from.includes(account);
}

/** The accounts that the model itself has named as the places of a movement. */
export function endsOf({ source_location, target_location }: ActionPayload, { assets }: Known): (Asset | undefined)[] {
  return [source_location, target_location].map((place) => {
    const stems = nameStems(trimText(place));
    return stems ? assets.find((item) => isMoneyAccount(item) && nameStems(item.name) === stems) : undefined;
  });
}
