import {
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

/** Fails with the direct chats. When only the team chats fail, those that are shown stay. */
export async function loadChatList(userId: string, spaceIds: string[], shown = NO_CHATS): Promise<ChatLists> {
  const [direct, team] = await Promise.all([
    loadDirectChatList(userId),
    loadTeamChatList(spaceIds, userId).catch(() => null),
  ]);
  return {
    direct: mergeChatList(shown.direct, direct),
    team: team ? keepPreviews(shown.team, team) : shown.team,
    source: team ? 'server' : 'direct only',
  };
}

export const allChats = ({ direct, team }: ChatLists): ChatSummary[] => [...direct, ...team];

/** Changes direct and team chats alike. */
export function patchChats(lists: ChatLists, patch: (chat: ChatSummary) => Partial<ChatSummary> | false): ChatLists {
  const apply = <Chat extends ChatSummary>(chat: Chat): Chat => ({ ...chat, ...patch(chat) });
  return { ...lists, direct: lists.direct.map(apply), team: lists.team.map(apply) };
}
