import { fsyncSync } from 'node:fs';
import { PGlite } from '@electric-sql/pglite';
import { DISK_FULL, findNoRoom } from './roomOnDisk.ts';

export interface EngineOptions {
  /** Folder of the data; without it they live in memory. */
  folder?: string;
  /** A database written by `dumpDataDir`, to begin with. */
  dump?: ArrayBuffer;
}

/** One run of the embedded Postgres. */
export interface Engine {
  postgres: PGlite;
  /** From then on it refuses everything, and has let go of its files and memory. */
  hasCrashed: boolean;
}

const BOOLEAN = 16;
const BYTES = 17;

/** Text goes to Postgres as it is, which then refuses in its own words what is no truth value or no bytes. */
const serializers = Object.fromEntries(
  [BOOLEAN, BYTES].map((type) => [
    type,
    (value: unknown) => (value instanceof Uint8Array ? `\\x${Buffer.from(value).toString('hex')}` : String(value)),
  ]),
);

/** `-F` would acknowledge a write before the disk has it. */
const DURABLE = [...PGlite.defaultStartParams.filter((option) => option !== '-F'), '-c', 'wal_sync_method=fsync'];

/** What lives in memory anyway needs no large cache, whose setting up takes longer than all the rest of the start. */
const PASSING = [...PGlite.defaultStartParams, '-c', 'shared_buffers=16MB'];

/** What Postgres exits a refused statement with. Anything else that is thrown has left it in an unknown state. */
const REFUSED = 100;

export async function startEngine({ folder, dump }: EngineOptions): Promise<Engine> {
  const postgres = await PGlite.create({
    dataDir: folder,
    // Node reads a blob piece by piece, which takes a second for a whole database.
    loadDataDir: dump && Object.assign(new Blob(), { arrayBuffer: async () => dump }),
    serializers,
    startParams: folder ? DURABLE : PASSING,
  });
  const engine = { postgres, hasCrashed: false };
  if (folder) syncFiles(postgres);
  stopAtCrash(engine, folder);
  return engine;
}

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

/**
 * Deeply nested input exhausts the stack of JavaScript before Postgres' own check sees a danger. The library would say
 * nothing and go on, even commit, with memory that is half changed.
 */
function stopAtCrash(engine: Engine, folder?: string): void {
  const { Module } = engine.postgres;
  const handleMessage = Module._PostgresMainLoopOnce;
  Module._PostgresMainLoopOnce = () => {
    try {
      handleMessage();
    } catch (thrown) {
      if ((thrown as { status?: number }).status !== REFUSED) {
        const noRoom = folder && findNoRoom(folder);
        halt(engine, thrown, noRoom);
        console.error(`The embedded database has stopped: ${noRoom || (thrown as Error).message}`);
      }
      throw thrown;
    }
  };
}

function halt(engine: Engine, cause: unknown, noRoom?: string): void {
  const { Module } = engine.postgres;
  const crash = noRoom ? [DISK_FULL, noRoom] : ['57P02', 'The database has crashed'];
  const [code, message] = cause instanceof RangeError ? ['54001', 'stack depth limit exceeded'] : crash;
  const refuse = () => {
    throw Object.assign(new Error(message, { cause }), { code });
  };
  engine.hasCrashed = true;
  // The library swallows what the first one throws; it calls the second one while it does.
  Module._PostgresMainLoopOnce = refuse;
  Module.stackRestore = refuse;
  // Its timer would hold all its memory for ever.
  Module._clear_setitimer();
  Module.FS.quit();
}
