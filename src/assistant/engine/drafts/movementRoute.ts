/*
 * Completes the route of a proposed movement from its item. Goods get their places from the
 * sections, while for money the account itself is passed on as the known place, together with
 * whatever places were given. The input is not changed; a movement with its route is returned.
 */
import { isMoneyAccount } from '../../../core/money/ledger.ts';
import { trimText } from '../../../core/text/normalizeText.ts';
import { fillRouteFromSection, resolveEventRoute } from '../../../core/warehouse/eventRoute.ts';
import type { Asset, AssetSection } from '../../../core/warehouse/warehouseTypes.ts';
import { inventoryToolName } from '../actions/inventoryToolName.ts';
import type { ActionPayload } from '../orchestrator/requestTypes.ts';

export interface Places {
  assets: readonly Asset[];
  sections: readonly AssetSection[];
}

/** A proposed movement with the places that follow from its item: the shelf of goods, the account of money. */
export function withKnownRoute(movement: ActionPayload, { assets, sections }: Places): ActionPayload {
  const item = assets.find(({ id }) => id === movement.asset_id);
  // With no card to look at, the tool that the movement would go to tells money from goods.
  const isMoney = item ? isMoneyAccount(item) : inventoryToolName(movement).startsWith('money.');
  if (!isMoney) return fillRouteFromSection(movement, assets, sections);

  const account = trimText(item?.name ?? movement.asset_name);
  const type = trimText(movement.event_type);
  const recipient = type === 'received' ? '' : movement.asset_kind === 'debt' ? 'погашение' : 'расход';
  const { source, target } = resolveEventRoute(
    type,
    account,
    trimText(movement.source_location),
    trimText(movement.target_location) || recipient,
  );
  return { ...movement, source_location: source, target_location: target };
}
