import { createClient, type SupabaseClient } from '@supabase/supabase-js';
import { readCachedSession } from '../auth/restoreSession.ts';
import { authStorage } from './authStorage.ts';
import type { Database } from './databaseTypes.ts';
import { fetchAsUser } from './fetchAsUser.ts';
import { type AppSettings, readSettings } from './settings.ts';

/**
 * Knows every table and procedure with its columns and values. A name that is only known at run time gives a request
 * without types; a misspelt one is an error.
 */
export type Backend = SupabaseClient<Database> & {
  from<Name extends string>(table: string extends Name ? Name : never): ReturnType<SupabaseClient['from']>;
  rpc<Name extends string>(
    procedure: string extends Name ? Name : never,
    values?: object,
  ): ReturnType<SupabaseClient['rpc']>;
};

/**
 * Came in the address with the right to a new password. Kept, since the client tells of it before anything is drawn, and
 * declared first, since the client reads the address as soon as it is made.
 */
export let recoveryToken: string | null = null;

/** The one way to the backend: tables, procedures, files, accounts, functions and live channels. */
export let supabase: Backend = connect(readSettings());

/** Points the application at another backend; tests use it with the address of their own server. */
export function connectBackend(settings: Pick<AppSettings, 'backendUrl' | 'anonKey'>): void {
  supabase = connect(settings);
}

/**
 * Google's answer and the links of some account services bring a session in the address. It lets somebody in who was signed
 * out, or the same person with the right to a new password; it never takes the place of somebody else.
 */
function detectSessionInUrl(_: URL, { access_token: token, type }: Record<string, string>): boolean {
  const present = readCachedSession();
  const isTaken = Boolean(token) && (!present || subjectOf(token) === subjectOf(present.access_token));
  if (isTaken && type === 'recovery') recoveryToken = token;
  return isTaken;
}

/** Whose token it says it is. Whether that is true the backend knows. */
function subjectOf(token: string): unknown {
  try {
    const [, claims] = token.split('.');
    return JSON.parse(atob(claims.replaceAll('-', '+').replaceAll('_', '/'))).sub;
  } catch {
    return token;
  }
}

function connect({ backendUrl, anonKey }: Pick<AppSettings, 'backendUrl' | 'anonKey'>): Backend {
  return createClient<Database>(backendUrl, anonKey, {
    // Rules are also imported where no socket exists, and open no channel there.
    realtime: typeof WebSocket === 'undefined' ? { transport: class {} as typeof WebSocket } : {},
    auth: { persistSession: true, autoRefreshToken: true, detectSessionInUrl, storage: authStorage },
    global: { fetch: fetchAsUser(anonKey, () => supabase.auth.getUser()) },
  }) as Backend;
}
