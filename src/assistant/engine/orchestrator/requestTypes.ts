import type { FileAttachment } from '../../../core/files/fileAttachment.ts';
import type { Confidence } from '../../../core/records/actionLabels.ts';

/** One action that the service, the offline parser or a local shortcut proposes. */
export interface ProposedAction {
  type: string;
  /** Fields by type; names that begin with "_" are marks of the client and are never stored. */
  payload: ActionPayload;
  confidence?: Confidence;
  /** Waits for the user, whatever its type says: it was put together, guessed or doubted. */
  shown_first?: boolean;
  /** Tells the reader only: `needsConfirmation` decides. */
  requires_human_confirmation?: boolean;
  /** A UUID once the action is stored; "tmp-…" until then. */
  id?: string;
  status?: ActionStatus;
  result?: ActionRecord | null;
  /** The user's text that led to the action. */
  message?: string;
  workspace_id?: string | null;
  created_at?: string;
}

export type ActionRecord = Record<string, unknown>;
export type ActionPayload = Record<string, unknown>;
export type ActionStatus = 'pending' | 'confirmed' | 'rejected' | 'done' | 'failed';

export interface HistoryEntry {
  role: string;
  content: string;
}

/** A file as a message carries it; for the model, pictures and audio stand in `url` as data. */
export interface RequestAttachment extends FileAttachment {
  dataUrl?: string;
}

/** What the assistant's service is asked. A `request_id` makes the request outlive reloads and lost connections. */
export interface OrchestratorRequest {
  request_id?: string;
  user_message_id?: string;
  original_message?: string;
  original_attachments?: RequestAttachment[];
  message?: string;
  history?: HistoryEntry[];
  attachments?: RequestAttachment[];
  workspace_id?: string | null;
  workspace_type?: string;
  /** "discuss" talks only and proposes no changes. */
  action_mode?: 'create' | 'discuss';
  context_type?: 'main' | 'card';
  context?: { entity_type: string; entity_id: string; entity_title: string; entity_context: string };
  ai_private?: boolean;
  /** The device makes stock of an attached list itself, whichever page gets the answer. The service ignores it. */
  imports_lists?: boolean;
  force_mode?: 'action';
  /** «Завтра» is the day after this one, however late the request arrives. */
  said_at?: string;
  client_timezone?: string;
  /** Units of the books' currency for a rouble: only the device knows the rates. */
  book_rate?: number;
  client_capabilities?: readonly string[];
}

export interface OrchestratorResponse {
  user_message?: string;
  proposed_actions?: ProposedAction[];
  /** What this answer had no room for: it comes with «дальше», also to another page. */
  waiting_actions?: ProposedAction[];
  /** How many actions wait for «дальше» by now. */
  waits?: number;
  mode?: string;
  /** Present when the service stored the assistant's message itself. */
  server_message_id?: string;
  correlation_id?: string;
  /** Alone in the answer: the request was accepted and its answer follows in `doroz_requests`. */
  request_id?: string;
}
