/*
 * Checks that a person's lists stay about as quick when many other spaces share the tables. Two
 * databases on one Postgres are filled alike, one with a single space and one with 200, and each
 * gets a server of its own. Every list is then requested over HTTP as the same person from both,
 * and the best times are compared. A list that is too slow makes the result false, while one whose
 * answers can't be compared stops the run with an error.
 */
import { Client } from 'pg';
import { type OrdinaryPostgres, startOrdinaryPostgres } from '../../server/testing/ordinaryPostgres.ts';
import { startTestServer, type TestServer } from '../../server/testing/testServer.ts';
import { fillSpaces } from './rows/fillSpaces.ts';

/**
 * The largest allowed ratio of the two times: a list that takes 2 ms alone may take up to 6 ms
 * beside others.
 */
const MOST_TIMES_SLOWER = 3;
const ROUNDS = 25;

/** What the application reads for one person, as its client asks for it. Words in braces are ids of their space. */
const LISTS: Record<string, string> = {
  'own spaces': 'workspaces?select=*&order=type.asc',
  'members of the space': 'team_members?workspace_id=eq.{space}&status=eq.active',
  'names of the members': 'profiles?select=id,full_name,avatar_url&id=in.({person},{colleague})',
  tasks: 'tasks?workspace_id=eq.{space}&is_archived=eq.false&order=id.asc&limit=500',
  'newest tasks': 'tasks?workspace_id=eq.{space}&order=updated_at.desc&limit=50',
  'people on the tasks':
    'entity_assignees?workspace_id=eq.{space}&entity_type=eq.task&order=entity_id,user_id&limit=500',
  'own assignments': 'entity_assignees?user_id=eq.{person}&status=eq.accepted',
  'comments of a task': 'comments?entity_type=eq.task&entity_id=eq.{task}&order=created_at.asc',
  stock: 'assets?workspace_id=eq.{space}&is_archived=eq.false&order=sort_order,name,id&limit=500',
  sections: 'asset_sections?workspace_id=eq.{space}&order=sort_order,id',
  'newest movements': 'inventory_events?workspace_id=eq.{space}&order=created_at.desc,id&limit=500',
  'movements of an item': 'inventory_events?asset_id=eq.{asset}&order=created_at.desc&limit=50',
  'materials of a task': 'inventory_events?select=id,note&workspace_id=eq.{space}&task_id=eq.{task}',
  documents: 'documents?workspace_id=eq.{space}&is_archived=eq.false&order=created_at.desc,id&limit=100',
  'versions of a document':
    'document_versions?document_id=eq.{document}&workspace_id=eq.{space}&order=created_at.desc,id',
  'history of the space':
    'activity_log?or=(workspace_id.eq.{space},and(workspace_id.is.null,details->>workspace_id.eq.{space}))&order=created_at.desc,id&limit=100',
  'history of a task': 'activity_log?entity_type=eq.task&entity_id=eq.{task}&order=created_at.desc',
  'unread notices': 'notifications?user_id=eq.{person}&is_read=eq.false&order=created_at.desc&limit=40',
  "the assistant's thread":
    'chat_messages?workspace_id=eq.{space}&user_id=eq.{person}&entity_id=is.null&order=created_at.desc&limit=50',
  'direct chats': 'team_conversations?kind=eq.direct&order=updated_at.desc&limit=50',
  'newest messages of a chat': 'team_chat_messages?conversation_id=eq.{chat}&order=created_at.desc,id.desc&limit=60',
  'messages of others in all chats':
    'team_chat_messages?select=conversation_id,created_at&conversation_id=in.({chat},{directChat})&author_id=neq.{person}&order=created_at.desc&limit=500',
  'how far others have read': 'conversation_reads?conversation_id=eq.{chat}',
};

/**
 * Ids are computed from names by md5, whose 32 hex digits make a uuid, so no lookup is needed and
 * both databases give the same ones. The names must match those used in filling. The quotes keep
 * the capital letter in directChat, which the placeholder of that name needs.
 */
const IDS = `select md5('space 1')::uuid as space, md5('person 1 1')::uuid as person, md5('person 1 2')::uuid as colleague,
  md5('task 1 7')::uuid as task, md5('asset 1 7')::uuid as asset, md5('document 1 7')::uuid as document,
  md5('chat 1')::uuid as chat, md5('chat 1 1 1')::uuid as "directChat"`;

/** The time of each list must grow with what it answers, not with what others keep in the same tables. */
export async function compareDatabase(): Promise<boolean> {
  const postgres = await startOrdinaryPostgres();
  const alone = await startFilledServer(postgres, 1);
  const crowded = await startFilledServer(postgres, 200);
  let holds = true;
  try {
    console.log('Lists of one person: alone, and beside 200 spaces with 1,000,000 messages');
    for (const [name, address] of Object.entries(LISTS)) {
      // The second request series starts after the first has ended, so the two servers don't
      // compete for the machine.
      const [small, large] = [await measure(alone, address), await measure(crowded, address)];
      // An empty answer would time nothing, and differing row counts would compare different work,
      // so either ends the run; the servers are still closed below.
      if (small.rows === 0 || large.rows !== small.rows) {
        throw new Error(`${name}: ${small.rows} rows alone, ${large.rows} beside others`);
      }
      const ratio = large.milliseconds / small.milliseconds;
      // Once false it stays false, but the loop goes on, so the remaining lists are measured and
      // printed too.
      holds &&= ratio <= MOST_TIMES_SLOWER;
      const times = `${small.milliseconds.toFixed(1)} → ${large.milliseconds.toFixed(1)} ms`;
      console.log(`${ratio <= MOST_TIMES_SLOWER ? ' ' : '✗'} ${name.padEnd(36)} ×${ratio.toFixed(1)}  ${times}`);
    }
  } finally {
    // Both servers use this Postgres, so it is stopped after them.
    await Promise.all([alone.close(), crowded.close()]);
    await postgres.close();
  }
  return holds;
}

async function startFilledServer(postgres: OrdinaryPostgres, spaces: number): Promise<TestServer> {
  const databaseUrl = await postgres.createDatabase();
  const server = await startTestServer({ databaseUrl });
  // Over a connection of its own: the server's would not wait so long.
  const client = new Client({ connectionString: databaseUrl });
  await client.connect();
  // One transaction: if any part of the filling fails, none of its rows stay.
  await client.query(`begin; ${fillSpaces(spaces)}; commit`);
  // Sent by itself, since vacuum can't run inside a transaction. It leaves fresh statistics and a
  // visibility map, so that the measured queries don't depend on when autovacuum comes by.
  await client.query('vacuum analyze');
  await client.end();
  return server;
}

/** The quickest of many requests: the others also waited for whatever else the machine does. */
async function measure(server: TestServer, list: string): Promise<{ milliseconds: number; rows: number }> {
  const ids = (await server.database.query<Record<string, string>>(IDS)).rows[0];
  // Requests carry this person's own token, so the time includes whatever access rules the
  // database applies to them.
  const session = await server.openSession(ids.person);
  // Each word in braces is replaced by the column of that name from IDS: {space} becomes the id of
  // space 1. A name without a column would end up as the text undefined.
  const address = `${server.url}/rest/v1/${list.replace(/\{(\w+)\}/g, (_, name) => ids[name])}`;
  const headers = { apikey: server.anonKey, Authorization: `Bearer ${session.access_token}` };
  // Starts at infinity so that the first round always replaces it; rounds of 9, 4 and 6 ms give 4.
  let milliseconds = Number.POSITIVE_INFINITY;
  let rows = 0;
  for (let round = 0; round < ROUNDS; round++) {
    const started = performance.now();
    const answer = await fetch(address, { headers });
    // The body is read before the clock stops, so the time covers the whole answer and its
    // parsing, not just the headers.
    const body = await answer.json();
    milliseconds = Math.min(milliseconds, performance.now() - started);
    // An error answer has an object with a message as its body, not an array of rows, so it is
    // thrown before its length is taken.
    if (!answer.ok) throw new Error(`${list}: ${body.message}`);
    rows = body.length;
  }
  return { milliseconds, rows };
}
