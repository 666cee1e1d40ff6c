import { useEffect } from 'react';
import { useAuth } from '../../../core/auth/authContext.ts';
import { useLoader } from '../../../core/live/useLoader.ts';
import { isConversationThere, openOrCreateDirectChat, revealChatInbox } from '../../data/conversations.ts';
import { conversationOf } from '../../thread/state/conversations.ts';

/** The conversation with a person. One that is known opens at once; the backend may still name another. */
export function useDirectConversation(personId: string, knownId: string | undefined) {
  const opened = useLoader<string>({
    key: `direct-chat:${personId}`,
    // Asked again after the other side has deleted the chat, the backend would make a new one.
    read: async (known) => known ?? openOrCreateDirectChat(personId),
  });
  const conversationId = opened.data ?? knownId;
  const isDeleted = useIsDeleted(conversationId);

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

/** Either of the two may delete the chat for both, also while the other has it open. */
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
