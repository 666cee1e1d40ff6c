import type { Confidence } from '../../../core/records/actionLabels.ts';
import { trimText } from '../../../core/text/normalizeText.ts';
import type {
  ActionPayload,
  ActionRecord,
  ActionStatus,
  ProposedAction,
  RequestAttachment,
} from '../orchestrator/requestTypes.ts';

/** An action as the chat keeps it: a row of `pending_actions`, or one made on the device and not stored yet. */
export interface PendingAction extends ProposedAction {
  id: string;
  status: ActionStatus;
  result: ActionRecord | null;
  message: string;
  confidence: Confidence;
  message_id?: string | null;
  user_id?: string;
}

/** One message of the assistant's thread. */
export interface AssistantMessage {
  id: string;
  role: 'user' | 'assistant';
  content: string;
  mode: string | null;
  proposed_actions: PendingAction[] | null;
  attachments: RequestAttachment[] | null;
  /** The thread lives in the user's personal workspace, whatever workspace its actions change. */
  workspace_id: string;
  user_id?: string;
  entity_type?: string | null;
  entity_id?: string | null;
  created_at: string;
  /** The user's message that the service answered with this one. */
  answers?: string | null;
  /** What an answer found nothing under, while it asks for another name. */
  word_not_found?: string | null;
}

const STATUSES: readonly string[] = ['pending', 'confirmed', 'rejected', 'done', 'failed'];
const CONFIDENCES: readonly string[] = ['VERIFIED', 'HIGH', 'MEDIUM', 'LOW', 'SPECULATIVE'];

/**
 * A proposal as the model or the backend wrote it; what is missing or malformed gets its default, and what names no
 * type is no action.
 */
function readPendingAction(value: unknown): PendingAction | null {
  const row = recordOf(value);
  const type = trimText(row?.type);
  if (!row || !type) return null;
  return {
    ...row,
    id: trimText(row.id),
    type,
    payload: recordOf(row.payload) ?? {},
    status: oneOf<ActionStatus>(row.status, STATUSES, 'pending'),
    result: recordOf(row.result),
    message: trimText(row.message),
    confidence: oneOf<Confidence>(row.confidence, CONFIDENCES, 'MEDIUM'),
  };
}

export function readPendingActions(value: unknown): PendingAction[] {
  return Array.isArray(value) ? value.map(readPendingAction).filter((action) => action !== null) : [];
}

/** A row of `chat_messages`; null for what has no id. */
export function readAssistantMessage(value: unknown): AssistantMessage | null {
  const row = recordOf(value);
  if (!row || !trimText(row.id)) return null;
  return {
    ...row,
    id: trimText(row.id),
    role: row.role === 'user' ? 'user' : 'assistant',
    content: typeof row.content === 'string' ? row.content : '',
    mode: typeof row.mode === 'string' ? row.mode : null,
    proposed_actions: Array.isArray(row.proposed_actions) ? readPendingActions(row.proposed_actions) : null,
    attachments: Array.isArray(row.attachments)
      ? row.attachments.filter((file): file is RequestAttachment => recordOf(file) !== null)
      : null,
    workspace_id: trimText(row.workspace_id),
    created_at: trimText(row.created_at),
  };
}

function recordOf(value: unknown): ActionPayload | null {
  return value !== null && typeof value === 'object' && !Array.isArray(value) ? (value as ActionPayload) : null;
}

function oneOf<Code extends string>(value: unknown, codes: readonly string[], fallback: Code): Code {
  return typeof value === 'string' && codes.includes(value) ? (value as Code) : fallback;
}
