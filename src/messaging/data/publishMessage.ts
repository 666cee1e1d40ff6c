import { listConversationMembers } from '../../core/chatKeys/keyRows.ts';
import { emit } from '../../core/events/windowEvents.ts';
import { broadcastToChannel, broadcastToConversation, inboxChannelName } from './channels.ts';
import type { ChatMessageRow } from './messageTypes.ts';

interface InboxPing {
  conversationId: string;
  authorId: string;
  kind: 'direct' | 'team';
}

/** Tells open threads and chat lists of a stored message. Returns at once, and no failure reaches the caller. */
export function publishStoredMessage(row: ChatMessageRow, event: 'msg' | 'msg_edit'): void {
  // Only the id: a removed member hears the channel until the token is renewed, but can't read the row.
  void broadcastToConversation(row.conversation_id, event, { id: row.id });
  // A ping counts as an unread message, which an edit is not.
  if (event === 'msg') void pingConversationMembers(row.conversation_id, row.workspace_id, row.author_id);
  emit('doroz-chat-live', { conversationId: row.conversation_id, message: row });
}

/** The author is pinged too, for the lists on the author's other devices. */
async function pingConversationMembers(conversationId: string, workspaceId: string | null, authorId: string) {
  const members = await listConversationMembers(conversationId).catch(() => []);
  await pingInboxes(members, { conversationId, authorId, kind: workspaceId ? 'team' : 'direct' });
}

async function pingInboxes(userIds: string[], ping: InboxPing): Promise<void> {
  await Promise.all(userIds.map((id) => broadcastToChannel(inboxChannelName(id), 'ping', ping)));
}
