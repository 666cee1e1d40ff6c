import { supabase } from '../../core/backend/client.ts';

export interface ConversationRead {
  user_id: string;
  last_read_at: string;
  last_read_message_id: string | null;
}

/** Marks the chat read up to the newest message that was seen; what arrived after it stays unread. */
export async function vudoConversationRead(conversationId: string, messageId?: string | null): Promise<void> {
  const mark = { p_conversation_id: conversationId, p_message_id: messageId ?? null };
  const { error } = await supabase.rpc('vudo_conversation_read', mark);
  if (!error) return;
  await markChatNoticesRead(conversationId);
  // Only a backend without read marks has done all it can; after any other failure the caller must try again.
  if (error.code !== 'PGRST202') throw new Error(error.message);
}

async function markChatNoticesRead(conversationId: string): Promise<void> {
  const { error } = await supabase.rpc('vudo_chat_notifications_read', { p_entity_id: conversationId });
  if (!error) return;
  await supabase
    .from('notifications')
    .update({ is_read: true })
    .eq('entity_id', conversationId)
    .eq('is_read', false)
    .in('type', ['direct_message', 'team_chat_message'])
    .throwOnError();
}

/** How far each member has read. */
export async function loadConversationReads(conversationId: string): Promise<ConversationRead[]> {
  const { data } = await supabase
    .from('conversation_reads')
    .select('user_id,last_read_at,last_read_message_id')
    .eq('conversation_id', conversationId)
    .throwOnError();
  return data;
}
