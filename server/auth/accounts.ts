/*
 * Reads and writes accounts in auth.users together with the ways to sign in kept in
 * auth.identities. Both lookups share one select, so an account arrives with its identities
 * nested. Creating one takes several statements in a row, so a caller that needs them to succeed
 * or fail together passes a transaction.
 */
import type { Statements } from '../database/types.ts';

/**
 * The dates are strings here, unlike those of Account, because these rows arrive inside a JSON
 * column.
 */
interface IdentityRow {
  id: string;
  provider: string;
  provider_id: string;
  identity_data: Record<string, unknown>;
  last_sign_in_at: string | null;
  created_at: string;
  updated_at: string;
}

export interface Account {
  id: string;
  email: string;
  phone: string | null;
  encrypted_password: string | null;
  email_change: string | null;
  email_confirmed_at: Date | null;
  last_sign_in_at: Date | null;
  raw_app_meta_data: { provider?: string; providers?: string[] };
  raw_user_meta_data: Record<string, unknown>;
  created_at: Date;
  updated_at: Date;
  identities: IdentityRow[];
}

/**
 * json_agg over no rows gives null; coalesce turns that into an empty list, so describeAccount can
 * map identities without a check.
 */
const ACCOUNT = `
  select users.*, coalesce(
    (select json_agg(identities order by created_at) from auth.identities where user_id = users.id), '[]'
  ) as identities
  from auth.users`;

export async function findAccount(statements: Statements, id: string): Promise<Account | undefined> {
  return (await statements.query<Account>(`${ACCOUNT} where id = $1`, [id])).rows[0];
}

export async function findAccountByEmail(statements: Statements, email: string): Promise<Account | undefined> {
  return (await statements.query<Account>(`${ACCOUNT} where email = $1`, [email])).rows[0];
}

interface NewAccount {
  email: string;
  password: string | null;
  metadata: Record<string, unknown>;
  provider: 'email' | 'google';
  providerId?: string;
}

export async function createAccount(statements: Statements, account: NewAccount): Promise<Account> {
  const { email, password, metadata, provider } = account;
  const created = await statements.query<{ id: string }>(
    `insert into auth.users (email, encrypted_password, raw_user_meta_data, raw_app_meta_data)
     values ($1, $2, $3, $4) returning id`,
    [email, password, JSON.stringify(metadata), JSON.stringify({ provider, providers: [provider] })],
  );
  const { id } = created.rows[0];
  // Without a providerId the account's own id stands in, as provider_id and as sub. The email is
  // spread last and wins over one in metadata.
  await linkIdentity(statements, id, provider, account.providerId ?? id, { ...metadata, email });
  return (await findAccount(statements, id)) as Account;
}

/** A way to sign in that leads to this account. */
export async function linkIdentity(
  statements: Statements,
  userId: string,
  provider: string,
  providerId: string,
  data: Record<string, unknown>,
): Promise<void> {
  // Linking the same provider and provider_id again refreshes the data and the sign-in time but
  // leaves user_id as it was.
  await statements.query(
    `insert into auth.identities (user_id, provider, provider_id, identity_data, last_sign_in_at)
     values ($1, $2, $3, $4, now())
     on conflict (provider, provider_id) do update set identity_data = excluded.identity_data, last_sign_in_at = now()`,
    [userId, provider, providerId, JSON.stringify({ ...data, sub: providerId })],
  );
  // Has to follow the insert, since it rebuilds the list from the identities. The || replaces just
  // the providers key: {provider: email, providers: [email]} becomes {provider: email, providers:
  // [email, google]} once google is linked.
  await statements.query(
    `update auth.users set raw_app_meta_data = raw_app_meta_data || jsonb_build_object('providers',
       (select jsonb_agg(provider order by created_at) from auth.identities where user_id = $1)) where id = $1`,
    [userId],
  );
}

/** An account as the client library knows it. */
export function describeAccount(account: Account): Record<string, unknown> {
  // Fields are picked by name, which keeps encrypted_password out of the answer. In each identity
  // provider_id goes out as id, and the row's own id as identity_id.
  return {
    id: account.id,
    aud: 'authenticated',
    role: 'authenticated',
    email: account.email,
    phone: account.phone ?? '',
    ...(account.email_change ? { new_email: account.email_change } : {}),
    ...(account.email_confirmed_at
      ? { email_confirmed_at: account.email_confirmed_at, confirmed_at: account.email_confirmed_at }
      : {}),
    ...(account.last_sign_in_at ? { last_sign_in_at: account.last_sign_in_at } : {}),
    app_metadata: account.raw_app_meta_data,
    user_metadata: account.raw_user_meta_data,
    identities: account.identities.map(({ id, provider_id, ...identity }) => ({
      ...identity,
      identity_id: id,
      id: provider_id,
      user_id: account.id,
      email: identity.identity_data.email,
    })),
    is_anonymous: false,
    created_at: account.created_at,
    updated_at: account.updated_at,
  };
}
