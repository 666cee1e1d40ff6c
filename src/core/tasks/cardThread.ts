import { supabase } from '../backend/client.ts';
import type { FileAttachment } from '../files/fileAttachment.ts';
import { translateSentence } from '../i18n/sentences.ts';
import { newUuid } from '../records/ids.ts';
import { currentTime } from '../time/currentTime.ts';

/** Whose assistant conversation about which card. */
export interface CardThreadKey {
  userId: string | null | undefined;
  workspaceId: string | null | undefined;
  entityType: string;
  entityId: string;
}

export interface CardChatMessage {
  role: string;
  content: string;
  attachments: FileAttachment[] | null;
  created_at: string;
}

const NEWEST_MAX = 80;

/** Without what the page alone needs, such as a picture's data. */
export const cleanAttachments = (attachments: readonly FileAttachment[] | null | undefined): FileAttachment[] =>
  (attachments ?? []).map(({ url, name, type, size, text }) => ({ url, name, type, size, text }));

/** A failed line is lost quietly: the work that it tells of stands. Sent again under its id, it takes its own place. */
export async function insertCardChatMessage(
  message: CardThreadKey & {
    id?: string;
    role: 'user' | 'assistant';
    content: string;
    attachments?: FileAttachment[] | null;
  },
): Promise<void> {
  if (!message.userId || !message.workspaceId) return;
  const { id = newUuid(), role, content, workspaceId, userId, entityType, entityId } = message;
  const fields = { content, attachments: cleanAttachments(message.attachments) };
  const place = { workspace_id: workspaceId, user_id: userId, entity_type: entityType, entity_id: entityId };
  const { data } = await supabase
    .from('chat_messages')
    .upsert({ id, role, ...fields, ...place }, { ignoreDuplicates: true })
    .select('id');
  if (data?.length === 0) await supabase.from('chat_messages').update(fields).eq('id', id);
}

/** The newest messages of a card's conversation, in order of time. */
export async function loadCardChatThread(thread: CardThreadKey): Promise<CardChatMessage[]> {
  if (!thread.userId || !thread.workspaceId) return [];
  const { data } = await supabase
    .from('chat_messages')
    .select('role,content,attachments,created_at')
    .eq('user_id', thread.userId)
    .eq('workspace_id', thread.workspaceId)
    .eq('entity_type', thread.entityType)
    .eq('entity_id', thread.entityId)
    .order('created_at', { ascending: false })
    .limit(NEWEST_MAX);
  return (data ?? []).reverse().map((row) => ({
    role: row.role || 'assistant',
    // What the backend tells of the task is stored in Russian.
    content: row.role === 'user' ? (row.content ?? '') : translateSentence(row.content ?? ''),
    attachments: Array.isArray(row.attachments) && row.attachments.length > 0 ? row.attachments : null,
    created_at: row.created_at ?? currentTime().toISOString(),
  }));
}
