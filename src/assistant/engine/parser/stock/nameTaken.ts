import { nameStems } from '../../../../core/text/matchNames.ts';
import { countedUnit } from '../../../../core/text/unitWords.ts';
import { findAssets } from '../../../../core/warehouse/findAssets.ts';
import { isStockItem } from '../../../../core/warehouse/stockItems.ts';
import type { Asset } from '../../../../core/warehouse/warehouseTypes.ts';
import { ask, type IntentResult } from '../intentTypes.ts';

/**
 * A second card of one name on one shelf would leave every later order ambiguous. Null when the name is free there: on
 * another shelf, or beside goods that were written off.
 */
export function nameTakenReply(
  name: string,
  sectionId: string | null | undefined,
  assets: readonly Asset[],
): IntentResult | null {
  const wanted = nameStems(name);
  const taken = findAssets(assets.filter(isStockItem), name).find(
    (card) =>
      (!sectionId || card.section_id === sectionId) && card.status !== 'written_off' && nameStems(card.name) === wanted,
  );
  return taken
    ? ask(
        `Позиция «${taken.name}» уже есть. Если товар пришёл, скажите, например: «пришло 5 ${countedUnit(5, taken.unit || 'шт')} ${taken.name} на склад».`,
      )
    : null;
}
