import { timingSafeEqual } from 'node:crypto';
import { SignJWT } from 'jose';
import type { Statements } from '../database/types.ts';
import { WaitingLine } from '../waitingLine.ts';
import { type AccountService, seal } from './accountService.ts';
import { type Account, describeAccount, findAccount } from './accounts.ts';
import { accountDeleted, refreshTokenUnknown, tooManyTries } from './refusal.ts';

export interface Session {
  access_token: string;
  token_type: 'bearer';
  /** The device counts from its own clock, which may be wrong. So no moment is named. */
  expires_in: number;
  refresh_token: string;
  user: Record<string, unknown>;
}

interface SessionRow {
  id: string;
  /** Null once the account is deleted. */
  user_id: string | null;
  generation: number;
}

/** Derived from the session and its number: the successor of a token can be given again without being stored. */
function refreshToken(service: AccountService, { id, generation }: Omit<SessionRow, 'user_id'>): string {
  return `${id}.${generation}.${seal(service, `refresh:${id}:${generation}`)}`;
}

function readRefreshToken(service: AccountService, token: string): { id: string; generation: number } | undefined {
  const [id, number] = token.split('.');
  const generation = Number(number);
  const genuine = Buffer.from(refreshToken(service, { id, generation }));
  const given = Buffer.from(token);
  return genuine.length === given.length && timingSafeEqual(genuine, given) ? { id, generation } : undefined;
}

async function describeSession(service: AccountService, row: SessionRow, account: Account): Promise<Session> {
  const expiresIn = service.settings.sessionLifetime;
  const now = Math.floor(Date.now() / 1000);
  const accessToken = await new SignJWT({ role: 'authenticated', email: account.email, session_id: row.id })
    .setProtectedHeader({ alg: 'HS256', typ: 'JWT' })
    .setSubject(account.id)
    .setAudience('authenticated')
    .setIssuedAt(now)
    .setExpirationTime(now + expiresIn)
    .sign(new TextEncoder().encode(service.context.secrets.jwtSecret));
  return {
    access_token: accessToken,
    token_type: 'bearer',
    expires_in: expiresIn,
    refresh_token: refreshToken(service, row),
    user: describeAccount(account),
  };
}

export async function openSession(service: AccountService, statements: Statements, userId: string): Promise<Session> {
  const { rows } = await statements.query<SessionRow>(
    `with signed_in as (update auth.users set last_sign_in_at = now() where id = $1)
     insert into auth.sessions (user_id) values ($1) returning id, user_id, generation`,
    [userId],
  );
  const account = await findAccount(statements, userId);
  return describeSession(service, rows[0], account as Account);
}

/** A token may be sent any number of times, and nobody else should wait for that. */
const renewals = new WaitingLine({ atOnce: 4, mostWaiting: 10_000, turnAway: tooManyTries });

/**
 * The newest token makes the next one. The one before it gives the newest again, since its answer may have been lost, or
 * another tab was quicker. An older one has been copied by somebody, which ends the session for both.
 */
export async function renewSession(service: AccountService, token: string): Promise<Session> {
  const given = readRefreshToken(service, token);
  if (!given) throw refreshTokenUnknown();

  const renew = async (statements: Statements) => {
    const { rows } = await statements.query<SessionRow>(
      'select id, user_id, generation from auth.sessions where id = $1 for update',
      [given.id],
    );
    const row = rows[0];
    if (!row) return undefined;
    if (!row.user_id) throw accountDeleted();
    if (given.generation < row.generation - 1) {
      await statements.query('delete from auth.sessions where id = $1', [row.id]);
      return undefined;
    }
    const generation = given.generation + 1;
    await statements.query('update auth.sessions set generation = $2, refreshed_at = now() where id = $1', [
      row.id,
      generation,
    ]);
    const account = await findAccount(statements, row.user_id);
    return { row: { ...row, generation }, account: account as Account };
  };
  const session = await renewals.run(() => service.context.database.transaction(renew));
  if (!session) throw refreshTokenUnknown();
  return describeSession(service, session.row, session.account);
}

export type SignOutScope = 'local' | 'global' | 'others';

export async function endSessions(
  statements: Statements,
  userId: string,
  sessionId: string,
  scope: SignOutScope,
): Promise<void> {
  await statements.query(
    `delete from auth.sessions where user_id = $1
       and case $3 when 'local' then id = $2 when 'others' then id <> $2 else true end`,
    [userId, sessionId, scope],
  );
}
