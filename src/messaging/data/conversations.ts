import { supabase } from '../../core/backend/client.ts';
import { clearConversationKeyCache } from '../../core/chatKeys/resolveKey.ts';
import { unlessFeatureMissing } from './olderBackend.ts';

/** The one group chat of a shared space, made when it is missing. */
export async function ensureTeamGroupConversation(workspaceId: string): Promise<string> {
  const { data, error } = await supabase.rpc('ensure_team_group_conversation', { p_workspace_id: workspaceId });
  if (!data) throw new Error(error?.message || 'Не удалось открыть чат команды');
  return data;
}

export async function openOrCreateDirectChat(otherId: string): Promise<string> {
  const { data, error } = await supabase.rpc('open_or_create_direct_chat', { p_other: otherId });
  if (!data) throw new Error(error?.message || 'Не удалось открыть личный чат');
  return data;
}

/** Also takes a direct chat off the user's list, until `revealChatInbox` or the next message brings it back. */
export async function clearHistoryForMe(conversationId: string): Promise<void> {
  await supabase.rpc('clear_chat_history_for_me', { p_conversation_id: conversationId }).throwOnError();
}

export async function revealChatInbox(conversationId: string): Promise<void> {
  await unlessFeatureMissing(supabase.rpc('reveal_chat_inbox', { p_conversation_id: conversationId }));
}

export async function loadHiddenInboxIds(userId: string): Promise<Set<string>> {
  const hidden = await unlessFeatureMissing(
    supabase.from('chat_conversation_clears').select('conversation_id').eq('user_id', userId).eq('inbox_hidden', true),
  );
  return new Set(hidden?.map((clear) => clear.conversation_id));
}

/** False once somebody has deleted it. */
export async function isConversationThere(conversationId: string): Promise<boolean> {
  const { data } = await supabase.from('team_conversations').select('id').eq('id', conversationId).throwOnError();
  return data.length > 0;
}

/** For both people, and for good. */
export async function deleteDirectConversation(conversationId: string): Promise<void> {
  await supabase.rpc('delete_direct_conversation', { p_conversation_id: conversationId }).throwOnError();
  clearConversationKeyCache(conversationId);
}
