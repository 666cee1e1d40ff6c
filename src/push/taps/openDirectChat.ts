/*
 * Finds the other person of a direct chat from the id in a notification and opens the chat with
 * them. An ordinary notice gives a conversation id, and an invitation may give a request id, which
 * takes a further lookup. Each lookup receives a `stillWanted` check and asks it after its waits,
 * just before opening, so that a slow answer doesn't pull back a user who has gone elsewhere.
 * Their boolean result tells the entry function whether a chat was opened.
 */
import { supabase } from '../../core/backend/client.ts';
import { sessionUserId } from '../../core/backend/session.ts';
import { withTimeout } from '../../core/backend/withTimeout.ts';
import { emit, onWindowEvent } from '../../core/events/windowEvents.ts';
import { openDirectChat, updateDirectPeer } from '../../core/navigation/openChat.ts';
import type { PushPayload } from '../../core/navigation/pushPayload.ts';
import { navigate } from '../../core/navigation/views.ts';
import { personDisplayName } from '../../core/people/names.ts';
import { loadPeople } from '../../messaging/data/chatLists.ts';
import { findPeerId } from '../../messaging/data/findPeerId.ts';

const OPEN_LIMIT_MS = 8000;

type StillWanted = () => boolean;

/** Shows the list of chats at once, and the chat when it is found, unless the user has moved on by then. */
export async function openDirectChatFromTap({ type, entity_type, entity_id }: PushPayload): Promise<void> {
  navigate('direct_chat');
  if (entity_id) {
    const isInvitation = type === 'chat_invite' || entity_type === 'chat_invite';
    const open = isInvitation ? openDirectChatFromRequest : openDirectChatFromConversation;
    let isWanted = true;
    // Attached after the navigation above, which would otherwise count as the user moving on.
    const stopWatching = onWindowEvent('navigate', () => {
      isWanted = false;
    });
    try {
      const opening = open(entity_id, () => isWanted);
      const isOpen = await withTimeout(opening, OPEN_LIMIT_MS, 'Не удалось открыть чат. Повторите переход.');
      // Only a lookup that found nothing for a user who is still waiting goes on to the refresh
      // below.
      if (isOpen || !isWanted) return;
    } finally {
      // A timeout doesn't stop the lookup itself. Clearing the flag keeps a late result from
      // opening the chat after the tap has failed.
      isWanted = false;
      stopWatching();
    }
  }
  navigate('direct_chat');
  emit('direct-chats-changed');
}

async function openDirectChatFromConversation(conversationId: string, stillWanted: StillWanted): Promise<boolean> {
  const userId = await sessionUserId();
  if (!userId) return false;
  const peerId = await findPeerId(conversationId, userId);
  if (!peerId || !stillWanted()) return false;

  // The chat opens under a placeholder name without waiting for the person; the name and picture
  // follow when they are loaded.
  openDirectChat(peerId, personDisplayName(null), undefined, conversationId);
  void loadPeople([peerId]).then(([{ name, avatarUrl }]) => updateDirectPeer({ userId: peerId, name, avatarUrl }));
  return true;
}

/** The notice of an invitation names the request, or already its conversation. */
async function openDirectChatFromRequest(requestId: string, stillWanted: StillWanted): Promise<boolean> {
  // The id is tried as a conversation first, and as a request only if that opens nothing.
  if (await openDirectChatFromConversation(requestId, stillWanted)) return true;
  const { data: request } = await supabase
    .from('direct_chat_requests')
    .select('from_id, to_id, conversation_id')
    .eq('id', requestId)
    .maybeSingle();
  if (!request || !stillWanted()) return false;
  const conversationId = request.conversation_id ?? undefined;
  if (conversationId && (await openDirectChatFromConversation(conversationId, stillWanted))) return true;

  const userId = await sessionUserId();
  if (!userId) return false;
  // The peer is whichever side of the request isn't the signed-in user: if `from_id` is ours, it
  // is `to_id`.
  const peerId = request.from_id === userId ? request.to_id : request.from_id;
  const [{ name, avatarUrl }] = await loadPeople([peerId]);
  // Loading the person was one more wait, so the user may have left since the last check.
  if (!stillWanted()) return false;
  openDirectChat(peerId, name, avatarUrl, conversationId);
  return true;
}
