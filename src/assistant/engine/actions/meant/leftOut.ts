import { isDebt, isMoneyAccount } from '../../../../core/money/ledger.ts';
import { isNameOf } from '../../../../core/tasks/assignees/assigneeMatching.ts';
import { AMOUNT } from '../../../../core/text/amount.ts';
import { capitalize, trimText } from '../../../../core/text/normalizeText.ts';
import { numeralsToDigits } from '../../../../core/text/numerals.ts';
import { russian, says } from '../../../../core/text/russianPattern.ts';
import type { Asset, InventoryEvent } from '../../../../core/warehouse/warehouseTypes.ts';
import type { ActionPayload, ProposedAction } from '../../orchestrator/requestTypes.ts';
import { unitOfAmount } from '../../parser/stock/units.ts';
import { isRecordingAction, PROPOSED_ACTIONS_MAX } from '../actionTypes.ts';
import { BORDER, partsOf } from './clauses.ts';
import { listenExactly, saysAll, saysExactly, saysHalf } from './heard.ts';
import type { KnownStock, KnownTask } from './knownRecords.ts';
import { peopleGiven, peopleInRow, peopleNamed, withoutTeller } from './peopleNamed.ts';
import { placesOf } from './places.ts';
import { amountsFor, amountsIn } from './spokenAmounts.ts';
import { accountMeant, spokenMoney } from './spokenMoney.ts';
import { isRecounted, MOVE, saidDirections } from './spokenMovement.ts';
import { REST, type Sum, sumsSaid } from './spokenSums.ts';
import { hasBorrowed, hasEarned, wasSpent } from './whoPays.ts';

/** Ids, and what JSON puts around the words. */
export const NOT_WRITTEN = /[0-9a-f]{8}(?:-[0-9a-f]{4}){3}-[0-9a-f]{12}|[",:{}[\]]/g;

type Told = KnownStock & { speaker?: string; tasks?: readonly KnownTask[]; events?: readonly InventoryEvent[] };

export interface LeftOut {
  hint: string;
  /** What the words leave no doubt about, to be confirmed. */
  action?: ProposedAction;
  /** Where they do, what the user is asked. */
  ask?: string;
}

/** «Купили 10 пачек за 3500 из кассы» as a receipt alone: what no action speaks of is an order that was left out. */
export function leftOut(actions: readonly ProposedAction[], told: Told): LeftOut | null {
  const recording = actions.filter(isRecordingAction);
  if (recording.length === 0 || recording.length >= PROPOSED_ACTIONS_MAX) return null;
  const written = JSON.stringify(actions.map(({ payload }) => payload)).replace(NOT_WRITTEN, ' ');
  // «Заведи пять задач»
  const isNewTasks = recording.every(({ type }) => type === 'CREATE_TASK_DRAFT');
  const rules = isNewTasks ? [countLeftOut] : [movementLeftOut, debtLeftOut, sumLeftOut, goodsLeftOut];
  for (const rule of rules) {
    const left = rule(actions, told);
    if (left) return left;
  }
  const changed = (told.tasks ?? []).filter(({ id }) => actions.some(({ payload }) => payload.id === id));
  const involved = [written, ...changed.map(({ assignee_name }) => assignee_name)].join(' ');
  const missing = personLeftOut(involved, isNewTasks, told) ?? itemLeftOut(actions, told);
  return missing === undefined ? null : { hint: hintFor(missing) };
}

const hintFor = (missing: string | number): string =>
  `человек назвал и ${missing}, а в вызовах этого нет. Если это ещё одно действие, добавь вызов`;

const ORDERED = russian`^(?:(?:и|а) )?(?:спиши|выдай|оприходуй|отгрузи)(?:те)?\>`;

/** «Денис сумки помыл, одну потерял, спиши её» as the end of a task alone */
function movementLeftOut(actions: readonly ProposedAction[], { text }: Told): LeftOut | null {
  const order = text
    .split(BORDER)
    .map((part) => trimText(part.replace(/^[,;.]/, '')))
    .find((part) => says(part, ORDERED));
  if (!order || actions.some(({ type }) => type !== 'ADD_TASK_COMMENT' && !type.includes('TASK'))) return null;
  return { hint: hintFor(`«${order}»`), ask: `«${capitalize(order)}»: о какой позиции речь и сколько?` };
}

/** «Повидла 12 кг осталось, поставь задачу купить» as the task alone */
function countLeftOut(_: readonly ProposedAction[], { text, assets }: Told): LeftOut | null {
  const counted = text.split(BORDER).find(isRecounted) ?? '';
  const heard = listenExactly(counted);
  const [item, ...others] = assets.filter((one) => !isMoneyAccount(one) && heard(one.name).length > 0);
  const [quantity, ...more] = item ? amountsFor(counted, [item], undefined) : [];
  if (!quantity || others.length + more.length > 0 || quantity === Number(item.quantity)) return null;
  const action = { type: 'UPDATE_ASSET_DRAFT', payload: { id: item.id, quantity, _to_confirm: true } };
  return { hint: hintFor(`${quantity} «${item.name}»`), action };
}

const movesMoney = ({ type, payload }: ProposedAction, { assets }: Told): boolean =>
  ['TRANSFER_MONEY', 'PAY_DEBT'].includes(type) ||
  assets.some((item) => item.id === payload.asset_id && isMoneyAccount(item));

/** «Собрали 5400: 3000 на карту, 2400 в кассу» needs no movement of 5400. */
export function isMadeUp(amount: number, actions: readonly ProposedAction[], told: Pick<Told, 'text' | 'assets'>) {
  const moved = actions.map(({ payload }) => Number(payload.quantity_change) || 0);
  const isAll = moved.length > 1 && moved.reduce((sum, one) => sum + one, 0) === amount;
  const { total, named } = spokenMoney(told);
  // «Взяла из кассы 500: 300 на хлеб, 200 на чай» as the 500
  const isOneSum = total !== undefined && moved.includes(total) && named.length < 2;
  return isAll || ((amount === total || isOneSum) && !says(told.text, REST));
}

/** «Купили 10 пачек, 3500 из кассы»: the sum that has left an account, or come for what was sold. */
function sumLeftOut(actions: readonly ProposedAction[], told: Told): LeftOut | null {
  const money = spokenMoney(told);
  const goods = actions.find(({ type, payload }) => type === MOVE && !movesMoney({ type, payload }, told));
  const isMoney = actions.some((action) => movesMoney(action, told));
  if (!goods && !isMoney && (money.named.length === 0 || actions.some(writesDocument))) return null;
  // «Собрала взносы, 2100, положила в общак»
  // «На буфет ушло 500 грамм кофе» names no sum.
  const isMeasured = (amount: number) => unitOfAmount(numeralsToDigits(told.text), amount) !== null;
  const said = money.named.length > 0 ? sumsSaid(told.text).filter((amount) => !isMeasured(amount)) : [];
  const left = [...said.map((amount): Sum => ({ amount })), ...money.sums].findLast(
    (sum) =>
      !isMadeUp(sum.amount, actions, told) &&
      (sum.account || !isMoney) &&
      !actions.some((action) => isSumOf(action, sum, told)),
  );
  if (!left) return null;
  const { amount, leaves = goods?.payload.event_type === 'received' } = left;
  const hint = hintFor(amount);
  // «Выручка 9200: 5000 нал» as 9200
  const isInTotal = actions.some(({ payload }) => money.total && payload.quantity_change === money.total);
  const account = !isInTotal && (goods || left.account) ? accountMeant(money, left, told.assets, !leaves) : '';
  if (typeof account === 'string') {
    return { hint, ask: account ? `${amount} ₽: ${account}` : `«${amount}» я никуда не записала. Что с этим сделать?` };
  }
  const note = told.assets.find(({ id }) => id === goods?.payload.asset_id)?.name;
  return { hint, action: movement(leaves ? 'issued' : 'received', amount, account, note ? { note } : {}) };
}

/** What was borrowed into the till is there as well as among the debts. */
function isSumOf({ payload }: ProposedAction, { amount, each, account }: Sum, { assets, events = [] }: Told): boolean {
  // «Артикул 4471»
  if (!account && String(payload.description ?? payload.content ?? '').includes(String(amount))) return true;
  const isDebtAlone = account && isDebt(assets.find(({ id }) => id === payload.asset_id));
  // «900 из кассы, это ошибка» names what is taken back.
  const booked = events.find(({ id }) => id === payload.id)?.quantity_change;
  const moved = payload.quantity_change ?? payload.quantity ?? booked;
  // «Десятку со счёта» are ten thousand, and «по 200, нас семеро» 1400.
  return !isDebtAlone && ([amount, amount * 1000].includes(Number(moved)) || Number(moved) % Number(each) === 0);
}

/** A price list names sums that nobody has paid. */
const writesDocument = ({ type }: ProposedAction): boolean => type.includes('DOCUMENT');

const movement = (event_type: string, quantity_change: number, item: Asset, more: ActionPayload): ProposedAction => ({
  type: MOVE,
  payload: { event_type, quantity_change, asset_id: item.id, ...more, _to_confirm: true },
});

/** «Взяли у Марины в долг 2000» and «Мельник отдал тысячу из долга» as money that has come, and no more */
function debtLeftOut(actions: readonly ProposedAction[], told: Told): LeftOut | null {
  const words = told.text.split(' ');
  // «Ветров» is whose «Долг Ветрова» it is, though he ends as «столов» do.
  const isNamed = (own: string) => words.some((word) => isNameOf(word, own));
  const [debt, ...more] = told.assets.filter(
    (item) => isDebt(item) && (saysExactly(told.text, item.name) || item.name.split(' ').every(isNamed)),
  );
  const [amount, ...others] = sumsSaid(told.text);
  const isRaised = JSON.stringify(actions).includes(debt?.id);
  if (!debt || !amount || isRaised || more.length + others.length > 0) return null;
  const isPaidBack =
    actions.some((action) => action.payload.event_type === 'received' && movesMoney(action, told)) &&
    !wasSpent(told.text, told.people);
  const direction = hasBorrowed(told.text) ? 'received' : isPaidBack ? 'issued' : null;
  return direction && { hint: hintFor(`долг «${debt.name}»`), action: movement(direction, amount, debt, {}) };
}

/** «Взяли 3 кг яблок за 450» */
const TAKEN_FOR = russian`\<взял[аи]?\>[^,.;]{1,60} за ${AMOUNT}`;
const FOR_PRICE = russian`\<за ${AMOUNT}`;

/** «Купили 3 кг сметаны, 900 из кассы» as the 900 alone. */
function goodsLeftOut(actions: readonly ProposedAction[], told: Told): LeftOut | null {
  const { text, assets } = told;
  if (!actions.every((one) => movesMoney(one, told))) return null;
  const isSold = actions[0].payload.event_type === 'received' && hasEarned(text);
  const isBought =
    actions[0].payload.event_type !== 'received' &&
    (saidDirections(text).includes('received') || says(numeralsToDigits(text), TAKEN_FOR));
  if (!isSold && !isBought) return null;
  // «Чёрную фиору продала за 5200» with the note «Продажа оправы»
  const named = [text, ...actions.map(({ payload }) => payload.note)].join(' ');
  const heard = listenExactly(named);
  const [item, next] = assets
    .filter((one) => !isMoneyAccount(one) && one.status !== 'written_off' && saysHalf(named, one.name))
    .sort((one, other) => heard(other.name).length - heard(one.name).length);
  if (!item || (next && heard(next.name).length === heard(item.name).length)) return null;
  const written = actions.map(({ payload }) => payload.quantity_change);
  const counts = amountsFor(text, [item], undefined).filter((one) => !written.includes(one));
  // «Продали вазу за 6500»
  const [count = isSold && says(numeralsToDigits(text), FOR_PRICE) ? 1 : 0, ...more] = counts;
  if (count === 0 || more.length > 0) return null;
  const direction = isSold ? 'issued' : 'received';
  return {
    hint: hintFor(`${count} «${item.name}»`),
    action: movement(direction, count, item, placesOf(direction, item, {}, told)),
  };
}

/** Of «Свете и Никите по 3000» nobody may be forgotten, and whoever is named beside a new task may get another one. */
function personLeftOut(written: string, isNewTask: boolean, { text, people = [] }: Told): string | undefined {
  if (written.includes('assignee_ids')) return undefined;
  const named = isNewTask ? peopleGiven(withoutTeller(text), people) : peopleInRow(text, people);
  return named.find((person) => !peopleNamed(written, people, '').includes(person));
}

const HAPPENED = russian`\<[а-яё]{3,20}л[аи]?\>`;

/** Where an action names the item that it changes. */
const CHANGED: Record<string, string> = { [MOVE]: 'asset_id', UPDATE_ASSET_DRAFT: 'id', PAY_DEBT: 'debt_asset_id' };

/** «Сергей забрал пылесос и стремянку» */
function itemLeftOut(actions: readonly ProposedAction[], { text, assets }: Told): string | undefined {
  const moved = actions.flatMap(({ type, payload }) => payload[CHANGED[type]] ?? []);
  const isGoods = (item: Asset) => !isMoneyAccount(item) && item.status !== 'written_off';
  const names = assets
    .filter((item) => moved.includes(item.id))
    .map(({ name }) => name)
    .join(' ');
  const isMoved = assets.some((item) => moved.includes(item.id) && isGoods(item));
  // «Купила какао, 4 кило» as the end of a task alone, «продали пальто за 2700» as money alone
  const isCounted = !isMoved && says(text, HAPPENED) && amountsIn(text).length === 1;
  const isCorrected = actions.some(({ type }) => type === 'UPDATE_INVENTORY_EVENT_DRAFT');
  if ((!isMoved && !isCounted) || isCorrected) return undefined;
  const isMovedToo = (name: string) => assets.some((item) => item.name === name && moved.includes(item.id));
  const counted = partsOf(
    text,
    assets.filter(isGoods).map(({ name }) => name),
  ).find((part) => part.names.length > 0 && amountsIn(part.words).length > 0 && !part.names.some(isMovedToo));
  // «40 евровинтов и 10 эксцентриков»
  if (isMoved && counted) return counted.names[0];
  const heard = listenExactly(text);
  const isSaid = ({ name }: Asset) => heard(name).length > 0 && heard(name).length === listenExactly(name)(name).length;
  return assets.find((item) => isGoods(item) && !moved.includes(item.id) && !saysAll(names, item.name) && isSaid(item))
    ?.name;
}
