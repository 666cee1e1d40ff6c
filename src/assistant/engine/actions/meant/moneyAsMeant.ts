import { isDebt, isMoneyAccount } from '../../../../core/money/ledger.ts';
import { parseMoneyNote } from '../../../../core/money/moneyNote.ts';
import { isNameOf } from '../../../../core/tasks/assignees/assigneeMatching.ts';
import { nameStems } from '../../../../core/text/matchNames.ts';
import { trimText } from '../../../../core/text/normalizeText.ts';
import { numeralsToDigits } from '../../../../core/text/numerals.ts';
import { allMatches, russian, says } from '../../../../core/text/russianPattern.ts';
import { findAssets } from '../../../../core/warehouse/findAssets.ts';
import type { Asset } from '../../../../core/warehouse/warehouseTypes.ts';
import type { ActionPayload, ProposedAction } from '../../orchestrator/requestTypes.ts';
import { unitOfAmount, unitOfWord } from '../../parser/stock/units.ts';
import { inventoryToolName } from '../inventoryToolName.ts';
import { wantsAnswer } from '../replyChecks.ts';
import { amountsIn } from './amountAsSaid.ts';
import { type Doubt, guessed, type Outcome } from './doubt.ts';
import { listenExactly, listenTo, recordsHeard, saysExactly } from './heard.ts';
import { accountMeant, SMALLEST_SUM, type SpokenMoney, spokenMoney, sumOf } from './spokenMoney.ts';
import { MOVE, withoutBalances } from './spokenMovement.ts';
import { isStillToCome, stillToCome } from './toldOtherwise.ts';
import { BORROWED, hasBorrowed, hasEarned, PAID, wasSpent } from './whoPays.ts';

export interface Known {
  isOnlyCall?: boolean;
  text: string;
  assets: readonly Asset[];
  /** All that the last messages say. */
  heard?: string;
  speaker?: string;
  people?: readonly string[];
  /** All that the answer books: money may go both ways. */
  booked?: readonly ProposedAction[];
  /** Of the books, in which amounts without a currency are said. */
  currency?: string;
}

/** The same with what the words say of the money. */
interface Told extends Known {
  money: SpokenMoney;
}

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

const moved = (action: ProposedAction, payload: ActionPayload): ProposedAction => ({ ...action, type: MOVE, payload });

/** «С карты», «наличкой» */
const SOURCE = russian`\<(?:со?|из) [а-яё]{3}|\<(?:нал|карт|перевод)`;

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
  const isAccount = account && isMoneyAccount(account) && !isDebt(account);
  if (payer && isAccount && account !== payer) return transfer(action, payer, account);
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
  const isNamed = says(heard, SOURCE) || spokenMoney({ ...known, text: heard }).named.length > 0;
  const source = isNamed || wantsAnswer(text) ? payer : accountMeant(money, { amount: 0 }, assets, false);
  if (typeof source === 'string') return { ask: source, hint: 'счёт человек не назвал: спроси, с какого' };
  if (debt && isDebt(debt) && isSpokenOf(debt, heard)) return action;
  const owed = debtPaid(known, debt_name ?? (isDebt(debt) ? undefined : debt?.name));
  if (owed) return { ...action, payload: { ...action.payload, debt_asset_id: owed.id } };
  const told = expense(
    { ...action, payload: { quantity_change, note: note ?? (debt ? undefined : debt_name) } },
    payer,
  );
  return guessed(told, debt ? `о долге «${debt.name}» человек не говорит. ${EXPENSE}` : `такого долга нет. ${EXPENSE}`);
}

const OWED = russian`\<(?:долг|кредит|ипотек|рассроч|за[её]м|займ)`;
const isSpokenOf = ({ name }: Asset, heard: string): boolean => says(heard, OWED) || listenTo(heard)(name).length > 0;

const expense = (action: ProposedAction, { id: asset_id }: Asset): ProposedAction => {
  const { quantity_change, target_location, note } = action.payload;
  return moved(action, { event_type: 'issued', quantity_change, asset_id, target_location, note });
};
const EXPENSE = `Оплату, которая не гасит долг, записывай расходом со счёта: ${MOVE}, event_type issued`;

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
    return guessed(
      expense(action, from),
      `${to ? `человек не называет «${to.name}»` : 'такого счёта нет'}. ${EXPENSE}`,
    );
  }
  if (!from || !to || from === to || isDebt(from)) return action;
  if (isDebt(to)) return payment(action, to, from, told);
  // «С карты в кошелёк» sent as a transfer from the wallet to the card
  const [leaves, stays] = [to, from].map((account) => leavesAccount(told.money, account));
  const isTheOtherWay = (leaves === true && stays !== true) || (stays === false && leaves !== false);
  return isTheOtherWay ? transfer(action, to, from) : action;
}

/** «С карты» and «на карту»; undefined where the words don't say it. */
function leavesAccount({ from, to }: SpokenMoney, account: Asset): boolean | undefined {
  return from.includes(account) === to.includes(account) ? undefined : from.includes(account);
}

/** «Из кассы 800 на цветы» as a new balance, with the 800 taken off or in its place, and «отдали 11, должны ещё 20» as 20. */
export function changeOf(account: Asset, balance: number, known: Known): ActionPayload | null {
  const { text, people } = known;
  const change = balance - Number(account.quantity);
  const said = amountsIn(withoutBalances(text));
  const isChange = change !== 0 && said.includes(Math.abs(change));
  // «Касса, выручка 4200»
  const spent = leavesAccount(spokenMoney(known), account) ?? wasSpent(text, people);
  const told = isDebt(account) ? !hasBorrowed(text) && (says(text, PAID) || undefined) : spent;
  const isOut = isChange ? change < 0 : told;
  const [amount] = isChange ? [Math.abs(change)] : said.filter((one) => one === balance || said.length === 1);
  if (isOut === undefined || !amount) return null;
  return { event_type: isOut ? 'issued' : 'received', quantity_change: amount, asset_id: account.id };
}

/** The accounts that the model itself has named as the places of a movement. */
function endsOf({ source_location, target_location }: ActionPayload, { assets }: Known): (Asset | undefined)[] {
  return [source_location, target_location].map((place) => {
    const stems = nameStems(trimText(place));
    return stems ? assets.find((item) => isMoneyAccount(item) && nameStems(item.name) === stems) : undefined;
  });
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
  // «2550 с карты» as a transfer to «Магазин», which is no account of ours, «с карты списали 99» as broken roubles
  if (['transferred', 'written_off'].includes(String(payload.event_type))) {
    return moved(action, { ...payload, event_type: leavesAccount(money, booked) === false ? 'received' : 'consumed' });
  }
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
  const told = leavesAccount(money, booked) ?? wasSpent(text, known.people) ?? opposite;
  const leaves = isTurned ? undefined : told;
  if (comesIn === leaves) {
    const event_type = comesIn ? 'issued' : 'received';
    return guessed(moved(action, { ...payload, event_type }), `event_type: по словам человека это ${event_type}`);
  }
  const { category, counterparty, comment } = parseMoneyNote(payload.note);
  const owed = comesIn
    ? undefined
    : debtPaid(known, payload.target_location ?? (counterparty || (says(text, OWED) && comment)));
  // «Марине зарплату»: the model itself says that it is for something else.
  const reasons = (`${category} ${comment}`.match(/[а-яё]{3,}/gi) ?? []).filter((word) => !says(word, REPAYMENT));
  const isForThat = owed && (says(text, OWED) || reasons.every((word) => isNamed(word)(owed.name)));
  return isForThat ? payment(action, owed, booked, known) : action;
}

/** A receipt would raise the debt that was paid, and an issue would pay it with nobody's money. */
function debtMoved(action: ProposedAction, debt: Asset, told: Told): ProposedAction | Doubt {
  const { payload } = action;
  const { money, text, assets } = told;
  const accounts = assets.filter((item) => isMoneyAccount(item) && !isDebt(item));
  if (hasBorrowed(text)) return moved(action, { ...payload, event_type: 'received' });
  const given = accounts.filter((account) => endsOf(payload, told).includes(account));
  const [named = accounts] = [given, money.from, money.named].filter((those) => those.length > 0);
  const isPaid = says(text, PAID) || money.from.length > 0;
  if (!isPaid) return moved(action, { ...payload, _to_confirm: true });
  return named.length === 1
    ? payment(action, debt, named[0], told)
    : { ask: `С какого счёта: ${named.map(({ name }) => name).join(', ')}?` };
}

const REPAYMENT = russian`^(?:(?:о|вы)плат|расч|возвр|погаш)`;

/** «По кредиту списали 8400» */
const PAID_OFF = russian`\<(?:по|за) (?<debt>[а-яё]{4,20})`;
const PURPOSE = russian`\<(?:за|на) (?<purpose>[а-яё]{3,20})`;

/**
 * The debt that a payment pays off: «Рустаму 6000 из кассы» where we owe him, and not «Рустаму 500 на такси». Whoever
 * lends money pays nothing back.
 */
function debtPaid({ assets, text }: Told, payee: unknown): Asset | undefined {
  if (says(text, BORROWED)) return undefined;
  const paidOff = text.match(PAID_OFF)?.groups?.debt ?? '';
  const purposes = allMatches(text, PURPOSE).flatMap(({ groups }) => groups?.purpose ?? []);
  const isMeant = (debt: Asset) => {
    const isForThat = purposes.every((word) => isNamed(word)(debt.name));
    // «Долг за ткань» is not paid by whoever buys some.
    return isForThat && (purposes.length > 0 || !says(debt.name, FOR_THAT)) && isOwedTo(debt, text);
  };
  const isToPayee = ({ name }: Asset) => listenExactly(trimText(payee))(name).length > 0;
  const isOfKind = ({ name }: Asset) => isNameOf(paidOff, name.split(' ', 1)[0]);
  const debts = assets.filter(isDebt);
  return [isMeant, isToPayee, isOfKind].map((fits) => debts.filter(fits)).find(({ length }) => length === 1)?.[0];
}

const FOR_THAT = russian`^[а-яё]{1,20} за `;

/** «Рустаму» and «за ткань» of such debts */
export function isOwedTo({ name }: Asset, text: string): boolean {
  const whom = name.split(' ').slice(1).join(' ');
  return whom !== '' && saysExactly(text, whom);
}

const isNamed =
  (word: string) =>
  (name: string): boolean =>
    name.split(' ').some((own) => isNameOf(word, own));

/**
 * «Наторговали картошки на 3400» as 3400 kilograms of them: a sum is no number of things, and moves an account. So does
 * what comes out of the till and has no card: «из кассы 300 на скотч».
 */
export function sumAsMoney(action: ProposedAction, known: Known, proposed: readonly ProposedAction[]): Outcome {
  const { event_type, quantity_change, asset_id, asset_name, asset_kind, note, target_location } = action.payload;
  const [card] = asset_id
    ? known.assets.filter(({ id }) => id === asset_id)
    : findAssets(known.assets, trimText(asset_name));
  if (isMoneyAccount(card)) return [countAsGoods(action, known)];
  const money = spokenMoney(known);
  const till = card ? undefined : endsOf(action.payload, known)[event_type === 'received' ? 1 : 0];
  const isSum =
    !card &&
    (inventoryToolName(action.payload).startsWith('money.') || (till && Number(quantity_change) >= SMALLEST_SUM));
  const sum = sumOf(money, quantity_change) ?? (isSum ? { amount: Number(quantity_change) } : undefined);
  const accounts = known.assets.filter(({ kind }) => kind === 'account');
  if (!sum || asset_kind === 'debt' || accounts.length === 0) return [action];

  const name = card?.name ?? asset_name;
  const hint = `${quantity_change} — это деньги, а не количество «${name}»: запиши движение счёта: ${accounts.map((one) => `${one.id} «${one.name}»`).join(', ')}`;
  const isMoney = ({ payload }: ProposedAction) =>
    payload.quantity_change === quantity_change &&
    known.assets.some((item) => item.id === payload.asset_id && isMoneyAccount(item));
  if (proposed.some(isMoney)) return { ask: '', hint };
  const isIncome = money.to.length > 0 || hasEarned(known.text) || event_type === (card ? 'issued' : 'received');
  const { leaves = money.from.length > 0 || !isIncome } = sum;
  const account = till ?? accountMeant(card ? money : { ...money, from: [], to: [] }, sum, known.assets, !leaves);
  if (typeof account === 'string') return { ask: account, hint };
  const told = { event_type: leaves ? 'issued' : 'received', quantity_change: sum.amount, asset_id: account.id };
  return card
    ? [guessed(moved(action, { ...told, note: name }), hint)]
    : [moved(action, { ...told, target_location, note: note ?? name })];
}

/** «20 литров бензина» as 20 roubles out of the till. */
function countAsGoods(action: ProposedAction, { text, assets }: Known): ProposedAction {
  const { event_type, quantity_change } = action.payload;
  const unit = unitOfAmount(numeralsToDigits(text), Number(quantity_change));
  const kept = assets.filter((one) => unit !== 'шт' && unitOfWord(one.unit ?? '') === unit);
  const [item] = unit ? recordsHeard(kept, text) : [];
  if (!item) return action;
  const hint = `asset_id: ${quantity_change} ${unit} — это не деньги, а ${item.id} «${item.name}»`;
  return guessed(moved(action, { event_type, quantity_change, asset_id: item.id }), hint);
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
