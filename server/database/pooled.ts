import { Client, Pool, type PoolClient, type PoolConfig, types } from 'pg';
import { takeRights } from './callerRights.ts';
import { withinLimit } from './transactionLimit.ts';
import type { Answer, Caller, Database, Statements } from './types.ts';

const INT8 = 20;
types.setTypeParser(INT8, Number);

const CONNECTION_FAILURE = '08006';
const RECONNECT_AFTER = 1000;

function statementsOf(connection: Pool | PoolClient): Statements {
  return {
    async query<Row>(sql: string, values?: unknown[]): Promise<Answer<Row>> {
      const result = await connection.query(sql, values);
      // A text of several statements gives a list; the last one answers.
      const last = Array.isArray(result) ? result.at(-1) : result;
      return { rows: last?.rows ?? [], count: last?.rowCount ?? 0 };
    },
  };
}

/** Connections to the Postgres that runs elsewhere. */
export function openPool(address: string): Database {
  const settings: PoolConfig & { pipeline: boolean } = {
    connectionString: address,
    max: 10,
    connectionTimeoutMillis: 10_000,
    statement_timeout: 30_000,
    idle_in_transaction_session_timeout: 60_000,
    // Statements go out without waiting for the answers to those before them.
    pipeline: true,
  };
  const own = new Pool({ ...settings, options: '-c timezone=UTC' });
  // Requests begin without rights: should a caller's rights ever fail to arrive, his statement has none.
  const forCallers = new Pool({ ...settings, options: '-c timezone=UTC -c role=anon' });
  for (const pool of [own, forCallers]) {
    // A connection that breaks while nobody uses it leaves the pool; the next statement opens another.
    pool.on('error', (error) => {
      if (!pool.ending) console.error(`Database connection lost: ${error.message}`);
    });
  }

  return {
    ...statementsOf(own),
    transaction: (work) => transact(own, work),
    asCaller: (caller, work) =>
      transact(forCallers, async (statements) => {
        const [, result] = await Promise.all([takeRights(caller, statements), work(statements)]);
        return result;
      }),
    queryAs: (caller, sql, values) => queryAs(forCallers, caller, sql, values),
    listen: (channel, hear) => listenSteadily(address, channel, hear),
    close: async () => void (await Promise.all([own.end(), forCallers.end()])),
  };
}

async function connect(pool: Pool): Promise<PoolClient> {
  return pool.connect().catch((cause: Error) => {
    throw Object.assign(new Error('The database cannot be reached', { cause }), { code: CONNECTION_FAILURE });
  });
}

async function transact<Result>(pool: Pool, work: (statements: Statements) => Promise<Result>): Promise<Result> {
  const connection = await connect(pool);
  let broken: Error | undefined;
  try {
    const result = await withinLimit(statementsOf(connection), async (statements) => {
      const [, result] = await Promise.all([statements.query('begin'), work(statements)]);
      return result;
    });
    await connection.query('commit');
    return result;
  } catch (error) {
    await connection.query('rollback').catch((failure: Error) => {
      broken = failure;
    });
    throw error;
  } finally {
    connection.release(broken);
  }
}

/** All in one round trip. A commit after a failed statement undoes the transaction. */
async function queryAs<Row>(pool: Pool, caller: Caller, sql: string, values: unknown[]): Promise<Answer<Row>> {
  const connection = await connect(pool);
  const statements = statementsOf(connection);
  const steps = await Promise.allSettled([
    statements.query('begin'),
    takeRights(caller, statements),
    statements.query<Row>(sql, values),
    statements.query('commit'),
  ]);
  const failed = steps.find((step) => step.status === 'rejected');
  connection.release(steps[3].status === 'rejected');
  if (failed) throw failed.reason;
  return (steps[2] as PromiseFulfilledResult<Answer<Row>>).value;
}

/** Has a connection of its own, and opens it again when it breaks. */
async function listenSteadily(address: string, channel: string, hear: (payload: string) => void) {
  let client: Client;
  let ended = false;

  async function connect(): Promise<void> {
    client = new Client({ connectionString: address });
    client.on('notification', (notice) => hear(notice.payload ?? ''));
    client.on('error', () => reconnect());
    await client.connect();
    await client.query(`listen ${client.escapeIdentifier(channel)}`);
  }
  function reconnect(): void {
    if (!ended) setTimeout(() => connect().catch(reconnect), RECONNECT_AFTER).unref();
  }

  await connect();
  return async () => {
    ended = true;
    await client.end();
  };
}
