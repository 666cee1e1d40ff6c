import type { Session } from '@supabase/supabase-js';
import { deviceValues } from '../storage/storedValues.ts';

export function isSessionKey(key: string): boolean {
  return key.startsWith('sb-') && key.includes('-auth-token');
}

/**
 * The session stored on this device, without waiting for anything. One that has run out counts too: the client renews
 * it, and removes it when the backend refuses.
 */
export function readCachedSession(): Session | null {
  for (const key of deviceValues.keys().filter(isSessionKey)) {
    const record = deviceValues.readJson(key) as (Session & { currentSession?: Session }) | undefined;
    const session = record?.currentSession ?? record;
    if (session?.user?.id && session.access_token) return session;
  }
  return null;
}
