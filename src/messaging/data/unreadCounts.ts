import { supabase } from '../../core/backend/client.ts';

/** Unread messages in the user's newest direct chats and in the chats of the given spaces. */
export async function countTotalUnread(userId: string, workspaceIds: readonly string[]): Promise<number> {
  if (!userId) return 0;
  const { data } = await supabase.rpc('count_total_unread', { p_workspace_ids: [...workspaceIds] }).throwOnError();
  return data;
}

/** Messages of others after the user's read mark, for each of the conversations. */
export async function loadUnreadCounts(
  userId: string,
  conversationIds: readonly string[],
): Promise<Map<string, number>> {
  const ids = conversationIds.filter(Boolean);
  if (!userId || ids.length === 0) return new Map();
  const { data } = await supabase.rpc('count_unread', { p_conversation_ids: ids }).throwOnError();
  return new Map(Object.entries(data as Record<string, number>));
}
