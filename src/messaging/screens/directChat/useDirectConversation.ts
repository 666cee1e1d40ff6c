import { useEffect } from 'react';
import { describeError } from '../../../core/errors/describeError.ts';
import { useLoader } from '../../../core/live/useLoader.ts';
import { openOrCreateDirectChat, revealChatInbox } from '../../data/conversations.ts';

/** The conversation with a person. One that is known opens at once; the backend may still name another. */
export function useDirectConversation(personId: string, knownId: string | undefined) {
  const opened = useLoader({ key: `direct-chat:${personId}`, read: () => openOrCreateDirectChat(personId) });
  const conversationId = opened.data ?? knownId;

  // A chat that the user had removed from the list is back once it is used.
  useEffect(() => {
    if (conversationId) revealChatInbox(conversationId).catch(() => undefined);
  }, [conversationId]);

  return {
    conversationId,
    isOpening: opened.isLoading,
    error: opened.trouble === 'failed' && describeError(opened.failure),
  };
}
