import type { IncomingMessage } from 'node:http';
import { parseJson } from './json.ts';

/** The body is too long, or has not arrived whole. */
export class BodyRefused extends Error {
  constructor(
    readonly status: 400 | 413,
    message: string,
  ) {
    super(message);
  }
}

/** `limit` is in bytes. */
export async function readBody(request: IncomingMessage, limit: number): Promise<Buffer> {
  // A short body comes together with its headers, and there is nothing to wait for.
  const hasArrived = request.readableLength === Number(request.headers['content-length']);
  return hasArrived && request.readableLength <= limit
    ? (request.read() ?? Buffer.from(''))
    : collectBody(request, limit);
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
  return parseJson(String(await readBody(request, limit)));
}
