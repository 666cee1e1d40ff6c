import type { Statements } from '../database/types.ts';
import type { AccountService } from './accountService.ts';
import type { MailKind } from './accountSettings.ts';
import { type Account, findAccount, findAccountByEmail } from './accounts.ts';
import { type Body, readEmail, readText } from './input.ts';
import { endTokens, redeemCode, redeemLink } from './oneTimeTokens.ts';
import { matchesPassword } from './passwords.ts';
import { badInput, codeExpired, notConfirmed, othersLink, wrongPassword } from './refusal.ts';
import { openSession, type Session } from './sessions.ts';
import { receiptOf } from './signUp.ts';

export async function signInWithPassword(service: AccountService, body: Body, network: string): Promise<Session> {
  const email = readEmail(body);
  const password = readText(body, 'password');
  const { database } = service.context;
  const account = await service.wrongTries.guard(network, email, async () => {
    const account = await findAccountByEmail(database, email);
    const matches = await matchesPassword(password, account?.encrypted_password);
    if (!account || !matches) throw wrongPassword();
    return account;
  });
  if (!account.email_confirmed_at) throw notConfirmed();
  return database.transaction((statements) => openSession(service, statements, account.id));
}

/** Which mail a code or link of this type came with. */
const KINDS: Record<string, MailKind> = {
  signup: 'confirmation',
  email: 'confirmation',
  invite: 'confirmation',
  magiclink: 'confirmation',
  recovery: 'recovery',
  email_change: 'email_change',
};

interface MailReader {
  network: string;
  /** Shows that the account's password was given in this browser. */
  receipt?: string;
  /** The account that is signed in there already. */
  visitor?: string;
}

/** Whoever has read the mail owns the address, and is signed in. */
export async function verifyMail(
  service: AccountService,
  body: Body,
  { network, receipt, visitor }: MailReader,
): Promise<Session> {
  const kind = Object.hasOwn(KINDS, String(body.type)) ? KINDS[String(body.type)] : undefined;
  if (!kind) throw badInput('Unknown type of verification');
  const link = body.token_hash === undefined ? undefined : readText(body, 'token_hash');
  const email = link ? '' : readEmail(body);
  const code = link ? '' : readText(body, 'token');

  return service.wrongTries.guard(network, '', async () => {
    const session = await service.context.database.transaction(async (statements) => {
      const userId = link
        ? await redeemLink(service, statements, kind, link)
        : await redeemCode(service, statements, kind, email, code);
      if (!userId) return undefined;
      if (link && visitor && visitor !== userId) throw othersLink(await addressOf(statements, kind, userId));
      const needsPassword =
        kind === 'confirmation' && Boolean(link) && (await isOthersPassword(service, statements, userId, receipt));
      if (kind === 'email_change') await takeNewAddress(statements, userId);
      else await confirmAddress(statements, userId, kind === 'confirmation' && !needsPassword);
      const session = await openSession(service, statements, userId);
      return needsPassword ? { ...session, user: { ...session.user, needs_password: true } } : session;
    });
    if (!session) throw codeExpired();
    return session;
  });
}

/** Where the mail went. */
async function addressOf(statements: Statements, kind: MailKind, userId: string): Promise<string> {
  const account = (await findAccount(statements, userId)) as Account;
  return (kind === 'email_change' && account.email_change) || account.email;
}

async function takeNewAddress(statements: Statements, userId: string): Promise<void> {
  await statements.query('update auth.users set email = email_change, updated_at = now() where id = $1', [userId]);
  await endTokens(statements, userId);
  await statements.query(
    `update auth.identities set identity_data = identity_data || jsonb_build_object('email', users.email)
     from auth.users where users.id = user_id and user_id = $1 and provider = 'email'`,
    [userId],
  );
}

/**
 * Anybody can have a confirmation mailed to any address, and its owner may follow the link without having signed up.
 * A code needs no receipt: a page asks for it only after the password was typed there.
 */
async function isOthersPassword(
  service: AccountService,
  statements: Statements,
  userId: string,
  receipt?: string,
): Promise<boolean> {
  const account = await findAccount(statements, userId);
  if (!account || account.email_confirmed_at) return false;
  return !account.encrypted_password || receipt !== receiptOf(service, account.encrypted_password);
}

/** The password of an unconfirmed account may be that of a stranger. */
async function confirmAddress(statements: Statements, userId: string, keepsPassword: boolean): Promise<void> {
  await statements.query(
    `update auth.users set email_confirmed_at = now(),
       encrypted_password = case when $2 then encrypted_password end
     where id = $1 and email_confirmed_at is null`,
    [userId, keepsPassword],
  );
}
