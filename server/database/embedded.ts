import { fsyncSync } from 'node:fs';
import { PGlite, type Results } from '@electric-sql/pglite';
import { takeRights } from './callerRights.ts';
import { withinLimit } from './transactionLimit.ts';
import type { Answer, Caller, Database, Statements } from './types.ts';
import { keepTidy } from './upkeep.ts';

const BOOLEAN = 16;
const BYTES = 17;

/** Text goes to Postgres as it is, which then refuses in its own words what is no truth value or no bytes. */
const serializers = Object.fromEntries(
  [BOOLEAN, BYTES].map((type) => [
    type,
    (value: unknown) => (value instanceof Uint8Array ? `\\x${Buffer.from(value).toString('hex')}` : String(value)),
  ]),
);

export interface EmbeddedOptions {
  /** Folder of the data; without it they live in memory. */
  folder?: string;
  /** A database written by `dumpDataDir`, to begin with. */
  dump?: Blob;
}

export interface EmbeddedDatabase extends Database {
  dump(): Promise<Blob>;
}

interface Connection {
  query<Row>(sql: string, values?: unknown[]): Promise<Results<Row>>;
  exec(sql: string): Promise<Results[]>;
}

/** Without values a text may hold several statements; the last one answers. */
function statementsOf(connection: Connection): Statements {
  return {
    async query<Row>(sql: string, values?: unknown[]): Promise<Answer<Row>> {
      const result = values ? await connection.query<Row>(sql, values) : (await connection.exec(sql)).at(-1);
      const rows = (result?.rows ?? []) as Row[];
      return { rows, count: Math.max(rows.length, result?.affectedRows ?? 0) };
    },
  };
}

/** `-F` would acknowledge a write before the disk has it. */
const DURABLE = [...PGlite.defaultStartParams.filter((option) => option !== '-F'), '-c', 'wal_sync_method=fsync'];

interface FileSystem {
  stream_ops: { fsync?(file: { nfd: number }): number };
}

/** The embedded Postgres asks for it at every commit, but its file system lacks the call. */
function syncFiles(postgres: PGlite): void {
  const { NODEFS } = postgres.Module as unknown as { NODEFS: FileSystem };
  NODEFS.stream_ops.fsync = ({ nfd }) => {
    fsyncSync(nfd);
    return 0;
  };
}

/** Postgres inside this process. It has one connection: statements and transactions wait for their turn. */
export async function openEmbedded({ folder, dump }: EmbeddedOptions = {}): Promise<EmbeddedDatabase> {
  const postgres = await PGlite.create({
    dataDir: folder,
    loadDataDir: dump,
    serializers,
    startParams: folder ? DURABLE : undefined,
  });
  if (folder) syncFiles(postgres);
  const endUpkeep = folder ? keepTidy(statementsOf(postgres)) : undefined;

  function transaction<Result>(work: (statements: Statements) => Promise<Result>): Promise<Result> {
    return postgres.transaction((connection) => withinLimit(statementsOf(connection), work));
  }

  function asCaller<Result>(caller: Caller, work: (statements: Statements) => Promise<Result>): Promise<Result> {
    return transaction(async (statements) => {
      await takeRights(caller, statements);
      return work(statements);
    });
  }

  return {
    ...statementsOf(postgres),
    transaction,
    asCaller,
    queryAs: (caller, sql, values) => asCaller(caller, (statements) => statements.query(sql, values)),
    async listen(channel, hear) {
      const end = await postgres.listen(channel, hear);
      return () => end();
    },
    dump: () => postgres.dumpDataDir('none'),
    close() {
      endUpkeep?.();
      return postgres.close();
    },
  };
}
