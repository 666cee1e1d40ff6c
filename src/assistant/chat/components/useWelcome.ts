/*
 * Decides whether an empty thread shows its greeting, combining the thread's own state with a mark
 * kept in tab storage. The first message, or a call to leave, writes the mark and hides the
 * greeting; reset removes it.
 */
import { useCallback, useEffect, useState, useSyncExternalStore } from 'react';
import { tabValues } from '../../../core/storage/storedValues.ts';
import type { AssistantThread } from '../thread/assistantThread.ts';

const CHAT_SESSION_KEY = 'doroz_chat_session';
/** Earlier versions wrote it. */
const LEGACY_SESSION_KEY = 'vezeviri_chat_session';

const hasChatted = (): boolean =>
  [CHAT_SESSION_KEY, LEGACY_SESSION_KEY].some((key) => tabValues.read(key) === 'chatting');

/** An empty thread greets the user until the chat has begun in this tab. */
export function useWelcome(thread: AssistantThread) {
  const hasMessages = useSyncExternalStore(thread.subscribe, () => thread.messages.length > 0);
  const isKnown = useSyncExternalStore(thread.subscribe, () => thread.isKnown);
  const [isAllowed, setIsAllowed] = useState(() => !hasChatted());
  const leave = useCallback(() => {
    tabValues.write(CHAT_SESSION_KEY, 'chatting');
    setIsAllowed(false);
  }, []);
  useEffect(() => {
    if (hasMessages) leave();
  }, [hasMessages, leave]);

  // Both keys have to go, since hasChatted accepts either. Messages are not touched, so the
  // greeting returns once the thread is empty.
  const reset = () => {
    tabValues.remove(CHAT_SESSION_KEY);
    tabValues.remove(LEGACY_SESSION_KEY);
    setIsAllowed(true);
  };
  // Until the thread is known, having no messages does not prove it empty.
  return { isShown: isAllowed && isKnown && !hasMessages, leave, reset };
}
