import type { Statements } from '../database/types.ts';
import { writeMail } from './accountMails.ts';
import type { AccountService } from './accountService.ts';
import { type Account, describeAccount, findAccount, findAccountByEmail } from './accounts.ts';
import { type Body, readEmail, readMetadata } from './input.ts';
import { endTokens } from './oneTimeTokens.ts';
import { hashPassword, matchesPassword } from './passwords.ts';
import { samePassword, tooManyTries } from './refusal.ts';
import { endSessions } from './sessions.ts';
import { readNewPassword } from './signUp.ts';

interface Owner {
  account: Account;
  sessionId: string;
}

/** Takes any of a new password, new data and a new address; the address waits for its confirmation. */
export async function changeAccount(service: AccountService, owner: Owner, body: Body, redirectTo?: string) {
  const { account, sessionId } = owner;
  const password = body.password === undefined ? undefined : await hashNewPassword(service, account, body);
  const metadata = readMetadata(body, account.raw_user_meta_data);
  const email = body.email === undefined ? account.email : readEmail(body);

  const { changed, mail } = await service.context.database.transaction(async (statements) => {
    if (password) await setPassword(statements, account.id, sessionId, password);
    await statements.query(
      `update auth.users set raw_user_meta_data = jsonb_strip_nulls(raw_user_meta_data || $2), updated_at = now()
       where id = $1`,
      [account.id, JSON.stringify(metadata)],
    );
    const mail =
      email === account.email ? undefined : await askNewAddress(service, statements, account, email, redirectTo);
    return { changed: (await findAccount(statements, account.id)) as Account, mail };
  });
  mail?.post();
  return describeAccount(changed);
}

async function hashNewPassword(service: AccountService, account: Account, body: Body): Promise<string> {
  const password = readNewPassword(service, body);
  if (service.newPasswords.pauseOf(account.id) > 0) throw tooManyTries();
  service.newPasswords.count(account.id);
  if (await matchesPassword(password, account.encrypted_password)) throw samePassword();
  return hashPassword(password);
}

/** Ends the other sessions and what they began, since their holder may be the reason for the change. This one goes on. */
async function setPassword(statements: Statements, userId: string, sessionId: string, password: string) {
  await statements.query('update auth.users set encrypted_password = $2 where id = $1', [userId, password]);
  await endSessions(statements, userId, sessionId, 'others');
  await endTokens(statements, userId);
}

async function askNewAddress(
  service: AccountService,
  statements: Statements,
  account: Account,
  email: string,
  redirectTo?: string,
) {
  service.mailPace.claim('email_change', email, account.id);
  await statements.query('update auth.users set email_change = $2, email_change_sent_at = now() where id = $1', [
    account.id,
    email,
  ]);
  // A mail to an earlier address confirms that one.
  await statements.query("delete from auth.one_time_tokens where user_id = $1 and kind = 'email_change'", [account.id]);
  // The answer is the same, or it would tell who else has an account.
  if (await findAccountByEmail(statements, email)) return undefined;
  return writeMail(service, statements, { userId: account.id, to: email, kind: 'email_change', redirectTo });
}
