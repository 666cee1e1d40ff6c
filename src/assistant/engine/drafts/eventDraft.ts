import { trimText } from '../../../core/text/normalizeText.ts';
import { russian, says } from '../../../core/text/russianPattern.ts';
import { checkEventRoute } from '../../../core/warehouse/eventRoute.ts';
import type { InventoryEvent } from '../../../core/warehouse/warehouseTypes.ts';
import type { ActionPayload, ProposedAction } from '../orchestrator/requestTypes.ts';
import { isStockInfoRequest, onlyAsksOfStock } from '../requests/stockInfoRequest.ts';
import { inventoryDraftFromText, mentionsPieceCount, startsWithInstruction } from '../requests/textExtractors.ts';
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

const GENERIC_ITEM = russian`^(?:позици[а-яё]{0,4}|товар|ресурс|операци[а-яё]{0,4}|актив)$`;

/** Whether what the user's own words state replaces a vague or broken proposal. */
function proposalNeedsTextDraft(draft: ActionPayload, text: unknown): boolean {
  const name = trimText(draft.asset_name);
  return (
    isEventEditRequest(text) ||
    // The reason of a write-off may well be «нужно заменить».
    (draft.event_type !== 'written_off' && startsWithInstruction(draft.note)) ||
    (!trimText(draft.asset_id) && name.length < 2) ||
    says(name, GENERIC_ITEM) ||
    (draft.event_type === 'transferred' && !(trimText(draft.source_location) && trimText(draft.target_location)))
  );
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

/**
 * What a proposed movement finally says, after the user's own words and the movements that these may correct. Null
 * drops the proposal: nothing complete is left of it.
 */
export function reconcileEventDraft(
  payload: ActionPayload | null | undefined,
  text: string,
  movements: readonly InventoryEvent[],
): DraftAction | null {
  if (onlyAsksOfStock(text)) return null;
  const proposal = payload ?? {};
  const told = inventoryDraftFromText(text);
  const asTold = told && create({ ...told });

  const event = isEventEditRequest(text) ? pickEventToEdit(movements, text || trimText(proposal.note)) : null;
  const isOrderedBeside = event !== null && hasNothingOf(event, proposal);
  if (event && !isOrderedBeside) return update(correction(event, proposal, text));
  if (!isOrderedBeside && proposalNeedsTextDraft(proposal, text)) return asTold;
  const complete = completeEventDraft(proposal);
  return complete ? create(complete) : asTold;
}

/** «Исправь последнюю выдачу на 12 и прими 5 листов фанеры»: the receipt is an order of its own. */
const hasNothingOf = (event: InventoryEvent, { event_type, asset_id }: ActionPayload): boolean =>
  Boolean(event_type && asset_id && event.asset_id) && event_type !== event.event_type && asset_id !== event.asset_id;

/** The fields to change: those of the text, completed by those that the proposal states as data. */
function correction(event: InventoryEvent, proposal: ActionPayload, text: string): InventoryEventDraft {
  const changes: InventoryEventDraft = { id: event.id, ...eventEditFromText(text) };
  const stated = (key: string) => (startsWithInstruction(proposal[key]) ? '' : trimText(proposal[key]));
  const quantity = Number(proposal.quantity_change);
  if (stated('target_location')) changes.target_location = stated('target_location');
  if (stated('source_location')) changes.source_location = stated('source_location');
  if (stated('note') && !changes.note) changes.note = stated('note');
  if (mentionsPieceCount(text) && quantity > 0) changes.quantity_change = quantity;
  return changes;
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
