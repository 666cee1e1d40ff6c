import { trimText } from '../../../core/text/normalizeText.ts';
import { checkEventRoute } from '../../../core/warehouse/eventRoute.ts';
import type { InventoryEvent } from '../../../core/warehouse/warehouseTypes.ts';
import type { ActionPayload, ProposedAction } from '../orchestrator/requestTypes.ts';
import { isStockInfoRequest } from '../requests/stockInfoRequest.ts';
import { inventoryDraftFromText } from '../requests/textExtractors.ts';
import { eventEditFromText, isEventEditRequest, pickEventToEdit } from './eventEdit.ts';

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

type DraftAction = { type: string; payload: InventoryEventDraft };

const create = (payload: InventoryEventDraft): DraftAction => ({ type: 'CREATE_INVENTORY_EVENT_DRAFT', payload });
const update = (payload: InventoryEventDraft): DraftAction => ({ type: 'UPDATE_INVENTORY_EVENT_DRAFT', payload });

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

/** The one movement that the text itself makes or corrects; an empty list when it does neither. */
export function draftEventActionsFromText(text: string, movements: readonly InventoryEvent[] = []): ProposedAction[] {
  const draft = isStockInfoRequest(text) ? null : draftFromText(text, movements);
  return draft ? [{ ...draft, confidence: 'HIGH', requires_human_confirmation: true }] : [];
}

function draftFromText(text: string, movements: readonly InventoryEvent[]): DraftAction | null {
  if (isEventEditRequest(text)) {
    const event = pickEventToEdit(movements, text);
    return event && update({ id: event.id, ...eventEditFromText(text) });
  }
  const told = inventoryDraftFromText(text);
  return told && create({ ...told });
}
