import { isDebt, isMoneyAccount } from '../../../../core/money/ledger.ts';
import { nameStems } from '../../../../core/text/matchNames.ts';
import { trimText } from '../../../../core/text/normalizeText.ts';
import { russian, says } from '../../../../core/text/russianPattern.ts';
import { findAssets } from '../../../../core/warehouse/findAssets.ts';
import type { Asset } from '../../../../core/warehouse/warehouseTypes.ts';
import type { ActionPayload, ProposedAction } from '../../orchestrator/requestTypes.ts';
import { type Doubt, guessed, type Outcome } from './doubt.ts';
import { listenExactly, saysAll } from './heard.ts';
import { accountMeant, EARNED, type SpokenMoney, spokenMoney } from './spokenMoney.ts';

const MOVE = 'CREATE_INVENTORY_EVENT_DRAFT';

const PAID = russian`\<(?:за|о|вы|у)плати|\<(?:по|за)гаси|\<отда(?:л|й|ю|ё)|\<верн(?:и|у|ё)|\<рас(?:с)?чита|\<перечисл|\<внес`;
const BORROWED = russian`\<за(?:нял|ем|йм|долж)|\<одолж|\<в долг|\<кредит|\<долг (?:вырос|увелич)`;
const SPENT = russian`\<(?:за|о)плати|\<(?:за)?купи|\<отда(?:л|й)|\<потрати|\<взял|\<сня(?:л|т)|\<верну`;

interface Known {
  isOnlyCall?: boolean;
  text: string;
  assets: readonly Asset[];
  speaker?: string;
  /** Of the books, in which amounts without a currency are said. */
  currency?: string;
}

/** The same with what the words say of the money. */
interface Told extends Known {
  money: SpokenMoney;
  accounts: readonly Asset[];
}

export const hasEarned = (text: string): boolean => says(text, russian`${EARNED}`) && !says(text, SPENT);

/** Money that goes from one account to another is a transfer, and what goes to a debt pays it off. */
export function moneyAsMeant(action: ProposedAction, known: Known): ProposedAction | Doubt {
  const { type, payload } = action;
  const accounts = known.assets.filter((item) => isMoneyAccount(item) && !isDebt(item));
  const told = { ...known, accounts, money: spokenMoney(known) };
  if (type === 'PAY_DEBT') return paymentAsMeant(action, told);
  if (type === 'TRANSFER_MONEY') return transferAsMeant(action, told);
  const booked = known.assets.find((item) => item.id === payload.asset_id && isMoneyAccount(item));
  if (type !== MOVE || !booked) return action;
  return isDebt(booked) ? debtMoved(action, booked, told) : accountMoved(action, booked, told);
}

const moved = (action: ProposedAction, payload: ActionPayload): ProposedAction => ({ ...action, type: MOVE, payload });

function paymentAsMeant(action: ProposedAction, { assets, text }: Told): ProposedAction {
  const { quantity_change, debt_asset_id, debt_name, cash_asset_id, note } = action.payload;
  const [debt, payer] = [debt_asset_id, cash_asset_id].map((id) => assets.find((item) => item.id === id));
  if (debt && payer && !isDebt(debt) && isDebt(payer)) {
    return { ...action, payload: { ...action.payload, debt_asset_id: payer.id, cash_asset_id: debt.id } };
  }
  if (says(text, BORROWED) && !says(text, PAID)) {
    return moved(action, { event_type: 'received', quantity_change, asset_id: debt_asset_id, asset_kind: 'debt' });
  }
  if (debt || !payer || isDebt(payer)) return action;
  const owed = debtPaid(assets, text, debt_name);
  if (owed) return { ...action, payload: { ...action.payload, debt_asset_id: owed.id } };
  const told = { event_type: 'issued', quantity_change, asset_id: payer.id, note: note ?? debt_name ?? debt_asset_id };
  return guessed(moved(action, told), NO_DEBT);
}

const NO_DEBT = `такого долга нет. Оплату, которая не гасит долг, записывай расходом со счёта: ${MOVE}, event_type issued`;

/** The debt that is paid off from an account. A debt is paid in roubles only, and the application says so. */
function payment(action: ProposedAction, debt: Asset, payer: Asset, { currency = 'RUB' }: Told): ProposedAction {
  const { quantity_change, unit = currency === 'RUB' ? undefined : currency } = action.payload;
  const payload = { quantity_change, ...(unit ? { unit } : {}), debt_asset_id: debt.id, cash_asset_id: payer.id };
  return { ...action, type: 'PAY_DEBT', payload };
}

function transfer(action: ProposedAction, from: Asset, to: Asset): ProposedAction {
  const { quantity_change, unit } = action.payload;
  const payload = { quantity_change, ...(unit ? { unit } : {}), from_asset_id: from.id, to_asset_id: to.id };
  return { ...action, type: 'TRANSFER_MONEY', payload };
}

function transferAsMeant(action: ProposedAction, told: Told): ProposedAction {
  const { from_asset_id, to_asset_id } = action.payload;
  const [from, to] = [from_asset_id, to_asset_id].map((id) => told.assets.find((item) => item.id === id));
  if (!from || !to || from === to || isDebt(from)) return action;
  if (isDebt(to)) return payment(action, to, from, told);
  // «С карты в кошелёк» sent as a transfer from the wallet to the card
  const [leaves, stays] = [leavesAccount(told, to), leavesAccount(told, from)];
  const isTheOtherWay = (leaves === true && stays !== true) || (stays === false && leaves !== false);
  return isTheOtherWay ? transfer(action, to, from) : action;
}

/** «С карты» and «на карту»; undefined where the words don't say it. */
function leavesAccount({ money: { from, to } }: Told, account: Asset): boolean | undefined {
  return from.includes(account) === to.includes(account) ? undefined : from.includes(account);
}

/** The accounts that the model itself has named as the places of a movement. */
function endsOf({ source_location, target_location }: ActionPayload, { assets }: Told): (Asset | undefined)[] {
  return [source_location, target_location].map((place) => {
    const stems = nameStems(trimText(place));
    return stems ? assets.find((item) => isMoneyAccount(item) && nameStems(item.name) === stems) : undefined;
  });
}

function accountMoved(action: ProposedAction, booked: Asset, told: Told): ProposedAction {
  const { payload } = action;
  const { money, text, assets } = told;
  const comesIn = payload.event_type === 'received';
  if (!comesIn && hasEarned(text)) return moved(action, { ...payload, event_type: 'received' });
  const ends = endsOf(payload, told);
  // «Из кассы на расчётный» names both, whatever the model has booked.
  const [[left, ...alsoLeft], [reached, ...alsoReached]] = [money.from, money.to];
  const isOneWay = left && reached && left !== reached && alsoLeft.length + alsoReached.length === 0;
  if (told.isOnlyCall && isOneWay && [left, reached].includes(booked)) return transfer(action, left, reached);

  const [source = comesIn ? undefined : booked, target = comesIn ? booked : undefined] = ends;
  if (source && target && source !== target && !isDebt(source)) {
    return isDebt(target) ? payment(action, target, source, told) : transfer(action, source, target);
  }
  // «С карты списали 99»: money leaves, and nothing of it is broken.
  if (payload.event_type === 'written_off' && !payload.note) return moved(action, { ...payload, event_type: 'issued' });
  // «2550 с карты» as a transfer to «Магазин», which is no account of ours
  if (payload.event_type === 'transferred') {
    return moved(action, { ...payload, event_type: ends[1] === booked ? 'received' : 'consumed' });
  }
  if (comesIn === leavesAccount(told, booked)) {
    const event_type = comesIn ? 'issued' : 'received';
    return guessed(moved(action, { ...payload, event_type }), `event_type: по словам человека это ${event_type}`);
  }
  const owed = comesIn ? undefined : debtPaid(assets, text, payload.target_location);
  return owed ? payment(action, owed, booked, told) : action;
}

/** A receipt would raise the debt that was paid, and an issue would pay it with nobody's money. */
function debtMoved(action: ProposedAction, debt: Asset, told: Told): ProposedAction | Doubt {
  const { payload } = action;
  const { money, text, accounts } = told;
  const isRaised = payload.event_type === 'received' && !says(text, PAID);
  if (isRaised && says(text, BORROWED)) return action;
  const given = accounts.filter((account) => endsOf(payload, told).includes(account));
  const [named = accounts] = [given, money.from, money.named].filter((those) => those.length > 0);
  const isPaid = says(text, PAID) || (named !== accounts && !isRaised) || money.from.length > 0;
  if (!isPaid) return moved(action, { ...payload, _to_confirm: true });
  return named.length === 1
    ? payment(action, debt, named[0], told)
    : { ask: `С какого счёта: ${named.map(({ name }) => name).join(', ')}?` };
}

/** «Отдали 15 тысяч долга за аренду» names the debt «Долг за аренду», and not only what money was spent on. */
function debtPaid(assets: readonly Asset[], text: string, payee: unknown): Asset | undefined {
  const isOwed = ({ name }: Asset) => saysAll(text, name) || listenExactly(trimText(payee))(name).length > 0;
  const named = assets.filter((account) => isDebt(account) && isOwed(account));
  return named.length === 1 ? named[0] : undefined;
}

/** «Наторговали картошки на 3400» as 3400 kilograms of them: a sum is no number of things, and moves an account. */
export function sumAsMoney(action: ProposedAction, known: Known, proposed: readonly ProposedAction[]): Outcome {
  const { event_type, quantity_change, asset_id, asset_name } = action.payload;
  if (action.type !== MOVE) return [action];
  const cards = asset_id
    ? known.assets.filter(({ id }) => id === asset_id)
    : findAssets(known.assets, trimText(asset_name));
  const money = spokenMoney(known);
  const isSum = money.sums.includes(Number(quantity_change));
  if (cards.length === 0 || cards.some(isMoneyAccount) || !isSum) return [action];

  const [{ name }] = cards;
  const hint = `${quantity_change} — это деньги, а не количество «${name}»: запиши движение счёта`;
  const isMoney = ({ payload }: ProposedAction) =>
    payload.quantity_change === quantity_change &&
    known.assets.some((item) => item.id === payload.asset_id && isMoneyAccount(item));
  if (proposed.some(isMoney)) return { ask: '', hint };
  const isIncome = money.to.length > 0 || hasEarned(known.text) || event_type === 'issued';
  const comesIn = money.from.length === 0 && isIncome;
  const account = accountMeant(money, known.assets, comesIn);
  if (typeof account === 'string') return { ask: account, hint };
  const payload = { event_type: comesIn ? 'received' : 'issued', quantity_change, asset_id: account.id, note: name };
  return [guessed(moved(action, payload), hint)];
}

/** The same amount out of one account and into another is one transfer, and neither an expense nor an income. */
export function withTransfer(actions: readonly ProposedAction[], assets: readonly Asset[]): ProposedAction[] {
  const booked = actions.filter(({ type }) => type === MOVE);
  const accountOf = ({ payload }: ProposedAction) =>
    assets.find((item) => item.id === payload.asset_id && isMoneyAccount(item) && !isDebt(item));
  const [from, to] = booked.toSorted((one) => (one.payload.event_type === 'received' ? 1 : -1));
  const [left, reached] = booked.length === 2 ? [accountOf(from), accountOf(to)] : [];
  const isPair =
    left &&
    reached &&
    left !== reached &&
    from.payload.event_type !== 'received' &&
    to.payload.event_type === 'received' &&
    from.payload.quantity_change === to.payload.quantity_change;
  return isPair
    ? actions.filter((action) => action !== to).map((one) => (one === from ? transfer(from, left, reached) : one))
    : [...actions];
}
