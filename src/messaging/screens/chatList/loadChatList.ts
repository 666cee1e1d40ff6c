import {
  type ChatState,
  type ChatSummary,
  type DirectChatSummary,
  loadDirectChatList,
  loadTeamChatList,
  type TeamChatSummary,
} from '../../data/chatLists.ts';
import { keepPreviews, mergeChatList } from '../../data/mergeChatList.ts';

export interface ChatLists {
  direct: DirectChatSummary[];
  team: TeamChatSummary[];
  /** "device" is the copy of the last visit; "direct only" an answer in which the team chats failed. */
  source: 'device' | 'direct only' | 'server';
}

export const NO_CHATS: ChatLists = { direct: [], team: [], source: 'device' };

/** Fails with the direct chats; without the team chats it is "direct only". */
export async function loadChatList(userId: string, spaceIds: string[]): Promise<ChatLists> {
  const [direct, team] = await Promise.all([
    loadDirectChatList(userId),
    loadTeamChatList(spaceIds, userId).catch(() => null),
  ]);
  return { direct, team: team ?? [], source: team ? 'server' : 'direct only' };
}

/** When only the team chats failed, those that are shown stay. */
export function mergeChatLists(shown = NO_CHATS, fresh: ChatLists): ChatLists {
  return {
    ...fresh,
    direct: mergeChatList(shown.direct, fresh.direct),
    team: fresh.source === 'server' ? keepPreviews(shown.team, fresh.team) : shown.team,
  };
}

/** What was read of these chats alone: those that are missing have been deleted. */
export function withChatStates(lists: ChatLists, ids: readonly string[], states: Map<string, ChatState>): ChatLists {
  const isThere = ({ conversationId: id }: ChatSummary) => states.has(id) || !ids.includes(id);
  const { direct, team, source } = patchChats(lists, (chat) => {
    const state = states.get(chat.conversationId);
    // A message that came meanwhile is counted already.
    return state !== undefined && state.updatedAt >= chat.updatedAt && state;
  });
  return { direct: direct.filter(isThere), team: team.filter(isThere), source };
}

export const allChats = ({ direct, team }: ChatLists): ChatSummary[] => [...direct, ...team];

/** Changes direct and team chats alike. */
export function patchChats(lists: ChatLists, patch: (chat: ChatSummary) => Partial<ChatSummary> | false): ChatLists {
  const apply = <Chat extends ChatSummary>(chat: Chat): Chat => ({ ...chat, ...patch(chat) });
  return { ...lists, direct: lists.direct.map(apply), team: lists.team.map(apply) };
}
