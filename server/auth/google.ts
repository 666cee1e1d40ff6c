/*
 * Signs a person in through Google's authorization code flow. The way out signs a nonce and the
 * return address into `state`; the way back reads that state, trades the code for an ID token and
 * turns its claims into an account and a session. Nothing is stored here between the two halves,
 * since the signed state carries what the second one needs. The caller has to compare the nonce
 * before it hands over the code.
 */
import { randomBytes } from 'node:crypto';
import { decodeJwt, jwtVerify, SignJWT } from 'jose';
import type { Statements } from '../database/types.ts';
import type { AccountService } from './accountService.ts';
import { createAccount, findAccountByEmail, linkIdentity } from './accounts.ts';
import { openSession, type Session } from './sessions.ts';

const SIGN_IN_PAGE = 'https://accounts.google.com/o/oauth2/v2/auth';
const TOKEN_ADDRESS = 'https://oauth2.googleapis.com/token';
const PATIENCE = 15_000;

/** A sign-in that did not happen, told to the page it began on. */
export class GoogleRefusal extends Error {
  constructor(
    readonly reason: string,
    message: string,
  ) {
    super(message);
  }
}

function readKeys(): { id: string; secret: string } {
  // Read at each call, so importing this module needs no keys and only this way of signing in is
  // refused. An empty value counts as missing.
  const { GOOGLE_CLIENT_ID: id, GOOGLE_CLIENT_SECRET: secret } = process.env;
  if (!id || !secret) throw new GoogleRefusal('provider_disabled', 'Вход через Google на этом сервере не настроен.');
  return { id, secret };
}

function callbackAddress(service: AccountService): string {
  return `${service.context.appOrigin}/auth/v1/callback`;
}

function stateKey(service: AccountService): Uint8Array {
  // The prefix keeps this key apart from the bare `jwtSecret` that signs access tokens, so a state
  // cannot pass for one, nor the other way round.
  return new TextEncoder().encode(`google:${service.context.secrets.jwtSecret}`);
}

/** `nonce` also goes into a cookie: only the browser that began the sign-in may end it. */
export async function beginGoogleSignIn(
  service: AccountService,
  returnTo: string,
): Promise<{ address: string; nonce: string }> {
  const { id } = readKeys();
  const nonce = randomBytes(16).toString('base64url');
  const state = await new SignJWT({ nonce, returnTo })
    .setProtectedHeader({ alg: 'HS256' })
    .setExpirationTime('10m')
    .sign(stateKey(service));
  const query = new URLSearchParams({
    client_id: id,
    redirect_uri: callbackAddress(service),
    response_type: 'code',
    scope: 'openid email profile',
    state,
  });
  return { address: `${SIGN_IN_PAGE}?${query}`, nonce };
}

export async function readState(
  service: AccountService,
  state: string,
): Promise<{ nonce: string; returnTo: string } | undefined> {
  // A bad signature, an expired state and an empty string all end as undefined, so the caller has
  // one case to handle.
  const read = await jwtVerify<{ nonce: string; returnTo: string }>(state, stateKey(service)).catch(() => undefined);
  return read?.payload;
}

interface Person {
  sub: string;
  email: string;
  email_verified: boolean;
  name?: string;
  picture?: string;
}

/** The answer comes from Google itself over a secure line, so the token in it needs no further proof. */
async function askGoogle(service: AccountService, code: string): Promise<Person> {
  const { id, secret } = readKeys();
  // The redirect address must equal the one sent at the start, or Google refuses the code. A
  // failed connection, 15 seconds without an answer and an error status all become `server_error`.
  const answer = await fetch(TOKEN_ADDRESS, {
    method: 'POST',
    body: new URLSearchParams({
      code,
      client_id: id,
      client_secret: secret,
      redirect_uri: callbackAddress(service),
      grant_type: 'authorization_code',
    }),
    signal: AbortSignal.timeout(PATIENCE),
  }).catch(() => undefined);
  const tokens = answer?.ok ? ((await answer.json()) as { id_token?: string }) : undefined;
  if (!tokens?.id_token) throw new GoogleRefusal('server_error', 'Google не подтвердил вход. Попробуйте ещё раз.');
  const person = decodeJwt<Person>(tokens.id_token) as Person;
  // The address may pick an existing account further on, so an unverified one must not get past
  // here.
  if (!person.email || !person.email_verified) {
    throw new GoogleRefusal('access_denied', 'Почта аккаунта Google не подтверждена.');
  }
  return { ...person, email: person.email.toLowerCase() };
}

export async function endGoogleSignIn(service: AccountService, code: string): Promise<Session> {
  const person = await askGoogle(service, code);
  // Google is asked before the transaction opens, so no transaction waits for that answer.
  // Account, identity and session are then committed together or not at all.
  return service.context.database.transaction(async (statements) => {
    const userId = await findOrCreate(statements, person);
    return openSession(service, statements, userId);
  });
}

async function findOrCreate(statements: Statements, person: Person): Promise<string> {
  const metadata = { full_name: person.name, avatar_url: person.picture };
  // `sub` is looked up before the address: somebody whose Google address has changed still reaches
  // the same account, and the steps below are skipped.
  const linked = await statements.query<{ user_id: string }>(
    "select user_id from auth.identities where provider = 'google' and provider_id = $1",
    [person.sub],
  );
  if (linked.rows[0]) return linked.rows[0].user_id;

  const known = await findAccountByEmail(statements, person.email);
  if (known) await linkIdentity(statements, known.id, 'google', person.sub, { ...metadata, email: person.email });
  const account =
    known ??
    (await createAccount(statements, {
      email: person.email,
      password: null,
      metadata,
      provider: 'google',
      providerId: person.sub,
    }));
  // Google vouches for the address. Whoever signed up with it before, unconfirmed, may have been somebody else.
  await statements.query(
    'update auth.users set email_confirmed_at = now(), encrypted_password = null where id = $1 and email_confirmed_at is null',
    [account.id],
  );
  return account.id;
}
