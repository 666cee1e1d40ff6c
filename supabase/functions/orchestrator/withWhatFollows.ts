import { toConfirm } from '../../../src/assistant/engine/actions/confirmation.ts';
import { countOfMoved } from '../../../src/assistant/engine/actions/prepareReply.ts';
import { betweenShelves } from '../../../src/assistant/engine/drafts/betweenShelves.ts';
import type { ActionPayload, ProposedAction } from '../../../src/assistant/engine/orchestrator/requestTypes.ts';
import { amountsIn } from '../../../src/assistant/engine/orchestrator/saidNumbers.ts';
import { isDebt, isMoneyAccount } from '../../../src/core/money/ledger.ts';
import { normalizeNameKey, trimText } from '../../../src/core/text/normalizeText.ts';
import { russian, says } from '../../../src/core/text/russianPattern.ts';
import { findAssets, findSection, sectionNameById } from '../../../src/core/warehouse/findAssets.ts';
import { movementWords } from '../../../src/core/warehouse/movementWords.ts';
import type { Asset } from '../../../src/core/warehouse/warehouseTypes.ts';
import { parseIncludeTokens } from '../../../src/reports/requests/filterWords.ts';
import type { Stock } from './records.ts';

const isMovement = ({ type }: ProposedAction): boolean => type === 'CREATE_INVENTORY_EVENT_DRAFT';

/** The same actions with what the records alone make of them, whatever was said. */
export function withWhatFollows(actions: readonly ProposedAction[], stock: Stock): ProposedAction[] {
  const joined = new Set<ProposedAction>();
  return actions.flatMap((action) => {
    if (joined.has(action)) return [];
    if (action.type === 'GENERATE_DOCUMENT') return [{ ...action, payload: withSubject(action.payload, stock) }];
    if (action.type === 'UPDATE_TEAM_ACCESS') return rightsApart(action);
    if (!isMovement(action)) return [action];
    const transfer = asTransfer(action, actions, stock.assets) ?? asRelocation(action, actions, stock);
    if (transfer?.half) joined.add(transfer.half);
    return transfer?.whole ?? { ...action, payload: withReceiver(betweenShelves(action.payload, stock), stock) };
  });
}

/** What somebody may change and what he sees are two decisions. */
function rightsApart(action: ProposedAction): ProposedAction[] {
  const { can_edit, visible_tabs, mode, ...member } = action.payload;
  if (can_edit === undefined || visible_tabs === undefined) return [action];
  return [{ can_edit }, { visible_tabs, mode }].map((right) => ({ ...action, payload: { ...member, ...right } }));
}

/** «Остатки кладовой» are no others, although only the title says so. */
function withSubject(order: ActionPayload, { assets, sections }: Stock): ActionPayload {
  const only = order.report && !order.only ? parseIncludeTokens(trimText(order.title)).join(' ') : '';
  return only && (findSection(sections, only) || findAssets(assets, only).length > 0) ? { ...order, only } : order;
}

/** An operation of two movements as one, and the movement that is its other half. */
interface Whole {
  whole: ProposedAction;
  half?: ProposedAction;
}

/** Goods that leave their card on one shelf for their card on another: one of the two movements names the other's shelf. */
function asRelocation(action: ProposedAction, actions: readonly ProposedAction[], stock: Stock): Whole | null {
  const shelfOf = ({ payload }: ProposedAction) =>
    sectionNameById(stock.sections, stock.assets.find(({ id }) => id === payload.asset_id)?.section_id);
  for (const half of actions.filter(isMovement)) {
    const [from, to] = action.payload.event_type === 'received' ? [half, action] : [action, half];
    const places = { source_location: shelfOf(from), target_location: shelfOf(to) };
    const isOneWay =
      from.payload.event_type === 'issued' &&
      to.payload.event_type === 'received' &&
      from.payload.quantity_change === to.payload.quantity_change &&
      areSame(
        [from.payload.target_location, to.payload.source_location],
        [places.target_location, places.source_location],
      );
    const whole = isOneWay && betweenShelves({ ...from.payload, ...places, event_type: 'transferred' }, stock);
    if (whole && whole._arrives_on === to.payload.asset_id) return { whole: { ...action, payload: whole }, half };
  }
  return null;
}

/** Whether the places that somebody has named are these. */
const areSame = (said: readonly unknown[], places: readonly unknown[]): boolean =>
  said.some(Boolean) && said.every((place, at) => !place || normalizeNameKey(place) === normalizeNameKey(places[at]));

/** Money of one of the workspace's own accounts or debts, and what stands at the other end of its way. */
interface Flow {
  account: Asset;
  /** What a debt loses has come to it. */
  comes: boolean;
  amount: unknown;
  /** Empty where nobody has said it. */
  place: string;
}

function flowOf(action: ProposedAction, assets: readonly Asset[]): Flow | null {
  const { asset_id, event_type, quantity_change, source_location, target_location } = action.payload;
  const account = isMovement(action) && assets.find((item) => item.id === asset_id && isMoneyAccount(item));
  if (!account) return null;
  const comes = (event_type === 'received') !== isDebt(account);
  const place = normalizeNameKey(comes ? source_location : target_location);
  return { account, comes, amount: quantity_change, place: place === normalizeNameKey(account.name) ? '' : place };
}

/**
 * Money that leaves one account for another, or pays a debt. The other end stands in the same movement, or is the only
 * movement that can be the other half of it; money from or for anybody else is no transfer.
 */
function asTransfer(
  action: ProposedAction,
  actions: readonly ProposedAction[],
  assets: readonly Asset[],
): Whole | null {
  const flow = flowOf(action, assets);
  if (!flow) return null;
  const named = assets.find((item) => isMoneyAccount(item) && normalizeNameKey(item.name) === flow.place);
  if (flow.place && !named) return null;
  const completes = (one: Flow, other: Flow | null): boolean =>
    other !== null &&
    other.account !== one.account &&
    other.comes !== one.comes &&
    other.amount === one.amount &&
    ['', normalizeNameKey(one.account.name)].includes(other.place);
  const halves = actions.filter((other) => completes(flow, flowOf(other, assets)));
  const [half] = named ? halves.filter((other) => flowOf(other, assets)?.account === named) : halves;
  const isClear =
    halves.length === 1 &&
    actions.filter((other) => completes(flowOf(half, assets)!, flowOf(other, assets))).length === 1;
  const other = named ?? (isClear ? flowOf(half, assets)?.account : undefined);
  // Of goods that are half paid and half on credit, the debt to whoever sold them grows, and nothing pays it.
  const grows = (debt: Asset): boolean =>
    actions.map((one) => flowOf(one, assets)).some((one) => one?.account === debt && !one.comes);
  if (!half && other && isDebt(other) && grows(other)) return null;
  const [from, to] = flow.comes ? [other, flow.account] : [flow.account, other];
  // Whoever borrows pays no debt.
  return from && to && from !== to && !isDebt(from) ? { whole: transferOf(action, from, to), half } : null;
}

function transferOf(action: ProposedAction, from: Asset, to: Asset): ProposedAction {
  const { quantity_change, unit, note } = action.payload;
  const said = { quantity_change, ...(unit ? { unit } : {}), ...(note ? { note } : {}) };
  return isDebt(to)
    ? { ...action, type: 'PAY_DEBT', payload: { ...said, debt_asset_id: to.id, cash_asset_id: from.id } }
    : { ...action, type: 'TRANSFER_MONEY', payload: { ...said, from_asset_id: from.id, to_asset_id: to.id } };
}

/** «Переложи 4000 на счёт, оттуда 5000 за аренду»: what there is not enough for yet waits beside the transfer's card. */
export function behindTransfers(actions: readonly ProposedAction[], assets: readonly Asset[]): ProposedAction[] {
  const takesFrom =
    ({ id }: Asset) =>
    (action: ProposedAction) =>
      isMovement(action) && action.payload.asset_id === id && action.payload.event_type !== 'received';
  const isShort = (account: Asset) =>
    actions.filter(takesFrom(account)).reduce((sum, { payload }) => sum + Number(payload.quantity_change), 0) >
    account.quantity;
  const filled = assets.filter(({ id }) => actions.some(({ payload }) => payload.to_asset_id === id)).filter(isShort);
  return actions.map((action) => (filled.some((account) => takesFrom(account)(action)) ? toConfirm(action) : action));
}

/** «Было 500, ушло 20», «стаканов 480, выдай 20»: what has been counted comes first. */
const COUNTED_BEFORE = russian`\<(?:был[аио]?\>|${movementWords(['order', 'infinitive'])})`;

/**
 * «Ушло 20, осталось 480» and «осталось 480, ушло 20»: whoever tells of a movement has counted with it. Beside an order the
 * words say which comes first.
 */
export function countsBehind(actions: readonly ProposedAction[], text: string): ProposedAction[] {
  const told = amountsIn(text);
  const placeOf = (amount: unknown) => told.lastIndexOf(Number(amount));
  const isTold = !says(text, COUNTED_BEFORE);
  const placeBeside = (action: ProposedAction): number => {
    const moved = actions.find((other) => countOfMoved(action, other));
    const count = moved && countOfMoved(action, moved);
    if (!count) return 0;
    return isTold || placeOf(moved.payload.quantity_change) < placeOf(count.quantity) ? 1 : -1;
  };
  return actions.toSorted((one, other) => placeBeside(one) - placeBeside(other));
}

/** Goods that nobody has got are used up. */
function withReceiver(movement: ActionPayload, { assets }: Stock): ActionPayload {
  const { event_type, asset_id, target_location } = movement;
  const isGoods = assets.some(({ id, kind }) => id === asset_id && kind === 'goods');
  return isGoods && event_type === 'issued' && !trimText(target_location)
    ? { ...movement, target_location: 'Расход' }
    : movement;
}
