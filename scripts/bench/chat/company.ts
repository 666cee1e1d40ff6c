/*
 * Builds a large chat company in a database and hands back connected clients for its people. A
 * server in this process fills the data and is closed, then a child process serves the same data
 * directory while the clients stay here. People are kept in the order of their ids, and that order
 * ties together the tokens, the clients and the chats' members. The caller must run close at the
 * end, which stops the child and removes the directory.
 */
import { fork } from 'node:child_process';
import { once } from 'node:events';
import { mkdtempSync, rmSync } from 'node:fs';
import { tmpdir } from 'node:os';
import { join } from 'node:path';
import type { Database } from '../../../server/database/types.ts';
import { connectClient, startTestServer } from '../../../server/testing/testServer.ts';
import type { Person } from '../../../supabase/tests/people.ts';

const PEOPLE = 500;
const OLD_MESSAGES = 2000;

/**
 * The workspaceId is null for the direct chat, which belongs to no workspace.
 */
export interface Chat {
  id: string;
  workspaceId: string | null;
  people: Person[];
}

/**
 * The chats hold slices of the same list of people, so one client can be in several chats: the
 * first person is in the direct chat and in each team.
 */
export interface Company {
  people: Person[];
  /** Of the first two people. */
  direct: Chat;
  /** By their size. */
  teams: Record<number, Chat>;
  close(): Promise<void>;
}

/** 500 people, every other one with a phone for pushes, on a server in a process of its own that keeps its data on disk. */
export async function openCompany(teamSizes: number[], databaseUrl?: string): Promise<Company> {
  const dataDir = mkdtempSync(join(tmpdir(), 'duroz-bench-'));
  const filling = await startTestServer({ dataDir, databaseUrl });
  const ids = await addPeople(filling.database);
  // Sessions are opened one after another, so tokens[i] belongs to ids[i]; the clients below look
  // their token up by that index.
  const tokens: string[] = [];
  for (const id of ids) tokens.push((await filling.openSession(id)).access_token);
  const directId = await addDirectChat(filling.database, ids[0], ids[1]);
  const teams = [];
  // Teams overlap, as each takes the first people of the list: sizes 10 and 100 share ten. A size
  // above 500 gives a team of 500.
  for (const size of teamSizes) teams.push({ size, ...(await addTeam(filling.database, ids.slice(0, size))) });
  // Refreshes the planner's statistics after the bulk inserts, so that queries are planned for the
  // filled tables.
  await filling.database.query('analyze');
  await filling.close();

  const script = join(import.meta.dirname, '../../../server/testing/serverProcess.ts');
  // The child runs a TypeScript file, for which tsx has to be loaded into it first.
  const serving = fork(script, [dataDir, '', databaseUrl ?? ''], { execArgv: ['--import', 'tsx'] });
  // The child's first message describes the running server, and the clients can't connect before
  // it comes.
  const [server] = await once(serving, 'message');
  const people = ids.map((id, index) => ({
    id,
    client: connectClient(server, { accessToken: async () => tokens[index] }),
  }));
  return {
    people,
    direct: { id: directId, workspaceId: null, people: people.slice(0, 2) },
    teams: Object.fromEntries(teams.map(({ size, ...chat }) => [size, { ...chat, people: people.slice(0, size) }])),
    // The order matters: channels are left while the server still answers, and the directory goes
    // only after the process has exited and can't write to it.
    async close() {
      await Promise.all(people.map(({ client }) => client.removeAllChannels()));
      serving.kill();
      await once(serving, 'exit');
      rmSync(dataDir, { recursive: true });
    },
  };
}

async function addPeople(database: Database): Promise<string[]> {
  const { rows } = await database.query<{ id: string }>(
    `insert into auth.users (email, email_confirmed_at)
     select number || '@example.com', now() from generate_series(1, ${PEOPLE}) as number returning id`,
  );
  const ids = rows.map(({ id }) => id);
  // No push service is set up, so the job does all its work but the sending.
  await database.query(
    `insert into push_tokens (token, user_id, platform) select id, id, 'android' from unnest($1::uuid[]) as id`,
    [ids.filter((_, index) => index % 2)],
  );
  return ids;
}

async function addDirectChat(database: Database, one: string, other: string): Promise<string> {
  const { rows } = await database.query<{ id: string }>(
    `insert into team_conversations (kind, member_lo, member_hi) values ('direct', $1, $2) returning id`,
    [one, other].sort(),
  );
  return rows[0].id;
}

/** With a history that everybody has read. */
function addTeam(database: Database, people: string[]) {
  // The last person is the owner and gets no row in team_members; a team of one has an owner and
  // no members.
  const [members, owner] = [people.slice(0, -1), people.at(-1)];
  return database.transaction(async (statements) => {
    // Ordinary triggers and foreign key checks stay off until this transaction ends, so whatever a
    // trigger would add has to be written by the statement itself.
    await statements.query('set local session_replication_role = replica');
    // The parts of one statement don't see each other's inserts in the tables, so ids are passed
    // on through returning. Messages are 1 to 2000 minutes old and the read marks, the owner's
    // included, carry the present time, so no message is newer than a mark.
    const { rows } = await statements.query<{ id: string; workspaceId: string }>(
      `with space as (insert into workspaces (owner_id, type, name) values ($1, 'team', 'Стройка') returning id),
       members as (
         insert into team_members (workspace_id, team_owner_id, member_id, status)
         select space.id, $1, member, 'active' from space, unnest($2::uuid[]) as member
       ),
       chat as (insert into team_conversations (kind, workspace_id) select 'team', id from space returning *),
       history as (
         insert into team_chat_messages (conversation_id, workspace_id, author_id, author_name, ciphertext, nonce, created_at)
         select id, workspace_id, $1, 'Анна', '{"text":"Да","attachments":[]}', 'plain', now() - age * interval '1 minute'
         from chat, generate_series(1, ${OLD_MESSAGES}) as age
       ),
       marks as (insert into conversation_reads select person, id, now() from chat, unnest($2 || $1::uuid) as person)
       select id, workspace_id as "workspaceId" from chat`,
      [owner, members],
    );
    return rows[0];
  });
}
