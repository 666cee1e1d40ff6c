/*
 * Gives a backend that is already running the shape of a `TestServer`. Accounts and sessions go
 * through its auth service, as for ordinary users, while the direct connection to Postgres does
 * what users cannot: confirm an address and find the email behind an id. One shared password lets
 * `openSession` work from the id alone, so it fits only accounts that `createAccount` made.
 */
import { setTimeout as wait } from 'node:timers/promises';
import { AuthClient } from '@supabase/supabase-js';
import { openPool } from '../database/pooled.ts';
import type { TestServer } from './testServer.ts';

const PASSWORD = 'Проверка-1234';

/** A backend that runs already, such as a project on the hosted platform. The address of its Postgres has all rights. */
export function givenBackend(environment: NodeJS.ProcessEnv = process.env): TestServer | null {
  const {
    TEST_BACKEND_URL: url,
    TEST_BACKEND_ANON_KEY: anonKey = '',
    TEST_BACKEND_SERVICE_KEY: serviceKey = '',
  } = environment;
  if (!url) return null;
  const database = openPool(environment.TEST_DATABASE_URL ?? '');
  // A new client for each call, so one person's session does not replace another's.
  const auth = () =>
    new AuthClient({
      url: `${url}/auth/v1`,
      headers: { apikey: anonKey },
      persistSession: false,
      autoRefreshToken: false,
    });

  async function emailOf(userId: string): Promise<string> {
    const { rows } = await database.query<{ email: string }>('select email from auth.users where id = $1', [userId]);
    return rows[0].email;
  }

  return {
    url,
    anonKey,
    serviceKey,
    database,
    async createAccount(email, name) {
      const account = { email, password: PASSWORD, options: { data: { full_name: name } } };
      let answer = await auth().signUp(account);
      // Newcomers are let in at a pace that spares the mail server.
      while (answer.error?.status === 429) {
        // Only a 429 is tried again, without a limit on the tries; other errors are thrown below.
        await wait(5000);
        answer = await auth().signUp(account);
      }
      const { data, error } = answer;
      if (error || !data.user) throw error ?? new Error('No account was made');
      // Confirms the address directly, since `mails` has no letter to offer here.
      await database.query('update auth.users set email_confirmed_at = now() where id = $1', [data.user.id]);
      return data.user.id;
    },
    async openSession(userId) {
      const { data, error } = await auth().signInWithPassword({ email: await emailOf(userId), password: PASSWORD });
      if (error) throw error;
      return data.session;
    },
    mailKey: '',
    dataDir: '',
    mails: () => [],
    close: () => database.close(),
  };
}
