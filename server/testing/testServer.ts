import { randomUUID } from 'node:crypto';
import {
  existsSync,
  mkdirSync,
  mkdtempSync,
  readdirSync,
  readFileSync,
  renameSync,
  rmSync,
  statSync,
  utimesSync,
  writeFileSync,
} from 'node:fs';
import { tmpdir } from 'node:os';
import { join, resolve } from 'node:path';
import { createClient, type SupabaseClient, type SupabaseClientOptions, type User } from '@supabase/supabase-js';
import { WebSocket } from 'ws';
import { createAccountService } from '../auth/accountService.ts';
import { openSession, type Session } from '../auth/sessions.ts';
import { openEmbedded } from '../database/embedded.ts';
import { fingerprint, migrate, readSchema } from '../database/migrate.ts';
import { openDatabase } from '../database/open.ts';
import type { Database } from '../database/types.ts';
import { type KeptMail, readMails } from '../mail/keptMails.ts';
import { builtPages } from '../pages/builtPages.ts';
import { readSettings, type Settings } from '../settings.ts';
import { startServer } from '../start.ts';
import { givenBackend } from './givenBackend.ts';

export interface TestServerOptions {
  /** An ordinary Postgres in place of the embedded one. */
  databaseUrl?: string;
  /** Keeps the data after the test, database included; without it everything vanishes. */
  dataDir?: string;
  backendDir?: string;
  /** The built application, by default that of `npm run build`. */
  pagesDir?: string;
  trustProxy?: boolean;
}

export interface TestServer {
  url: string;
  anonKey: string;
  serviceKey: string;
  mailKey: string;
  dataDir: string;
  /** Has all rights. */
  database: Database;
  /** A confirmed account; gives its id. */
  createAccount(email: string, name: string): Promise<string>;
  openSession(userId: string): Promise<Pick<Session, 'access_token' | 'refresh_token'>>;
  /** What the server has mailed, the newest first. */
  mails(): KeptMail[];
  close(): Promise<void>;
}

export async function startTestServer({
  databaseUrl,
  dataDir,
  backendDir,
  pagesDir = 'dist',
  trustProxy = false,
}: TestServerOptions = {}): Promise<TestServer> {
  const given = givenBackend();
  if (given) return given;
  const folder = dataDir ?? mkdtempSync(join(tmpdir(), 'duroz-'));
  const settings: Settings = {
    ...readSettings({ DATA_DIR: folder, DATABASE_URL: databaseUrl, BACKEND_DIR: backendDir }),
    port: 0,
    trustProxy,
    exchangeRatesUrl: process.env.EXCHANGE_RATES_URL,
    supportEmail: process.env.SUPPORT_EMAIL,
    pagesDir: resolve(pagesDir),
  };
  const running = await startServer(settings, {
    openDatabase: databaseUrl || dataDir ? openDatabase : openMigratedCopy,
    openPages: async (context) => ({ routes: builtPages(context) }),
  });
  const { url, secrets, database } = running.context;
  return {
    url,
    anonKey: secrets.anonKey,
    serviceKey: secrets.serviceKey,
    mailKey: secrets.mailKey,
    dataDir: folder,
    database,
    async createAccount(email, name) {
      const { rows } = await database.query<{ id: string }>(
        'insert into auth.users (email, email_confirmed_at, raw_user_meta_data) values ($1, now(), $2) returning id',
        [email, JSON.stringify({ full_name: name })],
      );
      return rows[0].id;
    },
    openSession: (userId) => openSession(createAccountService(running.context), database, userId),
    mails: () => readMails(folder),
    async close() {
      await running.close();
      if (!dataDir) rmSync(folder, { recursive: true, force: true, maxRetries: 5 });
    },
  };
}

const HOUR = 3_600_000;

async function openMigratedCopy({ backendDir }: Settings): Promise<Database> {
  // Read at once: a test file that starts at the same time may put its own copy in this place.
  return openEmbedded({ dump: readFileSync(await migratedCopy(backendDir)).buffer as ArrayBuffer });
}

/** Migrating takes seconds, loading the result takes a moment: tests share one migrated database as a file. */
export async function migratedCopy(backendDir: string): Promise<string> {
  const schema = readSchema(backendDir);
  const file = resolve('.cache', `database-${fingerprint(schema)}.tar`);
  if (!existsSync(file)) {
    mkdirSync(resolve('.cache'), { recursive: true });
    removeOldCopies();
    const database = await openEmbedded();
    await migrate(database, schema);
    // What the log has kept for later is empty, and a third of the file.
    await database.query('set wal_recycle = off; select pg_switch_wal(); checkpoint');
    const unfinished = `${file}.${randomUUID()}`;
    writeFileSync(unfinished, new Uint8Array(await (await database.dump()).arrayBuffer()));
    renameSync(unfinished, file);
    await database.close();
  }
  // What was used lately is not cleared away.
  utimesSync(file, new Date(), new Date());
  return file;
}

/** Every change of a migration leaves a copy of 40 MB behind. */
function removeOldCopies(): void {
  for (const name of readdirSync('.cache').filter((name) => name.startsWith('database-'))) {
    const file = resolve('.cache', name);
    const written = statSync(file, { throwIfNoEntry: false })?.mtimeMs ?? 0;
    if (written < Date.now() - HOUR) rmSync(file, { force: true });
  }
}

/** The ordinary client, not signed in; with the service key it has all rights. */
export function connectClient(
  server: Pick<TestServer, 'url' | 'anonKey'>,
  options: SupabaseClientOptions<'public'> & { key?: string } = {},
): SupabaseClient {
  const { key = server.anonKey, ...others } = options;
  // Node 20 has no websocket of its own.
  return createClient(server.url, key, { realtime: { transport: WebSocket as never }, ...others });
}

export interface SignedUpUser {
  client: SupabaseClient;
  user: Pick<User, 'id' | 'email'>;
}

/** A confirmed account without a password, and the ordinary client with a session of it. */
export async function signUpUser(
  server: TestServer,
  { email = `${randomUUID()}@example.com`, name = 'Анна Лесная' }: { email?: string; name?: string } = {},
): Promise<SignedUpUser> {
  const id = await server.createAccount(email, name);
  const client = connectClient(server, { auth: { persistSession: false, autoRefreshToken: false } });
  const { error } = await client.auth.setSession(await server.openSession(id));
  if (error) throw error;
  return { client, user: { id, email } };
}
