/*
 * Turns a proposed action into the text card shown in its message. The type picks the formatter,
 * and the trimmed id decides between a card still being saved and one that links to the stored
 * record. The deadline written into a task card can be read back from its details.
 */
import {
  type EntityCard,
  formatEntityCard,
  formatOperationCard,
  withOpenLink,
} from '../../../core/records/cardText.ts';
import { trimText } from '../../../core/text/normalizeText.ts';
import type { ActionPayload, ProposedAction } from '../orchestrator/requestTypes.ts';

/** The card that an action leaves in its message; null for types without one. The id is empty while nothing is saved. */
export function formatActionCard({
  type,
  payload,
  id,
}: Pick<ProposedAction, 'type' | 'payload' | 'id'>): string | null {
  const savedId = trimText(id);
  switch (type) {
    case 'CREATE_TASK_DRAFT':
      return formatEntityCard({
        kind: 'task',
        title: trimText(payload.title) || 'Новая задача',
        meta: taskMeta(payload),
        pending: !savedId,
        id: savedId,
      });
    case 'CREATE_MEMORY_DRAFT':
      return formatEntityCard({
        kind: 'memory',
        title: trimText(payload.title || payload.note || payload.description) || 'заметка',
        pending: !savedId,
        id: savedId,
      });
    case 'CREATE_INVENTORY_EVENT_DRAFT':
      return withOpenLink(movementCard(payload), 'event', savedId);
    default:
      return null;
  }
}

/**
 * 'high' with 2026-03-05 gives 'high · до 2026-03-05'; 'normal' without a date gives an empty
 * string. The date has to stay last, because `dueOfCard` looks for it at the end.
 */
function taskMeta({ priority, due_date }: ActionPayload): string {
  const importance = priority && priority !== 'normal' ? trimText(priority) : '';
  return [importance, due_date ? `до ${trimText(due_date)}` : ''].filter(Boolean).join(' · ');
}

/** The deadline that the card of a new task was written with. */
export const dueOfCard = ({ meta }: EntityCard): string | undefined => meta.match(/(?:^| )до (\d{4}-\S+)$/)?.[1];

function movementCard(payload: ActionPayload): string {
  // A missing quantity becomes NaN here and is shown as 0. The sign is not set here: an issue of 2
  // is passed on as 2 and appears as −2 on the card.
  const quantity = Number(payload.quantity_change);
  return formatOperationCard({
    eventType: trimText(payload.event_type),
    quantity: Number.isFinite(quantity) ? quantity : 0,
    unit: trimText(payload.unit),
    assetName: trimText(payload.asset_name),
    source: trimText(payload.source_location),
    target: trimText(payload.target_location),
    note: trimText(payload.note),
  });
}
