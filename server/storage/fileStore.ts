import { createWriteStream, mkdirSync, type ReadStream, rmSync } from 'node:fs';
import { mkdir, open, rename, rm } from 'node:fs/promises';
import { dirname, join } from 'node:path';
import { Readable, Transform } from 'node:stream';
import { pipeline } from 'node:stream/promises';
import type { ByteRange } from './byteRange.ts';
import { tooLarge } from './refusal.ts';

/** The bytes of all stored files, each under an id that we have made. Names and rights stand in the database. */
export interface FileStore {
  /** Takes the bytes in, on the disk for good, and answers how many there were. Nothing stays of a broken stream. */
  write(id: string, bytes: Readable, sizeLimit: number): Promise<number>;
  read(id: string, range?: ByteRange): Promise<ReadableStream | undefined>;
  remove(id: string): Promise<void>;
}

export function openFileStore(dataDir: string): FileStore {
  const folder = join(dataDir, 'files');
  const unfinished = join(folder, 'unfinished');
  // What a killed server was just receiving. Done before the server answers, so that nothing is written once it has closed.
  rmSync(unfinished, { recursive: true, force: true });
  mkdirSync(unfinished, { recursive: true, mode: 0o700 });

  const placeOf = (id: string) => join(folder, id.slice(0, 2), id);

  return {
    async write(id, bytes, sizeLimit) {
      const draft = join(unfinished, id);
      let size = 0;
      // Refused at its end: a connection that holds the rest of a file would keep the next request waiting.
      const measure = new Transform({
        transform(chunk: Buffer, _, done) {
          size += chunk.length;
          done(null, size > sizeLimit ? undefined : chunk);
        },
        flush(done) {
          done(size > sizeLimit ? tooLarge() : null);
        },
      });
      try {
        await pipeline(bytes, measure, createWriteStream(draft, { flags: 'wx', mode: 0o600, flush: true }));
        await mkdir(dirname(placeOf(id)), { recursive: true });
        await rename(draft, placeOf(id));
        await syncFolder(dirname(placeOf(id)));
        return size;
      } catch (error) {
        await rm(draft, { force: true });
        throw error;
      }
    },

    async read(id, range) {
      const file = await open(placeOf(id)).catch((error: NodeJS.ErrnoException) => {
        if (error.code === 'ENOENT') return undefined;
        throw error;
      });
      const stream: ReadStream | undefined = file?.createReadStream(range);
      return stream && (Readable.toWeb(stream) as ReadableStream);
    },

    remove: (id) => rm(placeOf(id), { force: true }),
  };
}

/** A name is only safe from a power cut once its folder has been written as well. */
async function syncFolder(path: string): Promise<void> {
  const folder = await open(path);
  await folder.sync();
  await folder.close();
}
