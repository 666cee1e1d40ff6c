import type { SessionEnd } from '../events/windowEvents.ts';
import { deviceValues } from '../storage/storedValues.ts';

const KEY = 'doroz_session_ended';

/** The session was ended elsewhere; the sign-in screen says so until somebody signs in. */
export const noteEndedSession = (end: SessionEnd): boolean => deviceValues.write(KEY, end);
export const forgetEndedSession = (): void => deviceValues.remove(KEY);

export function readEndedSession(): SessionEnd | null {
  const end = deviceValues.read(KEY);
  if (end === null) return null;
  return end === 'account deleted' ? end : 'signed out';
}
