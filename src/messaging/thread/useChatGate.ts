import { useMemo } from 'react';
import type { ChatMessage } from '../data/messageTypes.ts';
import { directChatRequestGate } from '../data/requestGate.ts';
import type { ThreadStore } from './state/threadStore.ts';
import { useChatRequest } from './useThreadDetails.ts';

export type ChatGate = ReturnType<typeof useChatGate>;

/** What the user may write while an invitation to a direct chat waits, or after it was declined. */
export function useChatGate(thread: ThreadStore, messages: ChatMessage[], isDirect: boolean, active: boolean) {
  const { request, isDeclined, forgetRequest } = useChatRequest(thread, isDirect, active);
  const ownMessages = useMemo(
    () => messages.filter((message) => message.author_id === thread.userId && !message.deleted).length,
    [messages, thread],
  );
  const gate = directChatRequestGate(thread.userId, request, ownMessages);
  return {
    ...gate,
    request,
    isDeclined,
    forgetRequest,
    canWrite: !gate.lockComposer && !isDeclined,
    /** The one message of an invitation can still be put right. */
    canEdit: !gate.inbound && !isDeclined,
  };
}
