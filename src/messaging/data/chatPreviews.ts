import { supabase } from '../../core/backend/client.ts';
import { peekConversationKey } from '../../core/chatKeys/resolveKey.ts';
import { tx } from '../../core/i18n/translate.ts';
import { groupBy } from '../../core/records/groupBy.ts';
import type { ChatSummary } from './chatLists.ts';
import { decodeMessages } from './messageDecode.ts';
import { messagePreviewLine, rowPreviewLine } from './messagePreview.ts';
import { BASE_MESSAGE_COLUMNS, type ChatMessageRow } from './messageTypes.ts';

const PREVIEW_COLUMNS = `${BASE_MESSAGE_COLUMNS},ephemeral_media_kind,ephemeral_consumed_at`;
const READS_AT_ONCE = 6;

/** Adds the line of each chat's newest message. Never fails: a chat that can't be read stays as it is. */
export async function attachChatPreviews<Chat extends ChatSummary>(chats: Chat[], viewerId: string): Promise<Chat[]> {
  if (chats.length === 0) return chats;
  const newest = await loadNewestRows(chats.map((chat) => chat.conversationId));
  return Promise.all(
    chats.map(async (chat) => {
      const row = newest.get(chat.conversationId);
      if (row === undefined) return chat;
      const line = rowPreviewLine(row, viewerId) ?? (row && (await decryptPreview(row, viewerId)));
      return { ...chat, preview: line ?? chat.preview ?? tx('Сообщение'), previewAt: chat.updatedAt };
    }),
  );
}

/** Null for an empty conversation, nothing for one that could not be read. */
async function loadNewestRows(conversationIds: string[]): Promise<Map<string, ChatMessageRow | null>> {
  const newest = new Map<string, ChatMessageRow | null>();
  const batchSize = Math.min(200, Math.max(40, 4 * conversationIds.length));
  const batch = await readRows(conversationIds, batchSize);
  if (!batch) return newest;
  for (const [id, [row]] of groupBy(batch, (message) => message.conversation_id)) newest.set(id, row);

  // Busy chats push quiet ones out of a full batch; one that is not full holds all there is.
  const quiet = conversationIds.filter((id) => !newest.has(id));
  const readAlone = async (id: string) => {
    const rows = batch.length < batchSize ? [] : await readRows([id], 1);
    if (rows) newest.set(id, rows[0] ?? null);
  };
  while (quiet.length > 0) await Promise.all(quiet.splice(0, READS_AT_ONCE).map(readAlone));
  return newest;
}

async function readRows(conversationIds: string[], limit: number): Promise<ChatMessageRow[] | null> {
  const read = (columns: string) =>
    supabase
      .from('team_chat_messages')
      .select(columns)
      .in('conversation_id', conversationIds)
      .neq('nonce', 'deleted')
      .order('created_at', { ascending: false })
      .limit(limit)
      .overrideTypes<ChatMessageRow[], { merge: false }>();
  const { data, error } = await read(`${PREVIEW_COLUMNS},notify_preview`);
  return error?.message.includes('notify_preview') ? (await read(PREVIEW_COLUMNS)).data : data;
}

/** No key is loaded or made for the sake of a preview. */
async function decryptPreview(row: ChatMessageRow, viewerId: string): Promise<string | null> {
  const key = peekConversationKey(row.conversation_id);
  return key && messagePreviewLine((await decodeMessages(key, [row]))[0], viewerId);
}
