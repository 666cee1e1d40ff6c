/// <reference types="./edgeRuntime.d.ts" />
import { createClient, isAuthRetryableFetchError, type SupabaseClient, type User } from '@supabase/supabase-js';
import { Refusal } from './answers.ts';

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

const unavailable = () => new Refusal(503, 'Сервер сейчас недоступен. Попробуйте ещё раз.');

interface Answer<Data> {
  data: Data;
  error: { message: string } | null;
}

/** What the database answered; its failure is reported as a passing one, so that callers ask again. */
export async function answerOf<Data>(request: PromiseLike<Answer<Data>>): Promise<Data> {
  const { data, error } = await request;
  if (!error) return data;
  console.error(error.message);
  throw unavailable();
}

export interface SignedInCaller {
  user: User;
  /** The backend as the caller sees it. */
  backend: SupabaseClient;
}

/** For work that lasts, such as reading a long text. */
export async function workFor<Result>({ user }: { user: Pick<User, 'id'> }, work: () => Result): Promise<Result> {
  return EdgeRuntime.workFor ? EdgeRuntime.workFor(user.id, work) : work();
}

/** Who sends this request, by the account service's word; undefined without a valid sign-in. */
export async function signedInCaller(request: Request): Promise<SignedInCaller | undefined> {
  const token = request.headers.get('Authorization')?.match(/^Bearer\s+(\S+)$/i)?.[1];
  if (!token) return undefined;
  const backend = connect(process.env.SUPABASE_ANON_KEY ?? '', token);
  const { data, error } = await backend.auth.getUser(token);
  // The account service could not be asked, which says nothing about the token.
  if (isAuthRetryableFetchError(error)) throw unavailable();
  return data.user ? { user: data.user, backend } : undefined;
}
