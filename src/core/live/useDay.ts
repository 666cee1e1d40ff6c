import { useSyncExternalStore } from 'react';
import { localToday } from '../time/dueDates.ts';

const MINUTE_MS = 60_000;

/** A timer for midnight itself would stand still while the device sleeps. */
function onEachMinute(listener: () => void): () => void {
  const timer = setInterval(listener, MINUTE_MS);
  return () => clearInterval(timer);
}

/** Today on the device's calendar, or on another one. Over midnight whatever uses it renders again. */
export const useDay = (today: () => string = localToday): string => useSyncExternalStore(onEachMinute, today);
