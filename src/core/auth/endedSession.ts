import { deviceValues } from '../storage/storedValues.ts';

const KEY = 'doroz_session_ended';

/** The session was ended elsewhere; the sign-in screen says so until somebody signs in. */
export const noteEndedSession = (): boolean => deviceValues.write(KEY, '1');
export const forgetEndedSession = (): void => deviceValues.remove(KEY);
export const hadEndedSession = (): boolean => deviceValues.read(KEY) !== null;
