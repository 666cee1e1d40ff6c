import { useEffect, useState } from 'react';
import { useAuth } from '../../../core/auth/authContext.ts';
import { useWindowEvents } from '../../../core/events/useWindowEvents.ts';
import { useLoader } from '../../../core/live/useLoader.ts';
import type { DirectChatPeer } from '../../../core/navigation/openChat.ts';
import { isConversationThere, openOrCreateDirectChat, revealChatInbox } from '../../data/conversations.ts';
import { conversationOf } from '../../thread/state/conversations.ts';

/**
 * The conversation with a person. One that is known opens at once; the backend may still name another. Either of the two
 * may delete it for both, also while the other has it open, and begin a new one: that takes its place once it is listed.
 */
export function useDirectConversation(
  { userId: personId, conversationId: knownId }: DirectChatPeer,
  listedId?: string,
) {
  const [opening, setOpening] = useState(0);
  const opened = useLoader<string>({
    key: `direct-chat:${personId}:${opening}`,
    // Asked again after the other side has deleted the chat, the backend would make a new one.
    read: async (known) => known ?? openOrCreateDirectChat(personId),
  });
  const { change } = opened;
  const [deletedIds, setDeletedIds] = useState<readonly string[]>([]);
  // Until the new chat has its id, nobody may write in the deleted one: the list still has it.
  const conversationId = opened.data ?? [knownId, listedId].find((id) => id && !deletedIds.includes(id));
  const isDeleted = useIsDeleted(conversationId);
  useKeptDraft(personId, conversationId, isDeleted);

  const successorId = isDeleted && listedId !== conversationId ? listedId : undefined;
  useEffect(() => {
    if (!successorId || !conversationId) return;
    setDeletedIds((ids) => [...ids, conversationId]);
    change(() => successorId);
  }, [successorId, conversationId, change]);
  useWindowEvents({
    'open-direct-chat'(request) {
      const isAnother = request.conversationId !== undefined && request.conversationId !== conversationId;
      // Only the user's own wish makes a new chat in place of the deleted one.
      if (request.userId !== personId || !(isDeleted || isAnother)) return;
      if (isDeleted && conversationId) setDeletedIds([...deletedIds, conversationId]);
      setOpening(opening + 1);
    },
  });

  // A chat that the user had removed from the list is back once it is used.
  useEffect(() => {
    if (conversationId) revealChatInbox(conversationId).catch(() => undefined);
  }, [conversationId]);

  return {
    conversationId: isDeleted ? undefined : conversationId,
    isOpening: opened.isLoading,
    isDeleted: isDeleted && opened.data !== undefined,
    trouble: opened.trouble,
    failure: opened.failure,
  };
}

function useIsDeleted(conversationId: string | undefined): boolean {
  const { user } = useAuth();
  const { data: isThere } = useLoader({
    key: conversationId ? `chat-there:${conversationId}` : null,
    read: () => isConversationThere(conversationId!),
    tables: [{ table: 'team_conversations', filter: `id=eq.${conversationId}`, event: 'DELETE' }],
  });
  const isDeleted = isThere === false;
  useEffect(() => {
    if (isDeleted && user && conversationId) void conversationOf(user.id, conversationId).thread.clear();
  }, [isDeleted, user, conversationId]);
  return isDeleted;
}

/** The deleted chat with each person. It outlives the screen, which is left for the list when a chat is gone. */
const lostChats = new Map<string, string>();

/** Whoever was writing when the chat was deleted goes on in the one that takes its place. */
function useKeptDraft(personId: string, conversationId: string | undefined, isDeleted: boolean): void {
  const { user } = useAuth();
  useEffect(() => {
    if (!user || !conversationId) return;
    const lost = lostChats.get(personId);
    if (isDeleted) lostChats.set(personId, conversationId);
    else lostChats.delete(personId);
    if (lost && lost !== conversationId) {
      const [old, next] = [lost, conversationId].map((id) => conversationOf(user.id, id).composer);
      next.continueFrom(old);
    }
  }, [user, personId, conversationId, isDeleted]);
}
