import { readCachedSession } from '../auth/restoreSession.ts';
import { supabase } from './client.ts';

/** The stored session answers first: without a network the client tries for half a minute to renew an old one. */
export async function sessionUserId(): Promise<string | null> {
  const stored = readCachedSession();
  if (stored) return stored.user.id;
  const { data } = await supabase.auth.getSession();
  return data.session?.user.id ?? null;
}

/** For requests that don't go through the client; renews a sign-in that has run out. */
export async function getSessionAccessToken(): Promise<string | null> {
  try {
    const { data } = await supabase.auth.getSession();
    if (data.session?.access_token) return data.session.access_token;
    const renewed = await supabase.auth.refreshSession();
    return renewed.data.session?.access_token ?? null;
  } catch {
    return null;
  }
}
