import { supabase } from '../backend/client.ts';
import { withFallbackTimeout } from '../backend/withTimeout.ts';
import { readCachedSession } from './restoreSession.ts';

const LONGEST_LOOK_MS = 500;

let isStranger = false;

/**
 * Looks for a session where `readCachedSession` can't: in the device's second copy. Awaited before the first screen is
 * drawn, it spares a new visitor the waiting screen. An address may carry the link of a mail, which decides by itself.
 */
export async function lookForSession(): Promise<void> {
  if (readCachedSession() || location.hash || location.search) return;
  const answer = await withFallbackTimeout(supabase.auth.getSession(), LONGEST_LOOK_MS, null);
  isStranger = answer !== null && answer.data.session === null;
}

/** True when this visit began without any session on the device. */
export const beganAsStranger = (): boolean => isStranger;
