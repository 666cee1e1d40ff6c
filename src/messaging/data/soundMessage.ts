import { playMessageSound } from '../../ui/sound/playSound.ts';
import { isConversationMuted } from './conversationMutes.ts';

/** Within it one sound is heard, however many messages come. */
const ONE_SOUND_MS = 1400;
const sounding = new Set<string>();

/**
 * Sounds for a message that has come. The mute is looked up each time, since the chat's own menu changes it while the chat
 * stays open, but not for each message of a burst.
 */
export async function soundMessage(conversationId: string): Promise<void> {
  if (sounding.has(conversationId)) return;
  sounding.add(conversationId);
  setTimeout(() => sounding.delete(conversationId), ONE_SOUND_MS);
  if (!(await isConversationMuted(conversationId))) playMessageSound(conversationId);
}
