import { type Client, DatabaseError, Pool, type PoolClient, type PoolConfig, Query, type QueryResult, types } from 'pg';
import { takeRights } from './callerRights.ts';
import { runAs } from './runAs.ts';
import { connectSteadily } from './steadyConnection.ts';
import { TRANSACTION_LIMIT, withinLimit } from './transactionLimit.ts';
import type { Answer, Caller, Database, Statement, Statements } from './types.ts';

const INT8 = 20;
types.setTypeParser(INT8, Number);

const CONNECTION_FAILURE = '08006';

/** Several statements give a list; the last one answers. */
function answerOf<Row>(result: QueryResult | QueryResult[]): Answer<Row> {
  const last = Array.isArray(result) ? result.at(-1) : result;
  return { rows: last?.rows ?? [], count: last?.rowCount ?? 0 };
}

function statementsOf(connection: Pool | PoolClient): Statements {
  return {
    async query(sql, values) {
      try {
        return answerOf(await connection.query(sql, values));
      } catch (error) {
        throw withSqlState(error as Error);
      }
    },
  };
}

/** What the database has not said itself comes from the way to it. */
function withSqlState(error: Error): Error {
  return error instanceof DatabaseError ? error : unreachable(error);
}

function unreachable(cause: Error): Error {
  return Object.assign(new Error('The database cannot be reached', { cause }), { code: CONNECTION_FAILURE });
}

/** Connections to the Postgres that runs elsewhere. */
export function openPool(address: string): Database {
  const settings: PoolConfig & { pipeline: boolean } = {
    connectionString: address,
    max: 10,
    // Pages ask every few seconds: a connection that was closed in between has to be opened, and has prepared nothing.
    min: 2,
    keepAlive: true,
    connectionTimeoutMillis: 10_000,
    statement_timeout: TRANSACTION_LIMIT,
    idle_in_transaction_session_timeout: 60_000,
    // Statements go out without waiting for the answers to those before them.
    pipeline: true,
  };
  const own = new Pool({ ...settings, options: '-c timezone=UTC' });
  // Requests begin without rights: should a caller's rights ever fail to arrive, the statement has none.
  const forCallers = new Pool({ ...settings, options: '-c timezone=UTC -c role=anon' });
  for (const pool of [own, forCallers]) {
    // A connection that breaks while nobody uses it leaves the pool; the next statement opens another.
    pool.on('error', (error) => {
      if (!pool.ending) console.error(`Database connection lost: ${error.message}`);
    });
    // One that breaks while it is used tells its statements. Without a listener it would end the server as well.
    pool.on('connect', (connection) => connection.on('error', () => {}));
  }

  return {
    ...statementsOf(own),
    transaction: (work, limit) => transact(own, work, limit),
    asCaller: (caller, work) =>
      transact(forCallers, async (statements) => {
        const [, result] = await Promise.all([takeRights(caller, statements), work(statements)]);
        return result;
      }),
    queryAs: (caller, statement, onBegin) => queryAs(forCallers, caller, statement, onBegin),
    listen: (channel, hear, onGap) => connectSteadily(address, listenTo(channel, hear), onGap),
    close: async () => void (await Promise.all([own.end(), forCallers.end()])),
  };
}

async function connect(pool: Pool): Promise<PoolClient> {
  return pool.connect().catch((cause: Error) => {
    throw unreachable(cause);
  });
}

async function transact<Result>(
  pool: Pool,
  work: (statements: Statements) => Promise<Result>,
  limit = TRANSACTION_LIMIT,
): Promise<Result> {
  const connection = await connect(pool);
  let broken: Error | undefined;
  try {
    const begin = limit === TRANSACTION_LIMIT ? 'begin' : `begin; set local statement_timeout = ${limit}`;
    const result = await withinLimit(
      statementsOf(connection),
      async (statements) => {
        const [, result] = await Promise.all([statements.query(begin), work(statements)]);
        return result;
      },
      limit,
    );
    await statementsOf(connection).query('commit');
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

async function queryAs<Row>(
  pool: Pool,
  caller: Caller,
  statement: Statement,
  onBegin?: () => void,
): Promise<Answer<Row>> {
  const connection = await connect(pool);
  onBegin?.();
  try {
    return await runAs(caller, statement, connection, exchange<Row>);
  } finally {
    connection.release();
  }
}

/** The library reads the answer as that of an ordinary query; what is sent is ours. */
function exchange<Row>(connection: PoolClient, messages: Buffer): Promise<Answer<Row>> {
  return new Promise((resolve, reject) => {
    const query = new Query('', (error, result) => (error ? reject(withSqlState(error)) : resolve(answerOf(result))));
    query.submit = ({ stream }) => void stream.write(messages);
    connection.query(query);
  });
}

function listenTo(channel: string, hear: (payload: string) => void) {
  return (client: Client) => {
    client.on('notification', (notice) => hear(notice.payload ?? ''));
    return client.query(`listen ${client.escapeIdentifier(channel)}`);
  };
}
