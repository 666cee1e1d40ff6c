/*
 * Holds the page's active media element in a module variable, lets one play at a time and tells
 * subscribers about each replacement. The chosen speed is also stored on the device, for later
 * notes to read.
 */
import { createListeners } from '../../core/events/createListeners.ts';
import { deviceValues } from '../../core/storage/storedValues.ts';

export const VOICE_SPEEDS = [1, 1.5, 2];
const SPEED_KEY = 'doroz_voice_speed';

/** The one voice note or video that plays on this page. */
export interface ActiveVoicePlayer {
  /** Its source address. */
  id: string;
  title: string;
  el: HTMLMediaElement;
  speed: number;
}

let active: ActiveVoicePlayer | null = null;
const listeners = createListeners();

export const getActiveVoicePlayer = (): ActiveVoicePlayer | null => active;

export const subscribeVoicePlayer = listeners.subscribe;

/** Pauses whatever played before. */
export function setActiveVoicePlayer(entry: ActiveVoicePlayer): void {
  // A change of speed comes through here with the same element, which must not be paused.
  if (active && active.el !== entry.el) active.el.pause();
  entry.el.playbackRate = entry.speed;
  activate(entry);
}

export function clearActiveVoicePlayer(id: string): void {
  // A note that is no longer the active one must not clear its successor.
  if (active?.id === id) activate(null);
}

export function toggleActivePlayer(): void {
  if (active?.el.paused) active.el.play().catch(() => {});
  else active?.el.pause();
}

export function stopActivePlayer(): void {
  if (!active) return;
  active.el.pause();
  active.el.currentTime = 0;
  activate(null);
}

export function readVoiceSpeed(): number {
  // A missing or unreadable value becomes 0 or NaN, neither of them in the list, and so gives 1.
  const speed = Number(deviceValues.read(SPEED_KEY));
  return VOICE_SPEEDS.includes(speed) ? speed : 1;
}

export function setActivePlayerSpeed(speed: number): void {
  deviceValues.write(SPEED_KEY, String(speed));
  if (active) setActiveVoicePlayer({ ...active, speed });
}

function activate(entry: ActiveVoicePlayer | null): void {
  active = entry;
  listeners.tell();
}
