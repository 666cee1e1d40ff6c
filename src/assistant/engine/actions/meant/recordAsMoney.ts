/*
 * Decides whether a proposed new record or task really tells of money moving on an account that
 * exists, and if so turns the draft into such a movement. The tests run from the cheapest
 * misreading to the dearest: goods that were taken for an account, a price that another call
 * already moves, then the amount, and last its direction and account. The result is a list of
 * actions, which may be empty, or a question with a hint when no single account can be told. The
 * helpers keep no state and read the same message afresh.
 */
import { isDebt } from '../../../../core/money/ledger.ts';
import { trimText } from '../../../../core/text/normalizeText.ts';
import { numeralsToDigits } from '../../../../core/text/numerals.ts';
import { russian, says } from '../../../../core/text/russianPattern.ts';
import { kindFromWords } from '../../../../core/warehouse/kindFromWords.ts';
import type { Asset } from '../../../../core/warehouse/warehouseTypes.ts';
import { isTaskCreationRequest } from '../../../../reports/requests/taskRequest.ts';
import type { ProposedAction } from '../../orchestrator/requestTypes.ts';
import { unitOfAmount } from '../../parser/stock/units.ts';
import { moneyAssetKind } from '../moneyAssetKind.ts';
import { accountsOf, isPaidFrom } from './accountPlaces.ts';
import { isOwedTo } from './debtPaid.ts';
import { guessed, type Outcome } from './doubt.ts';
import { listenTo } from './heard.ts';
import type { Known } from './moneyCalls.ts';
import { SPEAKS_OF_CARD } from './newCards.ts';
import { INFINITIVE } from './sameWork.ts';
import { amountsIn } from './spokenAmounts.ts';
import { accountMeant, spokenMoney, sumOf } from './spokenMoney.ts';
import { MOVE, saidDirections } from './spokenMovement.ts';
import { sumsSaid } from './spokenSums.ts';
import { hasBorrowed, owes, PAID, wasPaid } from './whoPays.ts';

/**
 * «Взносы 12 тысяч пришли на счёт клуба» as a new account, «запиши аптека 780 с карты» as a task without any work: the
 * money of an account that is there has moved.
 */
export function recordAsMoney(action: ProposedAction, known: Known, proposed: readonly ProposedAction[]): Outcome {
  const { name, title, quantity } = action.payload;
  // This comes first because a counted thing has a quantity too, and the tests below would take
  // that number for a sum of money.
  if (countsThings(action, known.text)) return [asGoods(action)];
  // «Льда купили на 900» as 900 kilograms of it
  const isNewItem = action.type === 'CREATE_ASSET_DRAFT' && moneyAssetKind(action.payload) === null;
  const money = spokenMoney(known);
  const isSum = isNewItem && sumOf(money, quantity) !== undefined;
  const isAccount = isSum || (Boolean(quantity) && isNewAccount(action, known.text));
  const [price] = isNewItem && isOnlyPaidFor(action, known.text) ? money.sums : [];
  // An empty list drops the draft: another call already moves one of the sums, and a second
  // movement would count it twice.
  if (price && proposed.some(({ payload }) => sumOf(money, payload.quantity_change))) return [];
  // The price stands for the whole message only when this is the sole proposal. Beside others, a
  // draft whose own quantity is no sum stays as it came.
  const paid = proposed.length === 1 ? price?.amount : undefined;
  // A quantity that is no number gives NaN here, which is falsy, so no change is looked for.
  const amount = isAccount ? Number(quantity) : (paid ?? sumOfTask(action, known.text));
  const accounts = accountsOf(known.assets);
  const change = amount && accounts.length > 0 ? changeTold(amount, Boolean(title), known) : null;
  const hint = 'это не новая запись, а движение денег';
  // «Мы должны 5000 лаборатории» makes a debt.
  const isNewDebt = moneyAssetKind(action.payload) === 'debt' && !says(known.text, PAID);
  // Without a direction the draft is kept, and marked as a guess only if its quantity could have
  // been a movement on an account that exists.
  if (!change) return [isAccount && accounts.length > 0 && !isNewDebt ? guessed(action, `${hint}, ${MOVE}`) : action];
  const { event_type, account } = change;
  // A string in place of an account is the question to put to the user.
  if (typeof account === 'string') return { ask: account, hint: `${hint}, ${MOVE}` };
  // The payload is built anew, so the draft's own fields don't leak into the movement. The amount
  // carries no sign of its own: event_type tells the direction.
  const payload = { event_type, quantity_change: amount, asset_id: account.id, note: title ?? name };
  return [guessed({ ...action, type: MOVE, payload }, `${hint}: ${event_type}, ${account.id} «${account.name}»`)];
}

/** «Заведи лампочки, 20 штук» as an account that holds 20. */
const countsThings = ({ type, payload }: ProposedAction, text: string): boolean =>
  type === 'CREATE_ASSET_DRAFT' &&
  moneyAssetKind(payload) !== null &&
  kindFromWords({ name: trimText(payload.name) }) === 'goods' &&
  unitOfAmount(numeralsToDigits(text), Number(payload.quantity)) !== null;

function asGoods(action: ProposedAction): ProposedAction {
  // Both fields are left out of a copy, and the proposed action itself stays unchanged.
  const { asset_kind: _, category: __, ...goods } = action.payload;
  return { ...action, payload: goods };
}

const PAID_FOR = russian`\<за (?<goods>[а-яё]{3,20}(?: [а-яё]{2,20}){0,3})`;

/** «За новый замок отдали 1800» tells of money: goods to keep are counted, or have come. */
const isOnlyPaidFor = ({ payload: { name, quantity } }: ProposedAction, text: string): boolean =>
  listenTo(text.match(PAID_FOR)?.groups?.goods ?? '')(trimText(name)).length > 0 &&
  !amountsIn(text).includes(Number(quantity)) &&
  !saidDirections(text).includes('received') &&
  !says(text, SPEAKS_OF_CARD);

const ASKS_FOR_ACCOUNT = russian`\<(?:заве(?:д|ст)|созда|откр(?:ой|ыл)|нов(?:ый|ая|ое|ые|ую)\>)`;

const isNewAccount = ({ type, payload }: ProposedAction, text: string): boolean =>
  type === 'CREATE_ASSET_DRAFT' && moneyAssetKind(payload) !== null && !says(text, ASKS_FOR_ACCOUNT);

/** The one sum of a task that names nothing to do and no day. */
function sumOfTask({ type, payload }: ProposedAction, text: string): number | undefined {
  const isWork = payload.due_date || says(payload.title, INFINITIVE) || isTaskCreationRequest(text);
  if (type !== 'CREATE_TASK_DRAFT' || isWork) return undefined;
  // With two sums nobody can tell which one moved, so only a single one counts: «аптека 780 с
  // карты» gives 780.
  const sums = sumsSaid(text);
  return sums.length === 1 ? sums[0] : undefined;
}

/** What the words say has grown or shrunk; null where they tell of no money that moved. */
function changeTold(
  amount: number,
  isTask: boolean,
  known: Known,
): { event_type: string; account: Asset | string } | null {
  const { text, assets, people } = known;
  // Debts are settled before accounts are looked at: a new loan makes the debt grow, hence
  // 'received'. With no matching debt, or several, nothing is guessed.
  if (hasBorrowed(text) || owes(text)) {
    const [debt, ...others] = assets.filter((item) => isDebt(item) && isOwedTo(item, text));
    return debt && others.length === 0 ? { event_type: 'received', account: debt } : null;
  }
  const money = spokenMoney(known);
  const isPlaced = money.from.length + money.to.length > 0;
  // «Такси 450 наличкой»
  const isPaid = isTask && money.named.some((account) => isPaidFrom(text, account));
  // A named source or target outweighs the verbs, and a source wins if both are named. Otherwise a
  // false from wasPaid stands, while an unpaid task must become undefined, not false, or it would
  // pass for income.
  const leaves = isPlaced ? money.from.length > 0 : (wasPaid(text, people) ?? (isPaid || undefined));
  if (leaves === undefined) return null;
  return { event_type: leaves ? 'issued' : 'received', account: accountMeant(money, { amount }, assets, !leaves) };
}
