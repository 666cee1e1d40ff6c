import { trimText } from '../../../core/text/normalizeText.ts';
import { checkEventRoute } from '../../../core/warehouse/eventRoute.ts';
import type { ActionPayload } from '../orchestrator/requestTypes.ts';

/** A movement as it is proposed; the planner's own marks travel with it unchanged. */
export interface InventoryEventDraft extends ActionPayload {
  id?: string;
  event_type?: string;
  quantity_change?: number;
  asset_id?: string;
  asset_name?: string;
  source_location?: string;
  target_location?: string;
  note?: string;
}

/** The proposal as it can be written; null when something is missing. */
export function completeEventDraft(payload: ActionPayload): InventoryEventDraft | null {
  const { asset_id, asset_name, ...rest } = payload;
  const [id, name] = [trimText(asset_id), trimText(asset_name)];
  const quantity = Number(payload.quantity_change);
  const hasRoute = trimText(payload.source_location) && trimText(payload.target_location);
  const type = trimText(payload.event_type) || (hasRoute ? 'transferred' : '');
  if ((!id && name.length < 2) || !type || !Number.isFinite(quantity) || quantity <= 0) return null;

  const draft: InventoryEventDraft = {
    ...rest,
    event_type: type,
    quantity_change: quantity,
    ...(name && { asset_name: name }),
    ...(id && { asset_id: id }),
  };
  return checkEventRoute(draft) ? null : draft;
}
