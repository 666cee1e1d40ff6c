import { createClient, type SupabaseClient, type User } from '@supabase/supabase-js';

function connect(key: string, token = key): SupabaseClient {
  return createClient(process.env.SUPABASE_URL ?? '', key, {
    auth: { persistSession: false, autoRefreshToken: false },
    global: { headers: { Authorization: `Bearer ${token}` } },
  });
}

/** The backend with all rights. */
export function serviceBackend(): SupabaseClient {
  return connect(process.env.SUPABASE_SERVICE_ROLE_KEY ?? '');
}

export interface SignedInCaller {
  user: User;
  /** The backend as the caller himself sees it. */
  backend: SupabaseClient;
}

/** Who sends this request, by the account service's word; undefined without a valid sign-in. */
export async function signedInCaller(request: Request): Promise<SignedInCaller | undefined> {
  const token = request.headers.get('Authorization')?.match(/^Bearer\s+(\S+)$/i)?.[1];
  if (!token) return undefined;
  const backend = connect(process.env.SUPABASE_ANON_KEY ?? '', token);
  const { data } = await backend.auth.getUser(token);
  return data.user ? { user: data.user, backend } : undefined;
}
