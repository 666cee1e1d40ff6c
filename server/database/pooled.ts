import { Client, Pool, type PoolClient, types } from 'pg';
import { takeRights } from './callerRights.ts';
import { withinLimit } from './transactionLimit.ts';
import type { Answer, Database, Statements } from './types.ts';

const INT8 = 20;
types.setTypeParser(INT8, Number);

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

/** A pool of connections to the Postgres that runs elsewhere. */
export function openPool(address: string): Database {
  const pool = new Pool({
    connectionString: address,
    max: 20,
    statement_timeout: 30_000,
    idle_in_transaction_session_timeout: 60_000,
    options: '-c timezone=UTC',
  });
  // A connection that breaks while nobody uses it leaves the pool; the next statement opens another.
  pool.on('error', (error) => console.error(`Database connection lost: ${error.message}`));

  async function transaction<Result>(work: (statements: Statements) => Promise<Result>): Promise<Result> {
    const connection = await pool.connect();
    let broken: Error | undefined;
    try {
      await connection.query('begin');
      const result = await withinLimit(statementsOf(connection), work);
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

  return {
    ...statementsOf(pool),
    transaction,
    asCaller: (caller, work) =>
      transaction(async (statements) => {
        await takeRights(caller, statements);
        return work(statements);
      }),
    listen: (channel, hear) => listenSteadily(address, channel, hear),
    close: () => pool.end(),
  };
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
