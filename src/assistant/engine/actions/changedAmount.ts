import { formatQuantity } from '../../../core/text/formatQuantity.ts';
import { normalizeUnit } from '../../../core/warehouse/stockVocabulary.ts';
import type { ActionPayload } from '../orchestrator/requestTypes.ts';

const amountText = ({ quantity_change, unit }: ActionPayload): string =>
  `${formatQuantity(quantity_change)} ${normalizeUnit(String(unit ?? ''), Number(quantity_change))}`;

/** What a correction makes of a movement's amount: «900 → 5 500 ₽». */
export function changedAmount(before: ActionPayload, after: ActionPayload): string {
  const [old, next] = [amountText(before), amountText(after)];
  if (old === next) return next;
  const isSameUnit = normalizeUnit(String(before.unit)) === normalizeUnit(String(after.unit));
  return `${isSameUnit ? formatQuantity(before.quantity_change) : old} → ${next}`;
}
