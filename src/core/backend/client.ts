import { createClient, type SupabaseClient } from '@supabase/supabase-js';
import { authStorage } from './authStorage.ts';
import { type AppSettings, readSettings } from './settings.ts';

/** The one way to the backend: tables, procedures, files, accounts, functions and live channels. */
export let supabase: SupabaseClient = connect(readSettings());

/** Points the application at another backend; tests use it with the address of their own server. */
export function connectBackend(settings: Pick<AppSettings, 'backendUrl' | 'anonKey'>): void {
  supabase = connect(settings);
}

function connect({ backendUrl, anonKey }: Pick<AppSettings, 'backendUrl' | 'anonKey'>): SupabaseClient {
  return createClient(backendUrl, anonKey, {
    // Rules are also imported where no socket exists, and open no channel there.
    realtime: typeof WebSocket === 'undefined' ? { transport: class {} as typeof WebSocket } : {},
    auth: { persistSession: true, autoRefreshToken: true, detectSessionInUrl: true, storage: authStorage },
  });
}
