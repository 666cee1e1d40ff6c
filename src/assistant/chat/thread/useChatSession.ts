import { useLayoutEffect, useState, useSyncExternalStore } from 'react';
import { type ChatSession, type ChatSurroundings, createChatSession } from '../chatSession.ts';
import type { ChatState, ChatStateStore } from '../chatState.ts';

/** The screen's one session, kept current: a send that began before the member's rights arrived sees them afterwards. */
export function useChatSession(surroundings: ChatSurroundings): ChatSession {
  const [session] = useState(() => createChatSession(surroundings));
  useLayoutEffect(() => {
    Object.assign(session, surroundings);
  });
  return session;
}

/** One field at a time, so that typing does not draw the feed again. */
export function useChatState<Field extends keyof ChatState>(chat: ChatStateStore, field: Field): ChatState[Field] {
  return useSyncExternalStore(chat.subscribe, () => chat.getState()[field]);
}
