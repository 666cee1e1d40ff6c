/*
 * Puts one PGlite engine behind the `Database` interface and hands out its single connection by a
 * mutex. Queries, transactions, statements of callers, listening and dumps pass through `inTurn`,
 * which first replaces a crashed engine if its data are in a folder. Work inside a turn must use
 * the connection that it is given: asking for another turn from there would wait for itself.
 */
import { Mutex, type PGlite, parse, type Results } from '@electric-sql/pglite';
import { takeRights } from './callerRights.ts';
import { type EngineOptions, startEngine } from './embeddedEngine.ts';
import { DISK_FULL, findNoRoom } from './roomOnDisk.ts';
import { runAs } from './runAs.ts';
import { withinLimit } from './transactionLimit.ts';
import type { Answer, Database, Statements } from './types.ts';
import { keepTidy } from './upkeep.ts';

export interface EmbeddedDatabase extends Database {
  dump(): Promise<Blob>;
}

interface Connection {
  query<Row>(sql: string, values?: unknown[]): Promise<Results<Row>>;
  exec(sql: string): Promise<Results[]>;
}

/** Postgres inside this process. It has one connection: statements and transactions wait for their turn. */
export async function openEmbedded(options: EngineOptions = {}): Promise<EmbeddedDatabase> {
  const turns = new Mutex();
  const listeners = new Map<(payload: string) => void, string>();
  let engine = await startEngine(options);

  function inTurn<Result>(work: (postgres: PGlite) => Promise<Result>): Promise<Result> {
    return turns.runExclusive(async () => {
      // Checked inside the turn, so whoever waited while the engine crashed meets the new one.
      // Data without a folder went with the memory, and that engine goes on refusing.
      if (engine.hasCrashed && options.folder) await startAgain();
      return work(engine.postgres);
    });
  }

  /** As after a power cut: the log brings back all that was committed, and nothing else. */
  async function startAgain(): Promise<void> {
    const { folder = '' } = options;
    // Should this fail, `engine` is still the crashed one, so the next turn tries again.
    engine = await startEngine({ folder }).catch((cause) => {
      const noRoom = findNoRoom(folder);
      throw noRoom ? Object.assign(new Error(noRoom, { cause }), { code: DISK_FULL }) : cause;
    });
    // A new engine knows no channels. It is asked directly, since the turn is held already.
    for (const [hear, channel] of listeners) await engine.postgres.listen(channel, hear);
    console.error('The embedded database runs again.');
  }

  const transaction: Database['transaction'] = (work, limit) =>
    inTurn((postgres) => postgres.transaction((connection) => withinLimit(statementsOf(connection), work, limit)));
  const query: Statements['query'] = (sql, values) => inTurn((postgres) => statementsOf(postgres).query(sql, values));
  const endUpkeep = options.folder ? keepTidy({ query }) : undefined;

  return {
    query,
    transaction,
    asCaller: (caller, work) =>
      transaction(async (statements) => {
        await takeRights(caller, statements);
        return work(statements);
      }),
    queryAs: (caller, statement, onBegin) =>
      inTurn((postgres) => {
        onBegin?.();
        return runAs(caller, statement, postgres, exchange<never>);
      }),
    async listen(channel, hear) {
      await inTurn((postgres) => postgres.listen(channel, hear));
      listeners.set(hear, channel);
      return async () => {
        // Before the turn is taken: a restart in that turn would otherwise listen for it again.
        listeners.delete(hear);
        await inTurn((postgres) => postgres.unlisten(channel, hear));
      };
    },
    dump: () => inTurn((postgres) => postgres.dumpDataDir('none')),
    close() {
      endUpkeep?.();
      // Not by `inTurn`, which would start a crashed engine again just to close it.
      return turns.runExclusive(() => (engine.hasCrashed ? undefined : engine.postgres.close()));
    },
  };
}

/** Without values a text may hold several statements. */
function statementsOf(connection: Connection): Statements {
  return {
    // An empty list counts as values too, and then the text may hold only one statement.
    query: async (sql, values) => answerOf(values ? [await connection.query(sql, values)] : await connection.exec(sql)),
  };
}

async function exchange<Row>(postgres: PGlite, messages: Buffer): Promise<Answer<Row>> {
  return answerOf(parse.parseResults(await postgres.execProtocolStream(messages), postgres.parsers));
}

/** Of several statements the last one answers. */
function answerOf<Row>(results: Results<unknown>[]): Answer<Row> {
  const { rows = [], affectedRows = 0 } = results.at(-1) ?? {};
  // A select brings rows, an update without `returning` only a number: 0 rows and 5 affected give
  // 5.
  return { rows: rows as Row[], count: Math.max(rows.length, affectedRows) };
}
