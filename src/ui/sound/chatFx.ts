import { useState } from 'react';
import { useWindowEvents } from '../../core/events/useWindowEvents.ts';
import { emit } from '../../core/events/windowEvents.ts';
import { resetTypingSound } from './playSound.ts';
import { CHAT_FX_EVENT, CHAT_SOUNDS_KEY, loadSoundPreferences, saveSoundPreferences } from './soundPreferences.ts';
import { readSwitch, storeSwitch } from './storedSwitch.ts';

const CHAT_MOTION_KEY = 'doroz_chat_motion';

export function isChatSoundsEnabled(): boolean {
  return loadSoundPreferences().messages;
}

export function isChatMotionEnabled(): boolean {
  return readSwitch(CHAT_MOTION_KEY);
}

export function setChatSounds(on: boolean): void {
  storeSwitch(CHAT_SOUNDS_KEY, on);
  if (!on) resetTypingSound();
  saveSoundPreferences({ messages: on });
}

export function setChatMotion(on: boolean): void {
  storeSwitch(CHAT_MOTION_KEY, on);
  emit(CHAT_FX_EVENT);
}

export function useChatFxSettings() {
  const [settings, setSettings] = useState(readSettings);
  useWindowEvents({ [CHAT_FX_EVENT]: () => setSettings(readSettings()) });
  return { ...settings, setSounds: setChatSounds, setMotion: setChatMotion };
}

function readSettings() {
  return { sounds: isChatSoundsEnabled(), motion: isChatMotionEnabled() };
}
