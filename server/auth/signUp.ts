import { randomUUID } from 'node:crypto';
import type { Statements } from '../database/types.ts';
import { WaitingLine } from '../waitingLine.ts';
import { writeMail } from './accountMails.ts';
import { type AccountService, seal } from './accountService.ts';
import { type Account, createAccount, describeAccount, findAccountByEmail } from './accounts.ts';
import { type Body, readEmail, readMetadata, readText } from './input.ts';
import { hashPassword, matchesPassword } from './passwords.ts';
import { badInput, mailTooSoon, tooManyTries, weakPassword } from './refusal.ts';

/** One by one: whoever has an account signs in meanwhile. */
const newcomers = new WaitingLine({ atOnce: 1, mostWaiting: 100, turnAway: tooManyTries });

/** Who asks for a mail, and where its link shall lead. */
export interface MailSender {
  network: string;
  redirectTo?: string;
}

export function readNewPassword(service: AccountService, body: Body): string {
  const password = readText(body, 'password');
  if (password.length < service.settings.passwordLength) throw weakPassword(service.settings.passwordLength);
  return password;
}

/** What the browser of a sign-up keeps, to show later that the stored password was given in it. */
export function receiptOf(service: AccountService, storedPassword: string): string {
  return seal(service, `receipt:${storedPassword}`);
}

/** A known address gets the same answer as a new one. */
export async function signUp(service: AccountService, body: Body, { network, redirectTo }: MailSender) {
  const email = readEmail(body);
  const metadata = readMetadata(body);
  const plain = readNewPassword(service, body);
  const { database } = service.context;
  const pause = service.newPasswords.pauseOf(network);
  if (pause > 0) {
    await doubtPassword(database, email, null);
    throw mailTooSoon(Math.ceil(pause / 1000));
  }
  service.newPasswords.count(network);
  const [password, repeated] = await newcomers.run(async () => [
    await hashPassword(plain),
    await findRepeatedPassword(database, email, plain),
  ]);
  await doubtPassword(database, email, repeated);
  service.mailPace.claim('confirmation', email, network);

  const { account, mail } = await database.transaction(async (statements) => {
    const known = await findAccountByEmail(statements, email);
    if (known?.email_confirmed_at) return { account: await pretendNew(statements, known, metadata), mail: undefined };
    const account = known
      ? await renewMetadata(statements, known, metadata)
      : await createAccount(statements, { email, password, metadata, provider: 'email' });
    const mail = await writeMail(service, statements, {
      userId: account.id,
      to: email,
      kind: 'confirmation',
      redirectTo,
    });
    return { account, mail };
  });
  mail?.post();
  return { user: describeAccount(account), receipt: receiptOf(service, (mail && repeated) || password) };
}

/** The stored form of the account's password, if it is the one given now. */
async function findRepeatedPassword(statements: Statements, email: string, plain: string): Promise<string | null> {
  const stored = (await findAccountByEmail(statements, email))?.encrypted_password ?? null;
  return (await matchesPassword(plain, stored)) ? stored : null;
}

/**
 * Once two passwords were given for an unconfirmed address, nobody can tell which is its owner's, so neither counts:
 * whoever confirms the address sets a new one afterwards. That holds even if it is too soon for another mail, since the
 * owner may then confirm with the one that the stranger's sign-up has sent.
 */
async function doubtPassword(statements: Statements, email: string, repeated: string | null): Promise<void> {
  await statements.query(
    `update auth.users set encrypted_password = null
     where email = $1 and email_confirmed_at is null and encrypted_password is distinct from $2`,
    [email, repeated],
  );
}

async function renewMetadata(
  statements: Statements,
  known: Account,
  metadata: Record<string, unknown>,
): Promise<Account> {
  await statements.query('update auth.users set raw_user_meta_data = $2, updated_at = now() where id = $1', [
    known.id,
    JSON.stringify(metadata),
  ]);
  return { ...known, raw_user_meta_data: metadata };
}

/** The database writes it as it writes a new one: the order of the fields or the form of a time would tell. */
async function pretendNew(
  statements: Statements,
  { email }: Account,
  metadata: Record<string, unknown>,
): Promise<Account> {
  const id = randomUUID();
  const identity = {
    id: randomUUID(),
    user_id: id,
    provider: 'email',
    provider_id: id,
    identity_data: { ...metadata, email, sub: id },
  };
  const { rows } = await statements.query<Pick<Account, 'raw_user_meta_data' | 'identities' | 'created_at'>>(
    `select $1::jsonb as raw_user_meta_data, now() as created_at, (
       select json_agg(identity) from jsonb_populate_record(null::auth.identities, $2::jsonb || jsonb_build_object(
         'last_sign_in_at', now(), 'created_at', now(), 'updated_at', now()
       )) as identity
     ) as identities`,
    [JSON.stringify(metadata), JSON.stringify(identity)],
  );
  return {
    id,
    email,
    phone: null,
    encrypted_password: null,
    email_change: null,
    email_confirmed_at: null,
    last_sign_in_at: null,
    raw_app_meta_data: { provider: 'email', providers: ['email'] },
    updated_at: rows[0].created_at,
    ...rows[0],
  };
}

export async function resend(service: AccountService, body: Body, { network, redirectTo }: MailSender): Promise<void> {
  if (body.type !== 'signup') throw badInput('Only the mail of a sign-up can be sent again');
  const email = readEmail(body);
  service.mailPace.claim('confirmation', email, network);
  const mail = await service.context.database.transaction(async (statements) => {
    const account = await findAccountByEmail(statements, email);
    if (!account || account.email_confirmed_at) return undefined;
    return writeMail(service, statements, { userId: account.id, to: email, kind: 'confirmation', redirectTo });
  });
  mail?.post();
}

export async function recover(service: AccountService, body: Body, { network, redirectTo }: MailSender): Promise<void> {
  const email = readEmail(body);
  service.mailPace.claim('recovery', email, network);
  const mail = await service.context.database.transaction(async (statements) => {
    const account = await findAccountByEmail(statements, email);
    return account && writeMail(service, statements, { userId: account.id, to: email, kind: 'recovery', redirectTo });
  });
  mail?.post();
}
