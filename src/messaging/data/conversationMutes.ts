import { supabase } from '../../core/backend/client.ts';
import { sessionUserId } from '../../core/backend/session.ts';

const mutes = () => supabase.from('conversation_notification_mutes');

/** Whether the signed-in person gets no notices of a conversation; when nobody can tell, they come. */
export async function isConversationMuted(conversationId: string): Promise<boolean> {
  const { data } = await mutes().select('conversation_id').eq('conversation_id', conversationId).limit(1);
  return Boolean(data?.length);
}

/** Fails when the backend doesn't store it, so that no switch shows what is not so. */
export async function setConversationMuted(conversationId: string, muted: boolean): Promise<void> {
  const userId = await sessionUserId();
  if (!userId) return;
  const mute = { user_id: userId, conversation_id: conversationId };
  const { error } = await (muted ? mutes().upsert(mute) : mutes().delete().match(mute));
  if (error) throw error;
}
