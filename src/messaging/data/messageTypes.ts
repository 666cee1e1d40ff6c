import type { CallEvent } from './callEvents.ts';
import type { HockeyInvite } from './hockeyInvite.ts';

/** Who reacted, by emoji. */
export type ReactionMap = Record<string, string[]>;

/** A row of `team_chat_messages`. An older backend lacks the optional columns. */
export interface ChatMessageRow {
  id: string;
  conversation_id: string;
  workspace_id: string | null;
  author_id: string;
  author_name: string;
  /** The body as JSON. Only rows of older clients hold it encrypted. */
  ciphertext: string;
  /** "plain", "deleted", "burned", or the initialisation vector of an encrypted body. */
  nonce: string;
  /** The server's own text: a `Date` would lose the microseconds by which history is ordered and paged. */
  created_at: string;
  edited_at?: string | null;
  deleted_at?: string | null;
  /** "timed" or "view_once". */
  ephemeral_mode?: string | null;
  ephemeral_ttl_seconds?: number | null;
  /** "image", "video" or "video_note". */
  ephemeral_media_kind?: string | null;
  ephemeral_opened_at?: string | null;
  ephemeral_opened_by?: string | null;
  ephemeral_expires_at?: string | null;
  ephemeral_consumed_at?: string | null;
  /** Unchecked until the row is decoded. */
  reactions?: unknown;
  notify_preview?: string | null;
  call_event_id?: string | null;
}

export interface ChatAttachment {
  name: string;
  type: string;
  size: number;
  /** In the bucket of attachments, or an external address. */
  path: string;
  /** "plain" or empty, or the initialisation vector of an encrypted file. */
  nonce: string;
  /** Of a photo, in pixels. Older clients don't tell it. */
  width?: number;
  height?: number;
}

export interface ReplyReference {
  id: string;
  authorName: string;
  text: string;
  isVideo?: boolean;
}

/** An author who blocks sharing is `hidden`, and nothing leads back to the message. */
export interface ForwardOrigin {
  authorName: string;
  originalId?: string;
  hidden?: boolean;
}

/** What a sender may add to the text and the files. */
export interface MessageExtras {
  /** The movement whose card this message is. */
  opEventId?: string;
  replyTo?: ReplyReference;
  forwardFrom?: ForwardOrigin;
  reactions?: ReactionMap;
  /** How long timed media stays visible once it is opened. */
  timerSec?: number;
  viewOnce?: boolean;
  /** Carried through for other clients. */
  burnAt?: unknown;
  isVideoNote?: boolean;
  videoDurationSec?: number;
}

export interface MessageContent {
  text: string;
  attachments: ChatAttachment[];
}

export interface ChatMessageBody extends MessageContent, MessageExtras {
  callEvent?: CallEvent;
  hockeyInvite?: HockeyInvite;
  unavailable?: boolean;
}

export interface ChatMessage extends Omit<ChatMessageRow, 'reactions'>, ChatMessageBody {
  edited?: boolean;
  deleted?: boolean;
  ephemeralConsumed?: boolean;
  decryptError?: boolean;
}

/** What every backend has. */
export const BASE_MESSAGE_COLUMNS = 'id,conversation_id,workspace_id,author_id,author_name,ciphertext,nonce,created_at';
