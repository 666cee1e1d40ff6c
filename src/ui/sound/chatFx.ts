/*
 * Reads the stored `messages` switch afresh on each call, caching nothing.
 */
import { loadSoundPreferences } from './soundPreferences.ts';

export function isChatSoundsEnabled(): boolean {
  return loadSoundPreferences().messages;
}
