import { randomBytes, randomInt } from 'node:crypto';
import type { Statements } from '../database/types.ts';
import { type AccountService, seal } from './accountService.ts';
import type { MailKind } from './accountSettings.ts';

export interface OneTimeToken {
  /** Typed by the person. */
  code: string;
  /** Part of the mailed link. */
  link: string;
}

/** Wherever they come from. The application tries each typed code twice, as two types. */
const CODE_TRIES = 30;
/** Anybody can ask for mails to an address: its owner may use one of the last, and need not look for the newest. */
const MAILS_THAT_HOLD = 5;

export async function issueToken(
  service: AccountService,
  statements: Statements,
  userId: string,
  kind: MailKind,
): Promise<OneTimeToken> {
  const length = service.settings.codeLength;
  const code = String(randomInt(10 ** length)).padStart(length, '0');
  const link = randomBytes(32).toString('base64url');
  // A code that no mail shows would be of use to guessers only.
  const isCodeShown = /\{\{\s*\.Token\s*\}\}/.test(service.settings.templates[kind].html);
  await statements.query(
    `delete from auth.one_time_tokens where link_hash in (
       select link_hash from auth.one_time_tokens where user_id = $1 and kind = $2
       order by created_at desc offset $3
     )`,
    [userId, kind, MAILS_THAT_HOLD - 1],
  );
  await statements.query(
    'insert into auth.one_time_tokens (user_id, kind, code_hash, link_hash) values ($1, $2, $3, $4)',
    [userId, kind, isCodeShown ? seal(service, `code:${userId}:${code}`) : null, seal(service, `link:${link}`)],
  );
  return { code, link };
}

/** Uses up all mails of the kind and answers whose they were; undefined when the link opens nothing. */
export async function redeemLink(
  service: AccountService,
  statements: Statements,
  kind: MailKind,
  link: string,
): Promise<string | undefined> {
  const { rows } = await statements.query<{ user_id: string }>(
    `delete from auth.one_time_tokens where (user_id, kind) in (
       select user_id, kind from auth.one_time_tokens
       where link_hash = $1 and kind = $2 and created_at > now() - make_interval(secs => $3)
     ) returning user_id`,
    [seal(service, `link:${link}`), kind, service.settings.codeLifetime],
  );
  return rows[0]?.user_id;
}

/**
 * The same for a code; that of a change of address belongs to the new one. A wrong one is counted, so the transaction
 * has to be committed all the same. The link outlives a code that was guessed at too often.
 */
export async function redeemCode(
  service: AccountService,
  statements: Statements,
  kind: MailKind,
  email: string,
  code: string,
): Promise<string | undefined> {
  const column = kind === 'email_change' ? 'email_change' : 'email';
  const { rows } = await statements.query<{ user_id: string; code_hash: string | null }>(
    `update auth.one_time_tokens set code_tries = code_tries + 1
     where user_id in (select id from auth.users where ${column} = $1) and kind = $2 and code_tries < $3
       and created_at > now() - make_interval(secs => $4)
     returning user_id, code_hash`,
    [email, kind, CODE_TRIES, service.settings.codeLifetime],
  );
  const userId = rows.find(({ user_id, code_hash }) => code_hash === seal(service, `code:${user_id}:${code}`))?.user_id;
  if (userId)
    await statements.query('delete from auth.one_time_tokens where user_id = $1 and kind = $2', [userId, kind]);
  return userId;
}

/** No link or code that was mailed so far opens the account any more, and no new address waits. */
export async function endTokens(statements: Statements, userId: string): Promise<void> {
  await statements.query('delete from auth.one_time_tokens where user_id = $1', [userId]);
  await statements.query('update auth.users set email_change = null where id = $1', [userId]);
}
