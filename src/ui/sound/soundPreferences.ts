import { emit } from '../../core/events/windowEvents.ts';
import { deviceValues } from '../../core/storage/storedValues.ts';
import type { SoundGroup } from './soundCatalogue.ts';

/** Volume from 0 to 1, and a switch for each group of sounds. */
export type SoundPreferences = { volume: number } & Record<SoundGroup, boolean>;

export const SOUND_PREFERENCES_EVENT = 'doroz-sound-preferences-change';

/** What earlier versions stored for the sounds of chats alone. */
const CHAT_SOUNDS_KEY = 'doroz_chat_sounds';
export const SOUND_PREFERENCES_KEY = 'doroz_sound_preferences_v1';
const DEFAULT_VOLUME = 0.7;

export function loadSoundPreferences(): SoundPreferences {
  const stored = readStored();
  const flag = (value: unknown, fallback: boolean) => (typeof value === 'boolean' ? value : fallback);
  return {
    volume: soundVolume(stored.volume),
    messages: flag(stored.messages, !['0', 'false'].includes(deviceValues.read(CHAT_SOUNDS_KEY) ?? '')),
    operations: flag(stored.operations, true),
    calls: flag(stored.calls, true),
  };
}

/** Stores the changes and tells the page; the sound engine follows the event. */
export function saveSoundPreferences(changes: Partial<SoundPreferences>): void {
  const preferences = { ...loadSoundPreferences(), ...changes };
  preferences.volume = soundVolume(preferences.volume);
  deviceValues.writeJson(SOUND_PREFERENCES_KEY, preferences);
  emit(SOUND_PREFERENCES_EVENT);
}

function soundVolume(value: unknown): number {
  return typeof value === 'number' && Number.isFinite(value) ? Math.min(1, Math.max(0, value)) : DEFAULT_VOLUME;
}

function readStored(): Record<string, unknown> {
  const stored = deviceValues.readJson(SOUND_PREFERENCES_KEY);
  return stored && typeof stored === 'object' ? (stored as Record<string, unknown>) : {};
}
