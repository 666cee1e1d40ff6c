import type { IncomingMessage } from 'node:http';
import { parseJson } from './json.ts';

const MAX_BODY = 40 * 1024 * 1024;

/** The body is too long, or has not arrived whole. */
export class BodyRefused extends Error {
  constructor(
    readonly status: 400 | 413,
    message: string,
  ) {
    super(message);
  }
}

export async function readBodyText(request: IncomingMessage): Promise<string> {
  // A short body comes together with its headers, and there is nothing to wait for.
  const hasArrived = request.readableLength === Number(request.headers['content-length']);
  return String(hasArrived ? (request.read() ?? '') : await collectBody(request));
}

/** What is too long is read to its end all the same, and thrown away: whoever still sends doesn't hear a refusal. */
function collectBody(request: IncomingMessage): Promise<Buffer> {
  return new Promise((resolve, reject) => {
    const parts: Buffer[] = [];
    let size = 0;
    request.on('data', (part: Buffer) => {
      size += part.length;
      if (size <= MAX_BODY) parts.push(part);
      else parts.length = 0;
    });
    request.on('end', () => {
      if (size <= MAX_BODY) resolve(Buffer.concat(parts));
      else reject(new BodyRefused(413, 'Payload too large'));
    });
    request.on('error', () => reject(new BodyRefused(400, 'The request broke off')));
  });
}

/** Undefined when it is no JSON. */
export async function readJsonBody(request: IncomingMessage): Promise<unknown> {
  return parseJson(await readBodyText(request));
}
