/*
 * Times requests through the server against the same SQL sent straight to the database, first on
 * an ordinary Postgres with the server in a child process, then on the embedded one with
 * everything in this process. Each setup hands `compareRequests` the server's address and key, a
 * database handle and a way to send a bare statement. That fills the tables, plans statements with
 * the server's own modules and passes pairs of calls to `compare`, which sets the ratio of their
 * medians against a limit. The outcome is true only when all ratios on both databases keep within
 * their limits.
 */
import { fork } from 'node:child_process';
import { once } from 'node:events';
import { mkdtempSync, readFileSync, rmSync } from 'node:fs';
import { Agent, request } from 'node:http';
import { tmpdir } from 'node:os';
import { join } from 'node:path';
import { text } from 'node:stream/consumers';
import { Client } from 'pg';
import { openPool } from '../../server/database/pooled.ts';
import type { Database, Statement } from '../../server/database/types.ts';
import { openCatalogue } from '../../server/rest/catalogue.ts';
import { readTableRequest } from '../../server/rest/tableRequest.ts';
import { insertRows, readRows } from '../../server/rest/tableStatements.ts';
import { startOrdinaryPostgres } from '../../server/testing/ordinaryPostgres.ts';
import { startTestServer } from '../../server/testing/testServer.ts';

const TESTING = join(import.meta.dirname, '../../server/testing');
const BACKEND = join(TESTING, 'backend');
const ROUNDS = 400;
/** By then the code of server and client is compiled, as on a server that has run for a while. */
const ROUNDS_UNTIL_COMPILED = 5000;
const PAGE = '/rest/v1/goods?select=*&order=id&limit=500';

/**
 * Sent without values, because Postgres takes several statements in one text only when no
 * parameters are bound. The closing `analyze` gives the query planner statistics on the 5000 new
 * rows.
 */
const GOODS = `
  insert into auth.users (id) values ('11111111-1111-4111-8111-111111111111');
  insert into goods (owner_id, name, quantity, details)
  select '11111111-1111-4111-8111-111111111111', 'Кабель ' || number, number, '{"shelf": "left"}'
  from generate_series(1, 5000) number;
  analyze goods;`;

interface Served {
  url: string;
  serviceKey: string;
}

/** The bare statement: all that the server puts around it is its own cost. */
type SendStraight = (statement: Statement) => Promise<unknown>;

/** What a request through the server takes beyond the same statement sent straight to the same database. */
export async function compareServer(): Promise<boolean> {
  // The array awaits one run after the other, so they don't compete for the machine, and the
  // second still runs and prints when the first misses its aim.
  return [await onOrdinaryPostgres(), await onEmbeddedPostgres()].every(Boolean);
}

async function onOrdinaryPostgres(): Promise<boolean> {
  console.log('On an ordinary Postgres');
  const postgres = await startOrdinaryPostgres();
  const address = await postgres.createDatabase();
  const serving = fork(join(TESTING, 'serverProcess.ts'), ['', BACKEND, address], { execArgv: ['--import', 'tsx'] });
  // Waiting for the child's first message keeps requests from going out before its address and key
  // are known.
  const [server] = (await once(serving, 'message')) as [Served];
  const database = openPool(address);
  const client = new Client({ connectionString: address });
  await client.connect();

  const isQuick = await compareRequests(server, database, ({ sql, values }) => client.query(sql, values));
  // Has to be read while the child is alive, since its entry under `/proc` goes away with it.
  console.log(`  memory of the server: ${memoryOf(serving)} MB`);

  await client.end();
  await database.close();
  serving.kill();
  // `kill` only sends the signal. Postgres is closed once the child has really gone, and its
  // connections with it.
  await once(serving, 'exit');
  await postgres.close();
  return isQuick;
}

/** Nothing outside its process reaches this database, so client and server share one. */
async function onEmbeddedPostgres(): Promise<boolean> {
  console.log('On the embedded Postgres');
  const dataDir = mkdtempSync(join(tmpdir(), 'duroz-bench-'));
  const server = await startTestServer({ dataDir, backendDir: BACKEND });
  const { database } = server;

  const isQuick = await compareRequests(server, database, ({ sql, values }) => database.query(sql, values));
  console.log(`  memory of server, database and client: ${memoryOf(process)} MB`);

  await server.close();
  rmSync(dataDir, { recursive: true });
  return isQuick;
}

async function compareRequests(server: Served, database: Database, sendStraight: SendStraight): Promise<boolean> {
  await database.query(GOODS);
  const planWith = openCatalogue(database);
  const askedBy = (path: string) => readTableRequest(new URL(path, server.url).searchParams, {});
  // Planned once and reused, so only the served side reads the request anew in each round.
  const page = await planWith((names) => readRows(names, 'goods', askedBy(PAGE)));
  // One counter for both sides, so no id is sent twice: in the first insert comparison straight
  // takes 1, 3, 5 and served 2, 4, 6.
  let id = 0;
  const nextRow = () => JSON.stringify({ id: ++id, amount: 12.5 });
  const planInsert = () => {
    const sent = { json: nextRow(), keys: ['id', 'amount'], isList: false };
    return planWith((names) => insertRows(names, 'ledger', askedBy('/'), sent));
  };

  const agent = new Agent({ keepAlive: true });
  const sendServed = senderTo(server, agent);
  const served = () => sendServed('/rest/v1/ledger', 'POST', nextRow());
  const isQuick = [
    await compare('a page of 500 rows', 1.5, { straight: () => sendStraight(page), served: () => sendServed(PAGE) }),
    await compare('a single insert, just after the start', 2, {
      // Each row has a new id, so the statement is planned again each time, and this planning
      // counts towards the straight time.
      straight: async () => sendStraight(await planInsert()),
      served,
    }),
  ];

  const { sql } = await planInsert();
  // Here the SQL text stays the same and only its one parameter changes: the row as JSON, wrapped
  // in a list.
  const straight = () => sendStraight({ sql, values: [`[${nextRow()}]`] });
  for (let round = 0; round < ROUNDS_UNTIL_COMPILED; round++) await straight().then(served);
  isQuick.push(await compare('a single insert, later on', 2, { straight, served }));
  agent.destroy();
  return isQuick.every(Boolean);
}

/** Over a connection that stays open, like the one to the database; `fetch` would add more than the server does. */
function senderTo({ url, serviceKey }: Served, agent: Agent) {
  const headers = {
    apikey: serviceKey,
    'content-type': 'application/json',
    'accept-encoding': 'gzip',
  };
  return async (path: string, method = 'GET', body = '') => {
    const [answer] = await once(request(url + path, { agent, method, headers }).end(body), 'response');
    // Reading to the end counts the transfer in the time and frees the kept connection for the
    // next request.
    const said = await text(answer);
    // A refusal would be quicker than any answer.
    if (answer.statusCode >= 300) throw new Error(`${method} ${path}: ${said}`);
  };
}

interface Compared {
  straight(): Promise<unknown>;
  served(): Promise<unknown>;
}

/** In turns, so that whatever else the machine does slows down both. */
async function compare(what: string, limit: number, { straight, served }: Compared): Promise<boolean> {
  const times = { straight: [] as number[], served: [] as number[] };
  for (let round = 0; round < ROUNDS; round++) {
    times.straight.push(await timeOf(straight));
    times.served.push(await timeOf(served));
  }
  const [without, through] = [median(times.straight), median(times.served)];
  // With medians of 0.40 ms straight and 0.70 ms served the ratio is 1.75, which passes a limit of
  // 2 but not one of 1.5.
  const ratio = through / without;
  const mark = ratio <= limit ? ' ' : '✗';
  console.log(
    `${mark} ${what}: ${without.toFixed(2)} → ${through.toFixed(2)} ms, ×${ratio.toFixed(2)} (aim: ${limit})`,
  );
  return ratio <= limit;
}

async function timeOf(work: () => Promise<unknown>): Promise<number> {
  const started = performance.now();
  await work();
  return performance.now() - started;
}

function median(times: number[]): number {
  // Sorts the caller's array in place. Of 400 times it takes index 200, the upper of the two
  // middle ones.
  return times.sort((a, b) => a - b)[Math.floor(times.length / 2)];
}

function memoryOf({ pid }: { pid?: number }): number {
  // The second field of `statm` counts resident pages, taken as 4096 bytes each: 25600 pages make
  // 100 MB. This needs Linux.
  const pages = Number(readFileSync(`/proc/${pid}/statm`, 'utf8').split(' ')[1]);
  return Math.round((pages * 4096) / 1024 / 1024);
}
