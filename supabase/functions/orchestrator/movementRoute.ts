import { inventoryToolName } from '../../../src/assistant/engine/actions/toolName.ts';
import type { ActionPayload } from '../../../src/assistant/engine/orchestrator/requestTypes.ts';
import { trimText } from '../../../src/core/text/normalizeText.ts';
import { fillRouteFromSection, resolveEventRoute } from '../../../src/core/warehouse/eventRoute.ts';
import type { Stock } from './records.ts';

/** A proposed movement with the places that follow from its item: the shelf of goods, the account of money. */
export function withRoute(movement: ActionPayload, { assets, sections }: Stock): ActionPayload {
  if (!inventoryToolName(movement).startsWith('money.')) return fillRouteFromSection(movement, assets, sections);

  const account = trimText(assets.find(({ id }) => id === movement.asset_id)?.name ?? movement.asset_name);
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
