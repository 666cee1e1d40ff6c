import { emit } from '../events/windowEvents.ts';

/** The partner of the direct chat that is open. */
export interface DirectChatPeer {
  userId: string;
  conversationId?: string;
  name: string;
  avatarUrl?: string | null;
}

/** The frame shows the direct chat with this person. */
export function openDirectChat(
  userId: string,
  name?: string,
  avatarUrl?: string | null,
  conversationId?: string,
): void {
  emit('open-direct-chat', { userId, name, avatarUrl, conversationId });
}

/** Name and picture of the open chat's partner, once they are known. */
export function updateDirectPeer(peer: Pick<DirectChatPeer, 'userId' | 'name' | 'avatarUrl'>): void {
  emit('direct-peer-details', peer);
}

/** Back to the list of chats. */
export function closeDirectChat(): void {
  emit('close-direct-chat');
}

/** Without a workspace the frame takes the first shared one. */
export function openTeamChat(workspaceId?: string): void {
  emit('open-team-chat', { workspaceId });
}
