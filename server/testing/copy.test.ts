/*
 * Runs the copy program and whole servers against each other, to show that an installation keeps
 * its rows, files, sessions and counters when it moves, and that a wrong pair of folder and
 * database is refused at the start. One temporary folder and one ordinary Postgres serve the whole
 * module. They are made while it loads and go after the last test, so a test has to pick
 * subfolders and databases that no other test uses.
 */
import { execFile, execFileSync } from 'node:child_process';
import { randomUUID } from 'node:crypto';
import { mkdtempSync, rmSync, writeFileSync } from 'node:fs';
import { tmpdir } from 'node:os';
import { join } from 'node:path';
import { promisify } from 'node:util';
import type { Session, SupabaseClient } from '@supabase/supabase-js';
import { afterAll, expect, test } from 'vitest';
import { call, dataOf, makeTeam, signUp } from '../../supabase/tests/people.ts';
import type { Database } from '../database/types.ts';
import { findPostgres, startOrdinaryPostgres } from './ordinaryPostgres.ts';
import { connectClient, signUpUser, startTestServer, type TestServerOptions } from './testServer.ts';

const backendDir = join(import.meta.dirname, 'backend');
const folder = mkdtempSync(join(tmpdir(), 'duroz-copies-'));
const postgres = await startOrdinaryPostgres();
afterAll(async () => {
  await postgres.close();
  rmSync(folder, { recursive: true });
});

/** What `npm run copy -- <target>` runs. */
function copy(target: string, { dataDir, databaseUrl = '' }: TestServerOptions) {
  const env = { ...process.env, DATA_DIR: dataDir, DATABASE_URL: databaseUrl };
  // Runs as a process of its own. The promise rejects when the program ends with an exit code
  // other than zero, so a failed copy fails the test at the `await`.
  return promisify(execFile)(process.execPath, ['--import', 'tsx', 'server/copy.ts', target], { env });
}

/**
 * Takes a picture of the database that `toEqual` can compare: the rows of each table as text,
 * under the table's name. Sorting by that text matters, because a copy need not keep the order in
 * which rows lie on disk.
 */
async function allRows(database: Database): Promise<Record<string, unknown[]>> {
  // `%I` quotes a name where it needs quotes, so the result can stand in the next query as it is.
  const { rows: tables } = await database.query<{ name: string }>(
    `select format('%I.%I', schemaname, tablename) as name from pg_tables
     where schemaname in ('public', 'auth', 'storage') order by 1`,
  );
  const found: Record<string, unknown[]> = {};
  for (const { name } of tables) {
    const { rows } = await database.query<{ row: string }>(`select row::text from ${name} as row order by 1`);
    found[name] = rows.map(({ row }) => row);
  }
  return found;
}

async function writeToSupport(client: SupabaseClient): Promise<string> {
  const letter = { id: randomUUID(), topic: 'other', contact: 'anna@example.com', message: 'Где накладная?' };
  return (await dataOf(client.functions.invoke('support-ticket', { body: letter }))).ticketId;
}

test('an installation moves to an ordinary Postgres and back, and its people just go on', async () => {
  let place: TestServerOptions = { dataDir: join(folder, 'first') };
  const first = await startTestServer(place);
  const { Анна: anna, Борис: boris } = await signUp(first, 'Анна', 'Борис');
  const team = await makeTeam(anna, boris);
  const chat = await call(anna, 'ensure_team_group_conversation', { p_workspace_id: team });
  const path = `team-chat/${team}/${chat}/plan.jpg`;
  const files = (client: SupabaseClient) => client.storage.from('chat-attachments');
  await dataOf(files(anna.client).upload(path, new Blob(['план']), { contentType: 'image/jpeg' }));
  expect(await writeToSupport(anna.client)).toBe('D-1');
  // Values that a careless copy would bend: the word `null`, which must not become an empty
  // column, a line separator, quotes and a backslash, and a list whose elements hold braces and a
  // comma or nothing at all.
  await first.database.query(
    "insert into public.tasks (workspace_id, title, repeat_rule, depends_on) values ($1, $2, 'null', $3)",
    [team, 'Кабель «ВВГ»\u2028\n"3×2.5"\\', ['{a,b}', '']],
  );
  // A notice of a kind that has gone since.
  await first.database.query(`
    do $$
    declare
      check_of_types constant text := (
        select pg_get_constraintdef(oid) from pg_constraint where conname = 'notifications_type_check'
      );
    begin
      alter table public.notifications drop constraint notifications_type_check;
      insert into public.notifications (user_id, type, title) select id, 'greeting', 'Привет' from auth.users;
      execute 'alter table public.notifications add constraint notifications_type_check ' || check_of_types;
    end $$`);
  // Taken after the last write and before the server closes, so both moves below are measured
  // against the same rows.
  const rows = await allRows(first.database);
  const { session } = (await anna.client.auth.getSession()).data;
  await first.close();

  // The first round moves from the folder to the ordinary Postgres. The second has no address, so
  // `databaseUrl` is undefined and the data moves back into a folder. `place` goes along, which
  // makes each copy start from the result of the one before.
  for (const [letter, databaseUrl] of [['D-2', await postgres.createDatabase()], ['D-3']] as const) {
    const dataDir = join(folder, letter);
    await copy(dataDir, place);
    place = { dataDir, databaseUrl };
    const server = await startTestServer(place);
    // Has to come before the session and the letter, which write rows of their own.
    expect(await allRows(server.database)).toEqual(rows);
    const client = connectClient(server, { auth: { persistSession: false, autoRefreshToken: false } });
    // The session was opened at the first installation. It is accepted here only if the copy
    // brought along what the server checks it against.
    expect((await client.auth.setSession(session as Session)).error).toBeNull();
    expect(await (await dataOf(files(client).download(path))).text()).toBe('план');
    expect(await writeToSupport(client)).toBe(letter);
    // Takes back what this round wrote, or the next comparison with `rows` would fail. The counter
    // of the letters stays where it is: ticket 2 is deleted, and yet the next letter must be
    // `D-3`.
    await server.database.query(
      'delete from public.support_tickets where number > 1; update public.account_uses set times = 1',
    );
    await server.close();
  }
});

test('a database restored without the rights of its roles is refused, and its rows can still be copied', async () => {
  const whole = await postgres.createDatabase();
  const restored = await postgres.createDatabase();
  const server = await startTestServer({ databaseUrl: whole, dataDir: join(folder, 'dumped'), backendDir });
  const { user } = await signUpUser(server);
  await server.close();
  const program = (name: string) => join(findPostgres() as string, name);
  // The dump holds tables and rows but no grants, which is the state that the server has to
  // notice.
  const dump = execFileSync(program('pg_dump'), ['--no-privileges', whole]);
  execFileSync(program('psql'), ['-q', restored], { input: dump, stdio: ['pipe', 'ignore', 'pipe'] });

  // The same folder that `whole` was started with, so the refusal concerns the missing rights and
  // not a folder that belongs to another database.
  const dataDir = join(folder, 'dumped');
  await expect(startTestServer({ databaseUrl: restored, dataDir, backendDir })).rejects.toThrow('without its roles');
  execFileSync(program('psql'), ['-q', restored, '-c', 'create role duroz login']);
  // The same database, entered as a role that may log in but does not own the tables.
  const asDuroz = restored.replace('postgres@', 'duroz@');
  await expect(startTestServer({ databaseUrl: asDuroz, dataDir, backendDir })).rejects.toThrow('the role "postgres"');
  await copy(join(folder, 'rescued'), { databaseUrl: restored, dataDir });
  const rescued = await startTestServer({ dataDir: join(folder, 'rescued'), backendDir });
  expect((await rescued.database.query('select id from auth.users', [])).rows).toEqual([{ id: user.id }]);
  await rescued.close();
});

test('folder and database start with each other only', async () => {
  const [first, second] = [await postgres.createDatabase(), await postgres.createDatabase()];
  const start = async (name: string, databaseUrl?: string) =>
    (await startTestServer({ dataDir: join(folder, name), databaseUrl, backendDir })).close();
  // The first start ties the two together. The starts that follow try the wrong pairs: another
  // database, no database, a database already tied to `two`, and a new folder with a used
  // database.
  await start('one', first);
  await expect(start('one', second)).rejects.toThrow('npm run copy');
  await expect(start('one')).rejects.toThrow('DATABASE_URL, which is not set');
  await start('two', second);
  await expect(start('one', second)).rejects.toThrow('npm run copy');
  await expect(start('mistyped', first)).rejects.toThrow('another DATA_DIR');
  // The right pair still starts, so the refusals before it have changed nothing.
  await start('one', first);
});

test('a folder of another version of the embedded database is told from a damaged one', async () => {
  const dataDir = join(folder, 'old');
  await (await startTestServer({ dataDir, backendDir })).close();
  // Postgres keeps its major version in this file, so changing it alone makes a healthy folder
  // look like one of another version.
  writeFileSync(join(dataDir, 'database/PG_VERSION'), '12');
  await expect(startTestServer({ dataDir, backendDir })).rejects.toThrow(/written by Postgres 12.*npm run copy/);
});
