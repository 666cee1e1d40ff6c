/*
 * Plays the typing and reply sounds of the assistant's chat and marks that chat as focused while
 * it is active. The caller sets memory.expectsReply when it sends; the hook clears it once a new
 * reply has been handled.
 */
import { useEffect, useRef } from 'react';
import { isChatSoundsEnabled } from '../../../ui/sound/chatFx.ts';
import { getFocusedChat, setFocusedChat } from '../../../ui/sound/notificationSound.ts';
import { playSound, resetTypingSound, vudoChatScreenActive } from '../../../ui/sound/playSound.ts';

const FOCUS_KEY = 'doroz';

interface ChatSounds {
  active: boolean;
  busy: boolean;
  lastReplyId: string | undefined;
  /** Only a reply to what was sent from here sounds; a loaded one does not. */
  memory: { expectsReply: boolean };
}

export function useChatSounds({ active, busy, lastReplyId, memory }: ChatSounds): void {
  useEffect(() => {
    if (!active) return;
    setFocusedChat(FOCUS_KEY);
    vudoChatScreenActive(true);
    return () => {
      // Another chat may have taken the focus meanwhile, and its mark must stay.
      if (getFocusedChat() === FOCUS_KEY) setFocusedChat('');
      vudoChatScreenActive(false);
    };
  }, [active]);

  useEffect(() => {
    if (!busy || !active || !isChatSoundsEnabled()) return;
    playSound('typing');
    return resetTypingSound;
  }, [busy, active]);

  const heardId = useRef(lastReplyId);
  useEffect(() => {
    // An id that changes while busy waits here until the work ends, so one reply sounds once.
    if (busy || lastReplyId === heardId.current) return;
    heardId.current = lastReplyId;
    if (memory.expectsReply && lastReplyId) playSound('reply');
    memory.expectsReply = false;
  }, [busy, lastReplyId, memory]);
}
