import { type ChildProcess, fork } from 'node:child_process';
import { once } from 'node:events';
import { readFileSync } from 'node:fs';
import { Agent, request } from 'node:http';
import { join } from 'node:path';
import { text } from 'node:stream/consumers';
import { Client } from 'pg';
import { openPool } from '../../server/database/pooled.ts';
import type { Statement } from '../../server/database/types.ts';
import { openCatalogue } from '../../server/rest/catalogue.ts';
import { readTableRequest } from '../../server/rest/tableRequest.ts';
import { insertRows, readRows } from '../../server/rest/tableStatements.ts';
import { startOrdinaryPostgres } from '../../server/testing/ordinaryPostgres.ts';

const TESTING = join(import.meta.dirname, '../../server/testing');
const ROUNDS = 400;
const PAGE = '/rest/v1/goods?select=*&order=id&limit=500';

interface Served {
  process: ChildProcess;
  url: string;
  serviceKey: string;
}

/** What a request through the server takes beyond the same statement sent straight to the same database. */
export async function compareServer(): Promise<boolean> {
  const postgres = await startOrdinaryPostgres();
  const address = await postgres.createDatabase();
  const server = await serve(address);
  const database = openPool(address);
  await database.query(`
    insert into auth.users (id) values ('11111111-1111-4111-8111-111111111111');
    insert into goods (owner_id, name, quantity, details)
    select '11111111-1111-4111-8111-111111111111', 'Кабель ' || number, number, '{"shelf": "left"}'
    from generate_series(1, 5000) number;
    analyze goods;`);

  const planWith = openCatalogue(database);
  const page = await planWith((names) =>
    readRows(names, 'goods', readTableRequest(new URL(PAGE, server.url).searchParams, {})),
  );
  const headers = { apikey: server.serviceKey, 'content-type': 'application/json' };
  const agent = new Agent({ keepAlive: true });
  /** Over a connection that stays open, like the one to the database; `fetch` would add more than the server does. */
  const sendServed = async (path: string, method = 'GET', body = '') => {
    const sent = request(server.url + path, { agent, method, headers }).end(body);
    const [answer] = await once(sent, 'response');
    return text(answer);
  };
  let id = 0;
  const nextRow = () => JSON.stringify({ id: ++id, amount: 12.5 });
  const client = new Client({ connectionString: address });
  await client.connect();
  // The bare statement: all that the server puts around it is its own cost.
  const sendStraight = ({ sql, values }: Statement) => client.query(sql, values);

  const isQuick = [
    await compare('a page of 500 rows', 1.5, {
      straight: () => sendStraight(page),
      served: () => sendServed(PAGE),
    }),
    await compare('a single insert', 2, {
      straight: async () => {
        const sent = { json: nextRow(), keys: ['id', 'amount'], isList: false };
        const request = readTableRequest(new URL(server.url).searchParams, {});
        return sendStraight(await planWith((names) => insertRows(names, 'ledger', request, sent)));
      },
      served: () => sendServed('/rest/v1/ledger', 'POST', nextRow()),
    }),
  ];
  console.log(`  memory of the server: ${memoryOf(server.process)} MB`);

  agent.destroy();
  await client.end();
  await database.close();
  server.process.kill();
  await once(server.process, 'exit');
  await postgres.close();
  return isQuick.every(Boolean);
}

async function serve(databaseUrl: string): Promise<Served> {
  const server = fork(join(TESTING, 'serverProcess.ts'), ['', join(TESTING, 'backend'), databaseUrl], {
    execArgv: ['--import', 'tsx'],
  });
  const [{ url, serviceKey }] = (await once(server, 'message')) as [Omit<Served, 'process'>];
  return { process: server, url, serviceKey };
}

interface Roads {
  straight(): Promise<unknown>;
  served(): Promise<unknown>;
}

/** In turns, so that whatever else the machine does slows down both. */
async function compare(what: string, limit: number, { straight, served }: Roads): Promise<boolean> {
  const times = { straight: [] as number[], served: [] as number[] };
  for (let round = 0; round < ROUNDS; round++) {
    times.straight.push(await timeOf(straight));
    times.served.push(await timeOf(served));
  }
  const [without, through] = [median(times.straight), median(times.served)];
  const ratio = through / without;
  const mark = ratio <= limit ? ' ' : '✗';
  console.log(
    `${mark} ${what}: ${without.toFixed(2)} → ${through.toFixed(2)} ms, ×${ratio.toFixed(1)} (aim: ${limit})`,
  );
  return ratio <= limit;
}

async function timeOf(work: () => Promise<unknown>): Promise<number> {
  const started = performance.now();
  await work();
  return performance.now() - started;
}

function median(times: number[]): number {
  return times.sort((a, b) => a - b)[Math.floor(times.length / 2)];
}

function memoryOf({ pid }: ChildProcess): number {
  const pages = Number(readFileSync(`/proc/${pid}/statm`, 'utf8').split(' ')[1]);
  return Math.round((pages * 4096) / 1024 / 1024);
}
