import { isDebt, isMoneyAccount } from '../../../../core/money/ledger.ts';
import { nameStems } from '../../../../core/text/matchNames.ts';
import { trimText } from '../../../../core/text/normalizeText.ts';
import { russian, says } from '../../../../core/text/russianPattern.ts';
import type { Asset } from '../../../../core/warehouse/warehouseTypes.ts';
import type { ProposedAction } from '../../orchestrator/requestTypes.ts';

const PAID = russian`\<(?:за|о|вы|у)плати|\<погаси`;

/** Money that goes from one account to another is a transfer, and what goes to a debt pays it off. */
export function moneyAsMeant(action: ProposedAction, assets: readonly Asset[], text: string): ProposedAction {
  const { type, payload } = action;
  const accounts = assets.filter(isMoneyAccount);
  const byId = (id: unknown) => accounts.find((account) => account.id === id);
  const called = (place: unknown) => {
    const stems = nameStems(trimText(place));
    return stems ? accounts.find(({ name }) => nameStems(name) === stems) : undefined;
  };
  const isTransfer = type === 'TRANSFER_MONEY';
  const isBetweenAccounts = type === 'CREATE_INVENTORY_EVENT_DRAFT' && byId(payload.asset_id);
  if (!isTransfer && !isBetweenAccounts) return action;

  // «Заплатили мельнице 5000 из кассы», sent as a receipt of the debt, would raise it.
  const raised = isBetweenAccounts && isDebt(isBetweenAccounts) && payload.event_type === 'received';
  const paidDebt = raised && says(text, PAID) ? isBetweenAccounts : undefined;
  const said = ` ${nameStems(text)} `;
  const payer = paidDebt && accounts.find((one) => !isDebt(one) && said.includes(` ${nameStems(one.name)} `));
  const from = isTransfer ? byId(payload.from_asset_id) : (payer ?? called(payload.source_location));
  const to = isTransfer ? byId(payload.to_asset_id) : (paidDebt ?? called(payload.target_location));
  if (!from || !to || from === to || isDebt(from)) {
    return paidDebt ? { ...action, payload: { ...payload, _to_confirm: true } } : action;
  }
  const { quantity_change, unit } = payload;
  const amount = { quantity_change, ...(unit !== undefined && { unit }) };
  if (isDebt(to)) {
    return { ...action, type: 'PAY_DEBT', payload: { ...amount, debt_asset_id: to.id, cash_asset_id: from.id } };
  }
  if (isTransfer) return action;
  return { ...action, type: 'TRANSFER_MONEY', payload: { ...amount, from_asset_id: from.id, to_asset_id: to.id } };
}
