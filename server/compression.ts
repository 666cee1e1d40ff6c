import type { IncomingMessage } from 'node:http';
import { promisify } from 'node:util';
import { gzip, gzipSync } from 'node:zlib';

/** In bytes. Anything shorter arrives as soon without. */
export const WORTH_COMPRESSING = 4 * 1024;
/** Higher levels take several times as long and save a tenth. */
export const QUICK = { level: 1 };

const GZIP = /\bgzip\b(?!\s*;\s*q=0(?:\.0*)?\s*(?:,|$))/i;

const compress = promisify(gzip);
/** Takes less than a millisecond, and a thread of its own would cost more. A longer answer must not keep others waiting. */
const QUICKER_AT_ONCE = 128 * 1024;

/** The bytes of a long answer to somebody who takes them so; undefined where they had better go as they are. */
export function compressFor({ headers }: IncomingMessage, bytes: Buffer): Promise<Buffer> | Buffer | undefined {
  if (bytes.length < WORTH_COMPRESSING || !GZIP.test(String(headers['accept-encoding']))) return undefined;
  return bytes.length < QUICKER_AT_ONCE ? gzipSync(bytes, QUICK) : compress(bytes, QUICK);
}
