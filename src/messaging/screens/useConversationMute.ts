/*
 * Tells whether a chat is muted and toggles it, laying the user's wish over the stored value while
 * the request runs.
 */
import { useState } from 'react';
import { useLoader } from '../../core/live/useLoader.ts';
import { isConversationMuted, setConversationMuted } from '../data/conversationMutes.ts';

/** The switch flips at once, and back when the backend doesn't store it. */
export function useConversationMute(conversationId: string) {
  const stored = useLoader({ key: `mute:${conversationId}`, read: () => isConversationMuted(conversationId) });
  const [wanted, setWanted] = useState<boolean | null>(null);
  // A wish of false counts too; only null lets the stored value through.
  const isMuted = wanted ?? stored.data ?? false;

  async function toggleMute(): Promise<void> {
    setWanted(!isMuted);
    await setConversationMuted(conversationId, !isMuted).then(
      () => stored.change(() => !isMuted),
      () => undefined,
    );
    // On success the stored value has changed already, so nothing flickers.
    setWanted(null);
  }
  return { isMuted, toggleMute };
}
