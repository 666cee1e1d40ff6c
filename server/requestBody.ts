import type { IncomingMessage } from 'node:http';
import { parseJson } from './json.ts';
import { WaitingLine } from './waitingLine.ts';

/** The body is too long, or has not arrived whole. */
export class BodyRefused extends Error {
  constructor(
    readonly status: 400 | 413,
    message: string,
  ) {
    super(message);
  }
}

const LONG = 100_000;
/**
 * Making a text of 5 MB and parsing it takes as long as many small requests, which are served between two of them.
 * What waits counts in `MemoryShares`, so the line has no end of its own.
 */
const longBodies = new WaitingLine({
  atOnce: 1,
  mostWaiting: Number.POSITIVE_INFINITY,
  turnAway: () => new BodyRefused(413, 'Payload too large'),
});

/** `limit` is in bytes. */
export async function readBodyText(request: IncomingMessage, limit: number): Promise<string> {
  // A short body comes together with its headers, and there is nothing to wait for.
  const hasArrived = request.readableLength === Number(request.headers['content-length']);
  const body =
    hasArrived && request.readableLength <= limit ? (request.read() ?? '') : await collectBody(request, limit);
  return body.length > LONG ? longBodies.run(async () => String(body)) : String(body);
}

/** What is too long is read to its end all the same, and thrown away: whoever still sends doesn't hear a refusal. */
function collectBody(request: IncomingMessage, limit: number): Promise<Buffer> {
  return new Promise((resolve, reject) => {
    const parts: Buffer[] = [];
    let size = 0;
    request.on('data', (part: Buffer) => {
      size += part.length;
      if (size <= limit) parts.push(part);
      else parts.length = 0;
    });
    request.on('end', () => {
      if (size <= limit) resolve(Buffer.concat(parts));
      else reject(new BodyRefused(413, 'Payload too large'));
    });
    request.on('error', () => reject(new BodyRefused(400, 'The request broke off')));
  });
}

/** Undefined when it is no JSON. */
export async function readJsonBody(request: IncomingMessage, limit: number): Promise<unknown> {
  return parseJson(await readBodyText(request, limit));
}
