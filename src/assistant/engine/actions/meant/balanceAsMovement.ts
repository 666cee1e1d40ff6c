import { isDebt } from '../../../../core/money/ledger.ts';
import { says } from '../../../../core/text/russianPattern.ts';
import type { Asset } from '../../../../core/warehouse/warehouseTypes.ts';
import type { ActionPayload, ProposedAction } from '../../orchestrator/requestTypes.ts';
import { guessed, isDoubt, type Outcome } from './doubt.ts';
import type { KnownRecords } from './knownRecords.ts';
import { moneyAsMeant } from './moneyAsMeant.ts';
import { type Known, leavesAccount } from './moneyCalls.ts';
import { amountsIn } from './spokenAmounts.ts';
import { spokenMoney } from './spokenMoney.ts';
import { isRecounted, MOVE, withoutBalances } from './spokenMovement.ts';
import { hasBorrowed, PAID, wasSpent } from './whoPays.ts';

export const TOTAL_OR_MOVEMENT =
  'quantity — это сколько есть всего. Если столько пришло или ушло, запиши движение, CREATE_INVENTORY_EVENT_DRAFT';

/** «Из кассы 800 на цветы» as a new balance */
export function balanceAsMovement(
  action: ProposedAction,
  account: Asset,
  balance: number,
  stock: KnownRecords,
): Outcome {
  if (isRecounted(stock.text) && !says(stock.text, PAID)) return [action];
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
  const isChange = change !== 0 && said.includes(Math.abs(change));
  // «Касса, выручка 4200»
  const spent = leavesAccount(spokenMoney(known), account) ?? wasSpent(text, people);
  const told = isDebt(account) ? !hasBorrowed(text) && (says(text, PAID) || undefined) : spent;
  const isOut = isChange ? change < 0 : told;
  const [amount] = isChange ? [Math.abs(change)] : said.filter((one) => one === balance || said.length === 1);
  if (isOut === undefined || !amount) return null;
  return { event_type: isOut ? 'issued' : 'received', quantity_change: amount, asset_id: account.id };
}
