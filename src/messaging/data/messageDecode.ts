/*
 * Turns stored rows into the messages a chat shows. Burned and deleted rows are settled from their
 * columns, then the body is tried as plain JSON, and only if that fails is it decrypted. Both ways
 * of reading end in withBody, which merges row and body, or in a placeholder.
 */
import { decryptJson } from '../../core/chatKeys/primitives.ts';
import { tx } from '../../core/i18n/translate.ts';
import { parseMessageBody, parseReactions } from './messageBody.ts';
import { ENCRYPTED_PLACEHOLDER, isEmptyMessagePayload, preferRowReactions } from './messageRules.ts';
import type { ChatMessage, ChatMessageBody, ChatMessageRow } from './messageTypes.ts';

/** Never fails: a row that can't be read becomes a placeholder, so that it doesn't hide its page. */
export function decodeMessages(key: CryptoKey | null, rows: readonly ChatMessageRow[]): Promise<ChatMessage[]> {
  // The plain reading comes first, so a null key harms only the rows that need one. Promise.all
  // keeps the order of the rows.
  return Promise.all(rows.map((row) => decodePlainMessage(row) ?? decodeEncryptedMessage(key, row)));
}

/** Null for a row that needs the conversation's key, or is unreadable. */
export function decodePlainMessage(row: ChatMessageRow): ChatMessage | null {
  // Burned is tested before deleted, so a row that is both keeps its burned label. The body is not
  // read in either case.
  if (row.nonce === 'burned' || row.ephemeral_consumed_at) {
    return { ...withoutBody(row, burnedMediaLabel(row.ephemeral_media_kind)), edited: false, ephemeralConsumed: true };
  }
  if (row.deleted_at || row.nonce === 'deleted') return { ...withoutBody(row, ''), edited: false, deleted: true };
  const body = readPlainBody(row);
  return body && withBody(row, body);
}

/** A text that begins with "{" is no base64, so it counts as plain whatever the nonce says. */
export function readPlainBody(row: Pick<ChatMessageRow, 'ciphertext' | 'created_at'>): ChatMessageBody | null {
  return parseMessageBody(row.ciphertext, row.created_at);
}

export function burnedMediaLabel(kind: string | null | undefined): string {
  if (kind === 'video_note') return tx('Кружок сгорел');
  return tx(kind === 'video' ? 'Видео сгорело' : 'Фото сгорело');
}

async function decodeEncryptedMessage(key: CryptoKey | null, row: ChatMessageRow): Promise<ChatMessage> {
  // A missing key and a failed decryption both end as null, which parseMessageBody passes on and
  // which becomes the placeholder.
  const opened = key && (await decryptJson(key, row.ciphertext, row.nonce).catch(() => null));
  const body = parseMessageBody(opened, row.created_at);
  return body ? withBody(row, body) : placeholder(row);
}

function withBody(row: ChatMessageRow, { unavailable, ...body }: ChatMessageBody): ChatMessage {
  // isEmptyMessagePayload is true for a body marked unavailable, whatever else it holds. Calls and
  // invitations are therefore checked first, or a marked one would lose its line.
  if (!body.callEvent && !body.hockeyInvite && isEmptyMessagePayload({ ...body, unavailable })) {
    return { ...placeholder(row), unavailable: true };
  }
  const reactions = preferRowReactions(parseReactions(row.reactions), body.reactions);
  // Later spreads win: body fields cover the row's, and the chosen reactions cover both.
  return { ...row, ...body, reactions, edited: Boolean(row.edited_at) };
}

function placeholder(row: ChatMessageRow): ChatMessage {
  return { ...withoutBody(row, tx(ENCRYPTED_PLACEHOLDER)), edited: Boolean(row.edited_at), decryptError: true };
}

function withoutBody(row: ChatMessageRow, text: string): ChatMessage {
  return { ...row, text, attachments: [], reactions: parseReactions(row.reactions) };
}
