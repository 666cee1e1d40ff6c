import { supabase } from '../../core/backend/client.ts';
import { personDisplayName } from '../../core/people/names.ts';
import { fetchProfileNameRows } from '../../core/people/profileRows.ts';
import { distinctIds } from '../../core/records/ids.ts';
import { loadHiddenInboxIds } from './conversations.ts';
import { loadUnreadCounts } from './unreadCounts.ts';

export const DIRECT_LIST_LIMIT = 50;

export interface ChatSummary {
  conversationId: string;
  updatedAt: string;
  unreadCount: number;
  /** Set by `attachChatPreviews`. */
  preview?: string;
  /** The `updatedAt` for which the preview was read. */
  previewAt?: string;
}

export interface DirectChatSummary extends ChatSummary {
  otherId: string;
  name: string;
  avatarUrl: string | null;
}

export interface TeamChatSummary extends ChatSummary {
  workspaceId: string;
}

export interface SpacePerson {
  id: string;
  name: string;
  avatarUrl: string | null;
}

/** Newest first. The backend keeps one conversation for two people, and gives the user only those of the user. */
export async function loadDirectChatList(userId: string): Promise<DirectChatSummary[]> {
  const { data: chats } = await supabase
    .from('team_conversations')
    .select('id,member_lo,member_hi,updated_at')
    .eq('kind', 'direct')
    .order('updated_at', { ascending: false })
    .limit(DIRECT_LIST_LIMIT)
    .throwOnError();
  const otherIds = chats.map((chat) => (chat.member_lo === userId ? chat.member_hi : chat.member_lo) as string);
  const [people, unread, hidden] = await Promise.all([
    loadPeople(otherIds),
    loadUnreadCounts(userId, idsOf(chats)),
    loadHiddenInboxIds(userId),
  ]);
  return chats
    .map((chat, index) => {
      const { id: otherId, name, avatarUrl } = people[index];
      return { ...summarize(chat, unread), otherId, name, avatarUrl };
    })
    .filter(({ conversationId }) => !hidden.has(conversationId));
}

/** Newest first. A space whose chat nobody has opened yet has no entry. */
export async function loadTeamChatList(workspaceIds: readonly string[], userId: string): Promise<TeamChatSummary[]> {
  const wanted = distinctIds(workspaceIds);
  if (wanted.length === 0) return [];
  const { data: chats } = await supabase
    .from('team_conversations')
    .select('id,workspace_id,updated_at')
    .eq('kind', 'team')
    .in('workspace_id', wanted)
    .order('updated_at', { ascending: false })
    .throwOnError();
  const unread = await loadUnreadCounts(userId, idsOf(chats));
  return chats.map((chat) => ({ ...summarize(chat, unread), workspaceId: chat.workspace_id as string }));
}

/** What becomes of a chat while its people and its name stay. */
export type ChatState = Pick<ChatSummary, 'updatedAt' | 'unreadCount'>;

/** By conversation. One that is gone is missing. */
export async function loadChatStates(userId: string, ids: readonly string[]): Promise<Map<string, ChatState>> {
  const [{ data: chats }, unread] = await Promise.all([
    supabase.from('team_conversations').select('id,updated_at').in('id', ids).throwOnError(),
    loadUnreadCounts(userId, ids),
  ]);
  return new Map(chats.map((chat) => [chat.id, { updatedAt: chat.updated_at, unreadCount: unread.get(chat.id) ?? 0 }]));
}

/** The owner first, then the active members. */
export async function loadSpacePeople(workspaceId: string, ownerId: string | null): Promise<SpacePerson[]> {
  const { data: members } = await supabase
    .from('team_members')
    .select('member_id')
    .eq('workspace_id', workspaceId)
    .eq('status', 'active');
  return loadPeople(distinctIds([ownerId, ...(members ?? []).map((member) => member.member_id)]));
}

/** In the order of the ids; somebody whose profile can't be read is «Участник». */
export async function loadPeople(ids: string[]): Promise<SpacePerson[]> {
  const profiles = new Map((await fetchProfileNameRows(ids, ['avatar_url'])).map((profile) => [profile.id, profile]));
  return ids.map((id) => ({
    id,
    name: personDisplayName(profiles.get(id)),
    avatarUrl: (profiles.get(id)?.avatar_url as string | null | undefined) || null,
  }));
}

const idsOf = (chats: { id: string }[]): string[] => chats.map(({ id }) => id);

function summarize(chat: { id: string; updated_at: string }, unread: Map<string, number>): ChatSummary {
  return { conversationId: chat.id, updatedAt: chat.updated_at, unreadCount: unread.get(chat.id) ?? 0 };
}
