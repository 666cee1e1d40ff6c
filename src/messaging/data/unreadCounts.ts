import { supabase } from '../../core/backend/client.ts';
import { groupBy } from '../../core/records/groupBy.ts';

const DIRECT_LIST_LIMIT = 50;
/** Shared by all conversations of one count. */
const UNREAD_SCAN_LIMIT = 500;

/** Unread messages in the person's newest direct chats and in the chats of the given spaces. */
export async function countTotalUnread(userId: string, workspaceIds: readonly string[]): Promise<number> {
  const chats = () => supabase.from('team_conversations').select('id');
  const [direct, team] = await Promise.all([
    chats().eq('kind', 'direct').order('updated_at', { ascending: false }).limit(DIRECT_LIST_LIMIT).throwOnError(),
    chats()
      .eq('kind', 'team')
      .in('workspace_id', [...workspaceIds])
      .throwOnError(),
  ]);
  const ids = [...direct.data, ...team.data].map(({ id }) => id);
  const counts = await loadUnreadCounts(userId, ids);
  return [...counts.values()].reduce((sum, count) => sum + count, 0);
}

export async function loadUnreadCounts(userId: string, conversationIds: string[]): Promise<Map<string, number>> {
  if (conversationIds.length === 0) return new Map();
  const [reads, messages] = await Promise.all([
    supabase
      .from('conversation_reads')
      .select('conversation_id,last_read_at')
      .eq('user_id', userId)
      .in('conversation_id', conversationIds)
      .throwOnError(),
    supabase
      .from('team_chat_messages')
      .select('conversation_id,created_at,author_id')
      .in('conversation_id', conversationIds)
      .neq('author_id', userId)
      .order('created_at', { ascending: false })
      .limit(UNREAD_SCAN_LIMIT)
      .throwOnError(),
  ]);
  const readAt = new Map(reads.data.map((read) => [read.conversation_id, read.last_read_at]));
  const written = groupBy(messages.data, (message) => message.conversation_id);
  return new Map(
    conversationIds.map((id) => [id, countUnreadFromOthers(userId, readAt.get(id), written.get(id) ?? [])]),
  );
}

interface WrittenMessage {
  author_id: string | null;
  created_at: string;
}

/** Without a readable time nothing was read yet. */
export function countUnreadFromOthers(
  userId: string,
  readAt: string | null | undefined,
  messages: readonly WrittenMessage[],
): number {
  const read = Date.parse(readAt ?? '') || 0;
  return messages.filter(
    ({ author_id, created_at }) => author_id && author_id !== userId && Date.parse(created_at) > read,
  ).length;
}
