/*
 * Keeps on the device, for each user, the conversations with an unconfirmed message and the state
 * of each. A note rewrites the stored object and then emits an event, while changes from other
 * tabs come through a listener on the same key.
 */
import { emit } from '../../core/events/windowEvents.ts';
import { parseJsonObject } from '../../core/records/parseJsonObject.ts';
import { deviceValues, onOtherTabsChange } from '../../core/storage/storedValues.ts';

const unsentChatsKey = (userId: string): string => `doroz_unsent_chats:${userId}`;

/** The conversations with a message that the backend has not confirmed, and whether one of theirs has failed. */
export function readUnsentChats(userId: string): ReadonlyMap<string, boolean> {
  return new Map(Object.entries(readStates(userId)).map(([id, state]) => [id, state === 'failed']));
}

export function noteUnsentChat(userId: string, conversationId: string, state: 'failed' | 'under way' | null): void {
  const { [conversationId]: before, ...others } = readStates(userId);
  // An unlisted conversation gives undefined, taken here as null, so clearing it again neither
  // writes nor emits.
  if (state === (before ?? null)) return;
  deviceValues.writeJson(unsentChatsKey(userId), state ? { ...others, [conversationId]: state } : others);
  emit('unsent-chats-change');
}

export const onOthersUnsentChats = (userId: string, listener: () => void) =>
  onOtherTabsChange(unsentChatsKey(userId), listener);

const readStates = (userId: string): Record<string, unknown> =>
  parseJsonObject(deviceValues.readJson(unsentChatsKey(userId))) ?? {};
