import type { IncomingHttpHeaders, IncomingMessage } from 'node:http';
import { errors, jwtVerify } from 'jose';
import type { ServerContext } from './context.ts';
import type { Caller } from './database/types.ts';
import type { Secrets } from './secrets.ts';

export const SESSION_ENDED = 'session_not_found';
export const ACCOUNT_DELETED = 'user_not_found';
export const TOKEN_EXPIRED = 'PGRST303';
const ROLES: string[] = ['anon', 'authenticated', 'service_role'] satisfies Caller['role'][];

/** The request carries no token that this server has signed and that still holds. Answered with 401. */
export class TokenRefused extends Error {
  readonly status = 401;

  constructor(
    readonly code: string,
    message: string,
  ) {
    super(message);
  }
}

/** The token of a person's session; a request without one carries the application's key in its place. */
function readToken({ authorization, apikey }: IncomingHttpHeaders): string | undefined {
  return authorization?.match(/^Bearer\s+(\S+)$/i)?.[1] ?? apikey?.toString();
}

type TokenJudge = Pick<ServerContext, 'secrets' | 'sessions'>;

export async function readCaller(request: IncomingMessage, context: TokenJudge): Promise<Caller> {
  const token = readToken(request.headers);
  if (!token) throw new TokenRefused('PGRST302', 'No API key found in request');
  return verifyToken(token, context);
}

/** A signed token holds for an hour, but not longer than the session that it belongs to. */
export async function verifyToken(token: string, { secrets, sessions }: TokenJudge): Promise<Caller> {
  const caller = await verifySignature(token, secrets);
  const { session_id: session } = caller.claims;
  const state = typeof session === 'string' ? await sessions.stateOf(session) : 'alive';
  if (state === 'ended') throw new TokenRefused(SESSION_ENDED, 'The session has ended');
  if (state === 'account deleted') throw new TokenRefused(ACCOUNT_DELETED, 'The account has been deleted');
  return caller;
}

/** Checking a signature takes longer than most statements, and a page sends the same token with every request. */
const verified = new Map<string, Caller>();
const REMEMBERED = 1000;

async function verifySignature(token: string, secrets: Secrets): Promise<Caller> {
  const key = `${secrets.jwtSecret} ${token}`;
  const known = verified.get(key);
  if (known) return refuseExpired(known);

  const caller = await checkSignature(token, secrets.jwtSecret);
  if (verified.size >= REMEMBERED) verified.clear();
  verified.set(key, caller);
  return caller;
}

function refuseExpired(caller: Caller): Caller {
  const { exp } = caller.claims;
  if (typeof exp === 'number' && exp <= Date.now() / 1000) throw expired();
  return caller;
}

function expired(): TokenRefused {
  return new TokenRefused(TOKEN_EXPIRED, 'JWT expired');
}

async function checkSignature(token: string, secret: string): Promise<Caller> {
  const { payload } = await jwtVerify(token, new TextEncoder().encode(secret), {
    algorithms: ['HS256'],
  }).catch((error: unknown) => {
    throw error instanceof errors.JWTExpired ? expired() : new TokenRefused('PGRST301', 'Invalid JWT');
  });
  const role = payload.role as Caller['role'];
  if (!ROLES.includes(role)) throw new TokenRefused('PGRST301', 'Invalid JWT');
  return { role, claims: payload };
}
