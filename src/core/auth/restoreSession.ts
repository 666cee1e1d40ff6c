import type { Session } from '@supabase/supabase-js';

export function isSessionKey(key: string): boolean {
  return key.startsWith('sb-') && key.includes('-auth-token');
}

/**
 * The session stored on this device, without waiting for anything. One that has run out counts too: the client renews
 * it, and removes it when the backend refuses.
 */
export function readCachedSession(): Session | null {
  try {
    for (let index = 0; index < localStorage.length; index++) {
      const key = localStorage.key(index) ?? '';
      if (!isSessionKey(key)) continue;
      const record = JSON.parse(localStorage.getItem(key) ?? 'null');
      const session: Session | null = record?.currentSession ?? record;
      if (session?.user?.id && session.access_token) return session;
    }
  } catch {
    // Storage that can't be read holds no session.
  }
  return null;
}
