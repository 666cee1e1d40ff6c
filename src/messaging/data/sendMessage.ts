import { supabase } from '../../core/backend/client.ts';
import { CHAT_SEND_TIMEOUT_MS, OFFLINE_SEND_ERROR, withAbortingTimeout } from '../../core/backend/withTimeout.ts';
import { isBrowserOffline } from '../../core/offline/connectivity.ts';
import { newUuid } from '../../core/records/ids.ts';
import { isVideoNoteName } from './attachmentNames.ts';
import { storeChatAttachment } from './attachments.ts';
import { ephemeralColumns } from './ephemeralMedia.ts';
import { loadMessageRow } from './history.ts';
import { encodeMessageBody } from './messageEncode.ts';
import type { ChatAttachment, ChatMessageRow, MessageExtras } from './messageTypes.ts';
import { isMissingMessageColumnError } from './olderBackend.ts';
import { publishStoredMessage } from './publishMessage.ts';

export const CHAT_FILE_SEND_MIN_TIMEOUT_MS = 45_000;
const SLOWEST_BYTES_PER_SECOND = 16_384;
const LONGEST_TIMER_MS = 2_147_483_647;
const UNIQUE_VIOLATION = '23505';

export interface SendMessageInput extends MessageExtras {
  /** A send that failed may have been stored all the same. Repeated with the same id, it is stored once. */
  id?: string;
  conversationId: string;
  /** None in a direct chat. */
  workspaceId?: string | null;
  authorId: string;
  authorName: string;
  text: string;
  files?: readonly File[];
}

/**
 * Gives the row as the backend stored it, with the backend's time: the device's clock would misplace it. Null for one that
 * was stored at an earlier attempt and that its author can't read any more, since the chat was cleared after it.
 */
export async function sendConversationMessage(input: SendMessageInput): Promise<ChatMessageRow | null> {
  if (isBrowserOffline()) throw new Error(OFFLINE_SEND_ERROR);
  return withAbortingTimeout((signal) => storeConversationMessage(input, signal), sendTimeLimit(input.files ?? []));
}

export function sendTimeLimit(files: readonly { size: number }[]): number {
  if (files.length === 0) return CHAT_SEND_TIMEOUT_MS;
  const bytes = files.reduce((sum, { size }) => sum + size, 0);
  return Math.min(LONGEST_TIMER_MS, Math.max(CHAT_FILE_SEND_MIN_TIMEOUT_MS, (bytes / SLOWEST_BYTES_PER_SECOND) * 1000));
}

async function storeConversationMessage(input: SendMessageInput, signal: AbortSignal): Promise<ChatMessageRow | null> {
  const attachments: ChatAttachment[] = [];
  for (const file of input.files ?? []) attachments.push(await storeChatAttachment(file, input));
  const isVideoNote = input.isVideoNote || attachments.some(({ name }) => isVideoNoteName(name));
  const body = { ...input, attachments, isVideoNote };
  const columns = {
    id: input.id ?? newUuid(),
    conversation_id: input.conversationId,
    workspace_id: input.workspaceId || null,
    author_id: input.authorId,
    author_name: input.authorName,
    ...encodeMessageBody(body),
    ...ephemeralColumns(body),
  };
  const row = await insertMessageRow(columns, signal);
  if (row) publishStoredMessage(row, 'msg');
  return row;
}

async function insertMessageRow(
  row: Omit<ChatMessageRow, 'created_at'>,
  signal: AbortSignal,
): Promise<ChatMessageRow | null> {
  const insert = (columns: typeof row) =>
    supabase.from('team_chat_messages').insert(columns).select().abortSignal(signal).single();
  let answer = await insert(row);
  // Not for a photo that is meant to burn: without its columns it would stay for good.
  if (answer.error && !row.ephemeral_mode && isMissingMessageColumnError(answer.error.message)) {
    const { notify_preview: _, ...baseColumns } = row;
    answer = await insert(baseColumns);
  }
  if (answer.error?.code === UNIQUE_VIOLATION) return loadMessageRow(row.conversation_id, row.id);
  if (!answer.data) throw new Error(answer.error?.message || 'Не удалось отправить');
  return answer.data;
}
