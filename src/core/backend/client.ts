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

/** Another tab or request may have renewed it already. Nobody's request is ever repeated as somebody else's. */
async function renewToken(refused: string): Promise<string | null> {
  const held = readCachedSession();
  if (held?.access_token === refused) return (await supabase.auth.refreshSession()).data.session?.access_token ?? null;
  return held && subjectOf(held.access_token) === subjectOf(refused) ? held.access_token : null;
}

/**
 * Live channels speak for the stored session from the first join on. The library would join as a stranger while it has not
 * read the session or can't renew it: the backend accepts that, but tells a stranger of no row. A token that arrives during
 * a join is not sent either. An outdated one is refused, and the library joins again with the renewed one.
 */
function connect({ backendUrl, anonKey }: Pick<AppSettings, 'backendUrl' | 'anonKey'>): Backend {
  const client: Backend = createClient<Database>(backendUrl, anonKey, {
    realtime: {
      accessToken: async () => {
        const { data } = await client.auth.getSession();
        return (data.session ?? readCachedSession())?.access_token ?? anonKey;
      },
      // Rules are also imported where no socket exists, and open no channel there.
      ...(typeof WebSocket === 'undefined' && { transport: class {} as typeof WebSocket }),
    },
    auth: { persistSession: true, autoRefreshToken: true, detectSessionInUrl, storage: authStorage },
    global: { fetch: fetchAsUser(anonKey, renewToken) },
  }) as Backend;
  client.realtime.accessTokenValue = readCachedSession()?.access_token ?? null;
  return client;
}
