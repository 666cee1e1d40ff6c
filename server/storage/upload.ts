import { randomUUID } from 'node:crypto';
import type { IncomingMessage } from 'node:http';
import { pipeline, type Readable } from 'node:stream';
import { finished } from 'node:stream/promises';
import { Busboy } from '@fastify/busboy';
import type { SharedDatabase } from '../database/takingTurns.ts';
import type { Caller } from '../database/types.ts';
import type { FileStore } from './fileStore.ts';
import type { ObjectPath } from './objectPath.ts';
import { type Bucket, checkPlace, findBucket, placeObject } from './objects.ts';
import { badRequest, wrongType } from './refusal.ts';

interface SentFile {
  bytes: Readable;
  type: string;
  cacheControl: string;
}

/** The browser sends a form, whose file has no name; others send the bare bytes. */
function readSentFile(request: IncomingMessage): Promise<SentFile> {
  const type = request.headers['content-type'] ?? '';
  if (!type.startsWith('multipart/form-data')) {
    return Promise.resolve({ bytes: request, type, cacheControl: request.headers['cache-control'] ?? '' });
  }
  return new Promise((resolve, reject) => {
    let cacheControl = '';
    let bytes: Readable | undefined;
    const form = new Busboy({
      headers: { ...request.headers, 'content-type': type },
      limits: { fields: 5, fieldSize: 1000, parts: 10 },
      isPartAFile: (fieldName, _, fileName) => !fieldName || fileName !== undefined,
    });
    form.on('field', (name, value) => {
      if (name === 'cacheControl') cacheControl = value;
    });
    form.on('file', (_name, file, _fileName, _encoding, fileType) => {
      // It breaks off with the form, whether somebody reads it yet or not, and that is the sender's fault.
      file.on('error', (error) => Object.assign(error, { code: 'ERR_STREAM_PREMATURE_CLOSE' }));
      if (bytes) return void file.resume();
      bytes = file;
      resolve({ bytes: file, type: fileType, cacheControl });
    });
    // It would read on without end, at the price of the whole processor.
    form.on('partsLimit', () => form.destroy(new Error('Too many parts')));
    pipeline(request, form, (error) => {
      // Whoever reads the file would wait for ever for the rest of a form that broke off.
      if (error) bytes?.destroy(error);
      reject(badRequest(error ? 'The form broke off' : 'The form holds no file'));
    });
  });
}

/** It is kept beside the name, where nobody counts it. */
const LONGEST_TYPE = 200;

/** Written into a header later, so nothing else may be in it. */
function tidyType(type: string): string {
  const isType = type.length <= LONGEST_TYPE && /^[\w.+-]+\/[\w.+-]+(;[\x20-\x7e]*)?$/.test(type);
  return isType ? type : 'application/octet-stream';
}

function checkType({ allowed_mime_types: allowed }: Bucket, type: string): void {
  const bare = type.split(';')[0].trim().toLowerCase();
  const fits = (entry: string) => entry === bare || (entry.endsWith('/*') && bare.startsWith(entry.slice(0, -1)));
  if (allowed && allowed.length > 0 && !allowed.some(fits)) throw wrongType(bare);
}

/** Stores the file for the caller, or nothing at all, and answers its id. */
export async function upload(
  request: IncomingMessage,
  path: ObjectPath,
  { database, files, caller }: { database: SharedDatabase; files: FileStore; caller: Caller },
): Promise<string> {
  const replace = request.headers['x-upsert'] === 'true';
  const bucket = await findBucket(database, path.bucket);
  // Before the bytes come in: nobody fills the disk with files that they may not store.
  await checkPlace(database, caller, { ...path, replace }).catch(async (refusal) => {
    // A browser that is still sending takes an early answer for a broken connection.
    await finished(request.resume()).catch(() => undefined);
    throw refusal;
  });

  const sent = await readSentFile(request);
  const mimetype = tidyType(sent.type);
  checkType(bucket, mimetype);
  const seconds = sent.cacheControl.match(/\d+/)?.[0];
  const cacheControl = seconds ? `max-age=${seconds}` : 'no-cache';

  const version = randomUUID();
  const size = await files.write(version, sent.bytes, bucket.file_size_limit ?? Number.POSITIVE_INFINITY);
  try {
    const { id, replaced } = await database.onBehalfOf(caller, (statements) =>
      placeObject(statements, caller, { ...path, replace, version, facts: { size, mimetype, cacheControl } }),
    );
    if (replaced) await files.remove(replaced);
    return id;
  } catch (error) {
    await files.remove(version);
    throw error;
  }
}
