import { isDebt, isMoneyAccount } from '../../../../core/money/ledger.ts';
import { nameStems } from '../../../../core/text/matchNames.ts';
import { normalizeText, trimText } from '../../../../core/text/normalizeText.ts';
import { allMatches, russian, says } from '../../../../core/text/russianPattern.ts';
import type { Asset } from '../../../../core/warehouse/warehouseTypes.ts';
import type { ProposedAction } from '../../orchestrator/requestTypes.ts';
import { type Doubt, guessed } from './doubt.ts';
import { listenExactly, saysAll } from './heard.ts';

const PAID = russian`\<(?:за|о|вы|у)плати|\<погаси|\<отда(?:л|й|ю|ё)|\<верн(?:и|у|ё)|\<рас(?:с)?чита|\<перечисл`;

const BORROWED = russian`\<за(?:нял|ем|йм|долж)|\<одолж|\<в долг|\<кредит|\<долг (?:вырос|увелич)`;

/** What was sold brings money in, though models call both sides of it a sale. */
const SOLD = russian`\<(?:рас)?прода(?:л|н|ж)`;
const SPENT = russian`\<(?:за|о)плати|\<(?:за)?купи|\<отда(?:л|й)|\<потрати|\<взял|\<сня(?:л|т)|\<верну`;

interface SpokenMoney {
  isOnlyCall?: boolean;
  text: string;
  assets: readonly Asset[];
  /** Of the books, in which amounts without a currency are said. */
  currency?: string;
}

/** Money that goes from one account to another is a transfer, and what goes to a debt pays it off. */
export function moneyAsMeant(
  action: ProposedAction,
  { assets, text, currency = 'RUB', isOnlyCall = false }: SpokenMoney,
): ProposedAction | Doubt {
  const { type, payload } = action;
  const money = assets.filter(isMoneyAccount);
  const byId = (id: unknown) => money.find((account) => account.id === id);
  const called = (place: unknown) => {
    const stems = nameStems(trimText(place));
    return stems ? money.find(({ name }) => nameStems(name) === stems) : undefined;
  };
  const [debt, payer] = [byId(payload.debt_asset_id), byId(payload.cash_asset_id)];
  if (type === 'PAY_DEBT' && debt && payer && !isDebt(debt) && isDebt(payer)) {
    return { ...action, payload: { ...payload, debt_asset_id: payer.id, cash_asset_id: debt.id } };
  }
  if (type === 'PAY_DEBT' && says(text, BORROWED) && !says(text, PAID)) {
    const { quantity_change, debt_asset_id: asset_id } = payload;
    return {
      ...action,
      type: 'CREATE_INVENTORY_EVENT_DRAFT',
      payload: { event_type: 'received', quantity_change, asset_id, asset_kind: 'debt' },
    };
  }
  const isTransfer = type === 'TRANSFER_MONEY';
  const booked = type === 'CREATE_INVENTORY_EVENT_DRAFT' ? byId(payload.asset_id) : undefined;
  if (!isTransfer && !booked) return action;

  if (booked && !isDebt(booked) && payload.event_type !== 'received' && says(text, SOLD) && !says(text, SPENT)) {
    return { ...action, payload: { ...payload, event_type: 'received' } };
  }
  const ends = [called(payload.source_location), called(payload.target_location)];
  // «Из кассы на расчётный» names both, whatever the model has booked.
  const accounts = money.filter((account) => !isDebt(account));
  const [left, reached] = [true, false].map((leaves) => accounts.filter((one) => leavesAccount(text, one) === leaves));
  const isMoved =
    booked && isOnlyCall && left.length === 1 && reached.length === 1 && [...left, ...reached].includes(booked);
  if (isMoved) ends.splice(0, 2, left[0], reached[0]);
  const isBetween = ends[0] && ends[1] && ends[0] !== ends[1];
  // «2550 с карты» as a transfer to «Магазин», which is no account of ours
  const isOutside = ends.every((end) => !end || end === booked);
  if (booked && !isDebt(booked) && payload.event_type === 'transferred' && isOutside) {
    const event_type = ends[1] === booked ? 'received' : 'consumed';
    return { ...action, payload: { ...payload, event_type } };
  }
  const comesIn = payload.event_type === 'received';
  if (booked && !isBetween && !isDebt(booked) && comesIn === leavesAccount(text, booked)) {
    const event_type = comesIn ? 'issued' : 'received';
    return guessed(
      { ...action, payload: { ...payload, event_type } },
      `event_type: по словам человека это ${event_type}`,
    );
  }
  const { quantity_change, unit } = payload;
  const amount = { quantity_change, ...(unit !== undefined && { unit }) };
  const payment = (debt: Asset, payer: Asset): ProposedAction => ({
    ...action,
    type: 'PAY_DEBT',
    // A debt is paid in roubles only, and the application says so.
    payload: {
      ...amount,
      ...(!amount.unit && currency !== 'RUB' && { unit: currency }),
      debt_asset_id: debt.id,
      cash_asset_id: payer.id,
    },
  });
  if (booked && isDebt(booked)) {
    // A receipt would raise the debt that was paid, and an issue would pay it with nobody's money.
    if (comesIn && !says(text, PAID) && left.length === 0)
      return says(text, BORROWED) ? action : { ...action, payload: { ...payload, _to_confirm: true } };
    const named = payersNamed(accounts, ends, text);
    if (named.length === 0 && !says(text, PAID)) return { ...action, payload: { ...payload, _to_confirm: true } };
    const payers = named.length > 0 ? named : accounts;
    return payers.length === 1 ? payment(booked, payers[0]) : { ask: `С какого счёта: ${namesOf(payers)}?` };
  }
  const from = isTransfer ? byId(payload.from_asset_id) : (ends[0] ?? (comesIn ? undefined : booked));
  const to = isTransfer
    ? byId(payload.to_asset_id)
    : (ends[1] ?? (comesIn ? booked : debtPaid(money, text, payload.target_location)));
  if (!from || !to || from === to || isDebt(from)) return action;
  if (isDebt(to)) return payment(to, from);
  if (isTransfer && isTheOtherWay(text, from, to)) {
    return { ...action, payload: { ...amount, from_asset_id: to.id, to_asset_id: from.id } };
  }
  if (isTransfer) return action;
  return { ...action, type: 'TRANSFER_MONEY', payload: { ...amount, from_asset_id: from.id, to_asset_id: to.id } };
}

/** «Отдали 15 тысяч долга за аренду» names the debt «Долг за аренду», and not only what money was spent on. */
function debtPaid(money: readonly Asset[], text: string, payee: unknown): Asset | undefined {
  const isOwed = ({ name }: Asset) => saysAll(text, name) || listenExactly(trimText(payee))(name).length > 0;
  const named = money.filter((account) => isDebt(account) && isOwed(account));
  return named.length === 1 ? named[0] : undefined;
}

const OUT_OF = russian`(?:^| )(?:со?|из) (?<name>[а-яё]{3,30})`;
const INTO = russian`(?:^| )(?:во?|на) (?<name>[а-яё]{3,30})`;

/** Whether the words have a preposition before the account's name. */
const isSaid = (text: string, place: RegExp, { name }: Asset): boolean =>
  allMatches(text, place).some(({ groups }) =>
    normalizeText(name)
      .split(' ')
      .some((word) => word.length >= 3 && normalizeText(groups?.name).startsWith(word.slice(0, 4))),
  );

/** «С карты» and «на карту»; undefined where the words don't say it. */
function leavesAccount(text: string, account: Asset): boolean | undefined {
  const [leaves, comes] = [isSaid(text, OUT_OF, account), isSaid(text, INTO, account)];
  return leaves === comes ? undefined : leaves;
}

/** «С карты в кошелёк» sent as a transfer from the wallet to the card. */
const isTheOtherWay = (text: string, from: Asset, to: Asset): boolean =>
  leavesAccount(text, to) === true && leavesAccount(text, from) === false;

/** The same amount out of one account and into another is one transfer, and neither an expense nor an income. */
export function withTransfer(actions: readonly ProposedAction[], assets: readonly Asset[]): ProposedAction[] {
  const booked = actions.filter(({ type }) => type === 'CREATE_INVENTORY_EVENT_DRAFT');
  const isAccount = ({ payload }: ProposedAction) =>
    assets.some((item) => item.id === payload.asset_id && isMoneyAccount(item) && !isDebt(item));
  const [from, to] = booked.toSorted((one) => (one.payload.event_type === 'received' ? 1 : -1));
  const isPair =
    booked.length === 2 &&
    booked.every(isAccount) &&
    from.payload.event_type !== 'received' &&
    to.payload.event_type === 'received' &&
    from.payload.asset_id !== to.payload.asset_id &&
    from.payload.quantity_change === to.payload.quantity_change;
  if (!isPair) return [...actions];
  const { asset_id: from_asset_id, quantity_change, unit } = from.payload;
  const payload = { from_asset_id, to_asset_id: to.payload.asset_id, quantity_change, ...(unit ? { unit } : {}) };
  return actions.flatMap((action) => {
    if (action === from) return [{ ...action, type: 'TRANSFER_MONEY', payload }];
    return action === to ? [] : [action];
  });
}

const namesOf = (accounts: readonly Asset[]): string => accounts.map(({ name }) => name).join(', ');

/** The accounts that a debt may be paid from: those that the movement names, or the user. */
function payersNamed(accounts: readonly Asset[], ends: readonly (Asset | undefined)[], text: string): Asset[] {
  const given = accounts.filter((account) => ends.includes(account));
  if (given.length > 0) return given;
  const said = nameStems(text).split(' ');
  return accounts.filter(({ name }) =>
    nameStems(name)
      .split(' ')
      .some((word) => word.length >= 3 && said.includes(word)),
  );
}
