import { deviceValues } from '../../core/storage/storedValues.ts';

const pinnedChatsKey = (userId: string): string => `doroz_pinned_chats:${userId}`;

/** Pins are kept on the device: the id of a direct chat, or "ws:" and the id of a shared space. */
export function readPinnedChats(userId: string): string[] {
  const stored = deviceValues.readJson(pinnedChatsKey(userId));
  return Array.isArray(stored) ? stored.filter((key) => typeof key === 'string' && key !== '') : [];
}

/** Gives all pins as they are then. */
export function setChatPinned(userId: string, key: string, pinned: boolean): string[] {
  const others = readPinnedChats(userId).filter((other) => other !== key);
  const pins = pinned ? [...others, key] : others;
  deviceValues.writeJson(pinnedChatsKey(userId), pins);
  return pins;
}
