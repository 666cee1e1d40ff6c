import { isMoneyAccount } from '../../../../core/money/ledger.ts';
import { trimText } from '../../../../core/text/normalizeText.ts';
import { says } from '../../../../core/text/russianPattern.ts';
import { findAssets } from '../../../../core/warehouse/findAssets.ts';
import type { Asset } from '../../../../core/warehouse/warehouseTypes.ts';
import type { ProposedAction } from '../../orchestrator/requestTypes.ts';
import { needsConfirmation } from '../confirmation.ts';
import type { Doubt } from './doubt.ts';
import { countsIn, saysOne, saysSeveral, WHOLE } from './howMany.ts';
import { amountsFor } from './spokenAmounts.ts';
import { RETURNED } from './spokenMovement.ts';

/** «Один перфоратор сгорел» and «спиши всё, что осталось» as movements without their number, or with a word for it. */
export function withAmountSaid(action: ProposedAction, text: string, assets: readonly Asset[]): ProposedAction {
  const { asset_id, asset_name, quantity_change } = action.payload;
  if (action.type !== 'CREATE_INVENTORY_EVENT_DRAFT' || Number(quantity_change) > 0) return action;
  const [card, ...like] = asset_id
    ? assets.filter(({ id }) => id === asset_id)
    : findAssets(assets, trimText(asset_name));
  if (!card || like.length > 0) return action;
  const amounts = isMoneyAccount(card) ? amountsFor(text, [card], undefined) : countsIn(text, card, { text, assets });
  const [amount = saysOne(text, card) ? 1 : 0, ...others] = says(text, WHOLE) ? [Number(card.quantity)] : amounts;
  return amount > 0 && others.length === 0
    ? { ...action, payload: { ...action.payload, quantity_change: amount } }
    : action;
}

/**
 * «Вера взяла пакеты» is hardly one of them, unless there is only one, as of «Ключи Климовых»; and «лотки сдали» are all
 * that there are only if somebody says so.
 */
export function uncounted(action: ProposedAction, card: Asset, text: string): Doubt | null {
  const { event_type, quantity_change: given } = action.payload;
  const isOnly = Number(card.quantity) <= 1 && (event_type !== 'received' || says(text, RETURNED));
  const isOne = given === 1 && !isOnly && !needsConfirmation(action) && saysSeveral(text, card);
  const isAll =
    Number(given) > 1 && given === Number(card.quantity) && event_type !== 'transferred' && !says(text, WHOLE);
  return isOne || isAll ? notSaid(Number(given), 'quantity_change') : null;
}

export const notSaid = (given: number, field: string) => ({
  ask: 'Какое количество записать?',
  hint: `${field}: числа ${given} человек не называл`,
});
