import { isDebt, isMoneyAccount } from '../../../../core/money/ledger.ts';
import { parseMoneyNote } from '../../../../core/money/moneyNote.ts';
import { nameStems } from '../../../../core/text/matchNames.ts';
import { trimText } from '../../../../core/text/normalizeText.ts';
import { russian, says } from '../../../../core/text/russianPattern.ts';
import type { Asset } from '../../../../core/warehouse/warehouseTypes.ts';
import type { ActionPayload, ProposedAction } from '../../orchestrator/requestTypes.ts';
import { wantsAnswer } from '../../requests/questions.ts';
import { accountsOf, isNotPaidFrom } from './accountPlaces.ts';
import { BORDER } from './clauses.ts';
import { debtPaid, isNamed, isPaidFor, isSpokenOf, OWED } from './debtPaid.ts';
import { type Doubt, guessed, toConfirm } from './doubt.ts';
import {
  EXPENSE,
  endsOf,
  expense,
  type Known,
  leavesAccount,
  moved,
  payment,
  type Told,
  transfer,
} from './moneyCalls.ts';
import { amountsIn } from './spokenAmounts.ts';
import { accountMeant, spokenMoney } from './spokenMoney.ts';
import { MOVE } from './spokenMovement.ts';
import { isStillToCome, stillToCome } from './stillToCome.ts';
import { hasBorrowed, PAID, raisesDebt, wasPaid, wasSpent } from './whoPays.ts';

/** Money that goes from one account to another is a transfer, and what goes to a debt pays it off. */
export function moneyAsMeant(action: ProposedAction, known: Known): ProposedAction | Doubt {
  const { type, payload } = action;
  const told = { ...known, money: spokenMoney(known) };
  if (type === 'PAY_DEBT') return paymentAsMeant(action, told);
  if (type === 'TRANSFER_MONEY') return transferAsMeant(action, told);
  const booked = known.assets.find((item) => item.id === payload.asset_id && isMoneyAccount(item));
  if (type !== MOVE || !booked) return action;
  return isDebt(booked) ? debtMoved(action, booked, told) : accountMoved(action, booked, told);
}

function paymentAsMeant(action: ProposedAction, known: Told): ProposedAction | Doubt {
  const { assets, text, heard = text, money } = known;
  const { quantity_change, debt_asset_id, debt_name, cash_asset_id, note } = action.payload;
  const [debt, payer] = [debt_asset_id, cash_asset_id].map((id) => assets.find((item) => item.id === id));
  if (debt && isStillToCome(text)) return stillToCome(debt);
  if (debt && payer && !isDebt(debt) && isDebt(payer)) {
    return { ...action, payload: { ...action.payload, debt_asset_id: payer.id, cash_asset_id: debt.id } };
  }
  // «На терминал» as the debt «Терминал», which is an account
  const account = debt ?? assets.find((item) => nameStems(item.name) === nameStems(trimText(debt_name)));
  if (payer && account?.kind === 'account' && account !== payer) return transfer(action, payer, account);
  const isReached = payer !== undefined && (leavesAccount(money, payer) ?? wasSpent(text, known.people)) === false;
  if (hasBorrowed(text) && (isReached || !payer || !money.named.includes(payer))) {
    return moved(action, { event_type: 'received', quantity_change, asset_id: debt_asset_id, asset_kind: 'debt' });
  }
  // «Клиент вернул долг, 2000 в кассу»
  if (isReached) {
    const told = { event_type: 'received', quantity_change, asset_id: payer.id, note };
    return guessed(moved(action, told), `деньги пришли на «${payer.name}»: это ${MOVE}, event_type received`);
  }
  if (payer?.kind !== 'account') return action;
  const isNamed = spokenMoney({ ...known, text: heard }).named.length > 0;
  const source = isNamed || wantsAnswer(text) ? payer : accountMeant(money, { amount: 0 }, assets, false);
  if (typeof source === 'string') return { ask: source, hint: 'счёт человек не назвал: спроси, с какого' };
  // «За свет рассчитались полностью» pays all of «Долг за электричество».
  const isWhole = Number(quantity_change) === Number(debt?.quantity);
  if (debt && isDebt(debt) && (isWhole || isSpokenOf(debt, heard))) return action;
  const owed = debtPaid(known, debt_name ?? (isDebt(debt) ? undefined : debt?.name));
  if (owed) return { ...action, payload: { ...action.payload, debt_asset_id: owed.id } };
  const spent = { quantity_change, note: note ?? (debt ? undefined : debt_name) };
  const reason = debt ? `о долге «${debt.name}» человек не говорит` : 'такого долга нет';
  return guessed(expense({ ...action, payload: spent }, payer), `${reason}. ${EXPENSE}`);
}

/** «Сняла с карты 5000»: into the till, which nobody has to name. */
const MOVES = russian`\<(?:сня|сни|пере|полож|отлож|закин|кин)`;

function transferAsMeant(action: ProposedAction, told: Told): ProposedAction {
  const { from_asset_id, to_asset_id } = action.payload;
  const [from, to] = [from_asset_id, to_asset_id].map((id) => told.assets.find((item) => item.id === id));
  // «Дала Полине 4000» as a transfer to her, «потратила 1500 из фонда на цветы» as one to «Наличные»
  const isSpent = to
    ? !says(told.text, MOVES) && !isSpokenOf(to, told.heard ?? told.text) && !told.money.named.includes(to)
    : to_asset_id;
  if (from && !isDebt(from) && !isDebt(to) && from !== to && isSpent) {
    const reason = to ? `человек не называет «${to.name}»` : 'такого счёта нет';
    return guessed(expense(action, from), `${reason}. ${EXPENSE}`);
  }
  if (!from || !to || from === to || isDebt(from)) return action;
  if (isDebt(to)) return payment(action, to, from, told);
  // «С карты в кошелёк» sent as a transfer from the wallet to the card
  const [leaves, stays] = [to, from].map((account) => leavesAccount(told.money, account));
  const isTheOtherWay = (leaves === true && stays !== true) || (stays === false && leaves !== false);
  return isTheOtherWay ? transfer(action, to, from) : action;
}

function accountMoved(action: ProposedAction, booked: Asset, known: Told): ProposedAction {
  const { payload } = action;
  const { money, text } = known;
  const comesIn = payload.event_type === 'received';
  const ends = endsOf(payload, known);
  // «Из кассы на расчётный» names both, whatever the model has booked.
  const [[left, ...alsoLeft], [reached, ...alsoReached]] = [money.from, money.to];
  const isOneWay = left && reached && left !== reached && alsoLeft.length + alsoReached.length === 0;
  if (known.isOnlyCall && isOneWay && [left, reached].includes(booked)) return transfer(action, left, reached);

  const [source = comesIn ? undefined : booked, target = comesIn ? booked : undefined] = ends;
  if (source && target && source !== target && !isDebt(source)) {
    return isDebt(target) ? payment(action, target, source, known) : transfer(action, source, target);
  }
  const named = accountSaid(payload, booked, known);
  if (named) return accountMoved(moved(action, { ...payload, asset_id: named.id }), named, known);
  // «2550 с карты» as a transfer to «Магазин», which is no account of ours, «с карты списали 99» as broken roubles
  if (['transferred', 'written_off'].includes(String(payload.event_type))) {
    return moved(action, { ...payload, event_type: leavesAccount(money, booked) === false ? 'received' : 'consumed' });
  }
  // «На Мира наторговали 9200, в кассу там» by another till's number, with the right one as the place
  const own = comesIn ? target : source;
  if (own && own !== booked) return accountMoved(moved(action, { ...payload, asset_id: own.id }), own, known);
  // «Взяла из кассы 500 на такси, 200 вернула»
  const isTurned = (known.booked ?? []).some(
    (other) => other.payload.asset_id === booked.id && (other.payload.event_type === 'received') !== comesIn,
  );
  // «Купили солярку, платили наличкой»: goods and their money go opposite ways.
  const goods = (known.booked ?? []).filter(
    ({ type, payload: { asset_id } }) =>
      type === MOVE && known.assets.some(({ id, kind }) => id === asset_id && kind === 'goods'),
  );
  const haveCome = new Set(goods.map((other) => other.payload.event_type === 'received'));
  const opposite = haveCome.size === 1 ? haveCome.has(true) : undefined;
  // «Две лампы ушло, 1200 взял наличкой»: what is said of the goods says nothing of the money.
  const clauses = text.split(BORDER).filter((part) => amountsIn(part).includes(Number(payload.quantity_change)));
  const ofMoney = clauses.length > 0 ? wasSpent(clauses.join(''), known.people) : undefined;
  const told = leavesAccount(money, booked) ?? ofMoney ?? opposite ?? wasPaid(text, known.people);
  const leaves = isTurned ? undefined : told;
  if (comesIn === leaves) {
    const event_type = comesIn ? 'issued' : 'received';
    return guessed(moved(action, { ...payload, event_type }), `event_type: по словам человека это ${event_type}`);
  }
  // «Бензин 3 тыщи налом»: money has come only if the words say so.
  const isProven = told !== undefined || wasSpent(known.heard ?? text, known.people) === false;
  if (comesIn && !isProven && !isTurned) return toConfirm(action);
  const { category, counterparty, comment } = parseMoneyNote(payload.note);
  const owed = comesIn ? undefined : debtPaid(known, payload.target_location ?? (counterparty || comment));
  // «Марине зарплату»: the model itself says that it is for something else.
  const reasons = (`${category} ${comment}`.match(/[а-яё-]{3,}/gi) ?? []).filter(
    (word) => !says(word, REPAYMENT) && !says(word, PAID),
  );
  const isForThat =
    owed && (says(text, OWED) || isPaidFor(owed, text) || reasons.every((word) => isNamed(word)(owed.name)));
  return isForThat ? payment(action, owed, booked, known) : action;
}

/** «2300 с карты, курьеру 500 из кассы» as both from the card: where the words say that it was another account. */
function accountSaid(
  { event_type, quantity_change }: ActionPayload,
  booked: Asset,
  { money, text, booked: calls = [] }: Told,
): Asset | undefined {
  const sums = money.sums.filter(({ amount }) => amount === quantity_change);
  const { account, leaves } = sums[0] ?? {};
  if (!account || sums.some((sum) => sum.account === booked)) return undefined;
  // «12000 в кассу и столько же на карту»
  const isThere = ({ payload }: ProposedAction) =>
    payload.asset_id === account.id && payload.quantity_change === quantity_change;
  if (calls.some(isThere)) return undefined;
  const isTold = leaves === undefined ? isNotPaidFrom(text, booked) : leaves !== (event_type === 'received');
  return isTold ? account : undefined;
}

/** A receipt would raise the debt that was paid, and an issue would pay it with nobody's money. */
function debtMoved(action: ProposedAction, debt: Asset, told: Told): ProposedAction | Doubt {
  const { payload } = action;
  const { money, text, assets, booked = [] } = told;
  if (raisesDebt(text)) return moved(action, { ...payload, event_type: 'received' });
  // «Карпов вернул 3000 долга»: what he owes us has come into the till.
  const hasCome = booked.some(
    ({ payload: other }) => other.event_type === 'received' && other.quantity_change === payload.quantity_change,
  );
  if (hasCome && payload.event_type !== 'received' && wasSpent(text, told.people) === false) return action;
  const isPaid = says(text, PAID) || money.from.length > 0;
  if (!isPaid) return moved(action, { ...payload, _to_confirm: true });
  const given = accountsOf(assets).filter((account) => endsOf(payload, told).includes(account));
  const payer = accountMeant(given.length > 0 ? { ...money, from: given } : money, { amount: 0 }, assets, false);
  return typeof payer === 'string' ? { ask: payer } : payment(action, debt, payer, told);
}

const REPAYMENT = russian`^(?:(?:о|вы)плат|расч|возвр|погаш)`;
