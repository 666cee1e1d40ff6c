import { isMoneyUnit } from '../../../core/money/currencies.ts';
import { trimText } from '../../../core/text/normalizeText.ts';
import { kindFromWords } from '../../../core/warehouse/kindFromWords.ts';
import type { ItemKind } from '../../../core/warehouse/warehouseTypes.ts';
import { oneOf } from '../orchestrator/fieldSchema.ts';
import type { ActionPayload } from '../orchestrator/requestTypes.ts';
import { firstText } from './firstText.ts';

export const ASSET_KIND = oneOf(['cash', 'debt'], 'только для денег');

/** The categories that tell an account and a debt from goods. */
export const MONEY_CATEGORIES = { cash: 'Касса', debt: 'Обязательство' };

/** Whether an action concerns a debt, a money account or neither. Models may leave `asset_kind` out. */
export function moneyAssetKind(payload: ActionPayload): 'debt' | 'cash' | null {
  if (payload.asset_kind === 'debt' || payload.asset_kind === 'cash') return payload.asset_kind;
  const category = trimText(payload.category).toLowerCase();
  const known = (['cash', 'debt'] as const).find((kind) => MONEY_CATEGORIES[kind].toLowerCase() === category);
  if (known) return known;
  // «Долг Петровичу» without a unit is no goods either.
  if (trimText(payload.unit) && !isMoneyUnit(payload.unit)) return null;
  const name = firstText(payload, 'asset_name', 'name_match', 'current_name', 'name');
  const kind = kindFromWords({ name, category, unit: trimText(payload.unit) });
  return kind === 'goods' ? null : kind === 'debt' ? 'debt' : 'cash';
}

/** The kind of an item that an action creates. */
export const newItemKind = (payload: ActionPayload): ItemKind =>
  (({ debt: 'debt', cash: 'account', goods: 'goods' }) as const)[moneyAssetKind(payload) ?? 'goods'];
