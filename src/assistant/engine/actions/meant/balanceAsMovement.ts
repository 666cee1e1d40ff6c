/*
 * Decides whether a call that sets an account's balance really tells of money that came or went. A
 * balance that the words present as counted stays as it is. Otherwise `changeOf` works out a
 * direction and an amount from the message and the account's present quantity, and that movement
 * passes through `moneyAsMeant` before it replaces the call. Where neither can be told, the call
 * goes back as a guess with a hint.
 */
import { isDebt } from '../../../../core/money/ledger.ts';
import { says } from '../../../../core/text/russianPattern.ts';
import type { Asset } from '../../../../core/warehouse/warehouseTypes.ts';
import type { ActionPayload, ProposedAction } from '../../orchestrator/requestTypes.ts';
import { guessed, isDoubt, type Outcome } from './doubt.ts';
import type { KnownRecords } from './knownRecords.ts';
import { moneyAsMeant } from './moneyAsMeant.ts';
import { type Known, leavesAccount } from './moneyCalls.ts';
import { saidMore } from './moreOfTheSame.ts';
import { amountsIn } from './spokenAmounts.ts';
import { spokenMoney } from './spokenMoney.ts';
import { isCounted, isRecounted, MOVE, saidDirections, withoutBalances } from './spokenMovement.ts';
import { MORE, PAID, raisesDebt, wasSpent } from './whoPays.ts';

export const TOTAL_OR_MOVEMENT =
  'quantity — это сколько есть всего. Если столько пришло или ушло, запиши движение, CREATE_INVENTORY_EVENT_DRAFT';

/** «Из кассы 800 на цветы» as a new balance */
export function balanceAsMovement(
  action: ProposedAction,
  account: Asset,
  balance: number,
  stock: KnownRecords,
): Outcome {
  const { text } = stock;
  const isMoved = [PAID, MORE].some((word) => says(text, word)) || raisesDebt(text) || saidDirections(text).length > 0;
  // The balance must be among the numbers said: one that was only worked out from them doesn't
  // count as a total.
  const isTotal = isCounted(text) && !isMoved && amountsIn(text).includes(balance);
  if (isRecounted(text) ? !says(text, PAID) : isTotal) return [action];
  const payload = changeOf(account, balance, stock);
  if (!payload) return [guessed(action, TOTAL_OR_MOVEMENT)];
  const money = moneyAsMeant({ ...action, type: MOVE, payload }, stock);
  return isDoubt(money) ? money : [money];
}

/** «Из кассы 800 на цветы» as a new balance, with the 800 taken off or in its place, and «отдали 11, должны ещё 20» as 20. */
function changeOf(account: Asset, balance: number, known: Known): ActionPayload | null {
  const { text, people } = known;
  const change = balance - Number(account.quantity);
  const said = amountsIn(withoutBalances(text));
  // With 5000 in the account, a balance of 4200 differs by -800: if 800 was said, that is the
  // amount, and the sign gives the direction.
  const isChange = change !== 0 && said.includes(Math.abs(change));
  // «Касса, выручка 4200»
  const spent = leavesAccount(spokenMoney(known), account) ?? wasSpent(text, people);
  const hasGrown = raisesDebt(text) || (!says(text, PAID) && saidMore(text) !== null);
  // A debt that grows is received and one that is paid is issued; with neither said, the direction
  // stays undefined and no movement is made.
  const told = isDebt(account) ? !hasGrown && (says(text, PAID) || undefined) : spent;
  const isOut = isChange ? change < 0 : told;
  // Two or more other numbers, none equal to the balance, leave no amount.
  const [amount] = isChange ? [Math.abs(change)] : said.filter((one) => one === balance || said.length === 1);
  if (isOut === undefined || !amount) return null;
  return { event_type: isOut ? 'issued' : 'received', quantity_change: amount, asset_id: account.id };
}
