/*
 * Fills in where a proposed movement comes from and goes to. Goods get their places from the
 * sections, while money goes by the name of its account.
 */
import { inventoryToolName } from '../../../src/assistant/engine/actions/inventoryToolName.ts';
import type { ActionPayload } from '../../../src/assistant/engine/orchestrator/requestTypes.ts';
import { isMoneyAccount } from '../../../src/core/money/ledger.ts';
import { trimText } from '../../../src/core/text/normalizeText.ts';
import { fillRouteFromSection, resolveEventRoute } from '../../../src/core/warehouse/eventRoute.ts';
import type { Stock } from './records.ts';

/** A proposed movement with the places that follow from its item: the shelf of goods, the account of money. */
export function withRoute(movement: ActionPayload, { assets, sections }: Stock): ActionPayload {
  const item = assets.find(({ id }) => id === movement.asset_id);
  // An item that is not in the stock, such as a new one, is judged by the tool name of its
  // movement.
  const isMoney = item ? isMoneyAccount(item) : inventoryToolName(movement).startsWith('money.');
  if (!isMoney) return fillRouteFromSection(movement, assets, sections);

  const account = trimText(item?.name ?? movement.asset_name);
  const type = trimText(movement.event_type);
  // This stands in only where no target was given: a repaid debt goes to «погашение», other
  // spending to «расход», and for received money it stays empty.
  const recipient = type === 'received' ? '' : movement.asset_kind === 'debt' ? 'погашение' : 'расход';
  const { source, target } = resolveEventRoute(
    type,
    account,
    trimText(movement.source_location),
    trimText(movement.target_location) || recipient,
  );
  return { ...movement, source_location: source, target_location: target };
}
