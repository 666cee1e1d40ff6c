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
  fire('open-direct-chat', { userId, name, avatarUrl, conversationId });
}

/** Name and picture of the open chat's partner, once they are known. */
export function updateDirectPeer(peer: Pick<DirectChatPeer, 'userId' | 'name' | 'avatarUrl'>): void {
  fire('direct-peer-details', peer);
}

/** Back to the list of chats. */
export function closeDirectChat(): void {
  fire('close-direct-chat');
}

/** Without a workspace the frame takes the first shared one. */
export function openTeamChat(workspaceId?: string): void {
  fire('open-team-chat', { workspaceId });
}

function fire(event: string, detail?: unknown): void {
  window.dispatchEvent(new CustomEvent(event, { detail }));
}
