import { MONEY_NAME_REFUSAL, passesForMoney } from '../../../../core/money/ledger.ts';
import { nameStems } from '../../../../core/text/matchNames.ts';
import { findAssets } from '../../../../core/warehouse/findAssets.ts';
import type { Asset } from '../../../../core/warehouse/warehouseTypes.ts';
import { ask, type IntentResult } from '../intentTypes.ts';

/** By these words money is told from goods: three such items would count as 3 roubles. Null for any other name. */
export const moneyNameReply = (name: string): IntentResult | null =>
  passesForMoney({ name }) ? ask(MONEY_NAME_REFUSAL) : null;

/**
 * A second card of one name on one shelf would leave every later order ambiguous. Null when the name is free there: on
 * another shelf, or beside goods that were written off.
 */
export function nameTakenReply(
  name: string,
  sectionId: string | null | undefined,
  assets: readonly Asset[],
): IntentResult | null {
  const moneyName = moneyNameReply(name);
  if (moneyName) return moneyName;
  const wanted = nameStems(name);
  const taken = findAssets(assets, name).find(
    (card) =>
      (!sectionId || card.section_id === sectionId) && card.status !== 'written_off' && nameStems(card.name) === wanted,
  );
  return taken
    ? ask(`Позиция «${taken.name}» уже есть. Если товар пришёл, скажите, например: «пришло 5 дрелей на склад».`)
    : null;
}
