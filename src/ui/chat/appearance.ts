/*
 * Keeps the chat look of this device in one module variable, `current`, and mirrors it into stored
 * JSON and into style variables on the root element. Where there is a window, loading the module
 * reads the stored look, applies it and starts following other tabs. A save and a change in
 * another tab then take the same path: replace `current`, apply it, emit the event.
 */
import { emit } from '../../core/events/windowEvents.ts';
import { deviceValues, onOtherTabsChange } from '../../core/storage/storedValues.ts';
import {
  type ChatAppearance,
  chatAppearanceVars,
  DEFAULT_CHAT_APPEARANCE,
  normalizeChatAppearance,
} from './chatLook.ts';

export const CHAT_APPEARANCE_KEY = 'doroz:chat-appearance:v1';
export const CHAT_APPEARANCE_EVENT = 'doroz:chat-appearance-change';

let current: ChatAppearance = { ...DEFAULT_CHAT_APPEARANCE };

export function getChatAppearance(): ChatAppearance {
  return { ...current };
}

/** Changes the look of all chats at once; false when this device could not keep it for the next visit. */
export function saveChatAppearance(changes: Partial<ChatAppearance>): boolean {
  // A bad field falls back to its default, not to its previous value.
  current = normalizeChatAppearance({ ...current, ...changes });
  // The new look applies even when storing it fails.
  const isStored = deviceValues.writeJson(CHAT_APPEARANCE_KEY, current);
  applyChatAppearance();
  emit(CHAT_APPEARANCE_EVENT);
  return isStored;
}

export function applyChatAppearance(): void {
  if (typeof document === 'undefined') return;
  for (const [name, value] of Object.entries(chatAppearanceVars(current))) {
    document.documentElement.style.setProperty(name, value);
  }
}

function load(): ChatAppearance {
  return normalizeChatAppearance(deviceValues.readJson(CHAT_APPEARANCE_KEY));
}

function followOtherTabs(): void {
  current = load();
  applyChatAppearance();
  emit(CHAT_APPEARANCE_EVENT);
}

if (typeof window !== 'undefined') {
  current = load();
  applyChatAppearance();
  onOtherTabsChange(CHAT_APPEARANCE_KEY, followOtherTabs);
}
