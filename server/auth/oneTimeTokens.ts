import { randomBytes, randomInt } from 'node:crypto';
import type { Statements } from '../database/types.ts';
import { type AccountService, seal } from './accountService.ts';
import type { MailKind } from './accountSettings.ts';
import { codeExpired } from './refusal.ts';

export interface OneTimeToken {
  /** Typed by the person. */
  code: string;
  /** Part of the mailed link. */
  link: string;
}

export async function issueToken(
  service: AccountService,
  statements: Statements,
  userId: string,
  kind: MailKind,
): Promise<OneTimeToken> {
  const length = service.settings.codeLength;
  const code = String(randomInt(10 ** length)).padStart(length, '0');
  const link = randomBytes(32).toString('base64url');
  await statements.query(
    `insert into auth.one_time_tokens (user_id, kind, code_hash, link_hash) values ($1, $2, $3, $4)
     on conflict (user_id, kind) do update
       set code_hash = excluded.code_hash, link_hash = excluded.link_hash, created_at = now()`,
    [userId, kind, seal(service, `code:${userId}:${code}`), seal(service, `link:${link}`)],
  );
  return { code, link };
}

/** Uses the permission up and answers whose it was. */
export async function redeemLink(
  service: AccountService,
  statements: Statements,
  kind: MailKind,
  link: string,
): Promise<string> {
  const { rows } = await statements.query<{ user_id: string }>(
    `delete from auth.one_time_tokens where link_hash = $1 and kind = $2
       and created_at > now() - make_interval(secs => $3) returning user_id`,
    [seal(service, `link:${link}`), kind, service.settings.codeLifetime],
  );
  if (!rows[0]) throw codeExpired();
  return rows[0].user_id;
}

/** The code of a change of address belongs to the new one. */
export async function redeemCode(
  service: AccountService,
  statements: Statements,
  kind: MailKind,
  email: string,
  code: string,
): Promise<string> {
  const column = kind === 'email_change' ? 'email_change' : 'email';
  const owners = await statements.query<{ id: string }>(`select id from auth.users where ${column} = $1`, [email]);
  for (const { id } of owners.rows) {
    const { rows } = await statements.query(
      `delete from auth.one_time_tokens where user_id = $1 and kind = $2 and code_hash = $3
         and created_at > now() - make_interval(secs => $4) returning user_id`,
      [id, kind, seal(service, `code:${id}:${code}`), service.settings.codeLifetime],
    );
    if (rows[0]) return id;
  }
  throw codeExpired();
}
