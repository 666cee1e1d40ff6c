import { Buffer } from 'node:buffer';
import { type SignedInCaller, workFor } from './backend.ts';
import { isModestJson } from './jsonBounds.ts';

/** The whole body, or undefined when it is longer than the limit. */
export async function readBody({ body }: Request | Response, limit: number): Promise<Buffer | undefined> {
  const parts: Uint8Array[] = [];
  let size = 0;
  // What is too long is read to its end all the same: whoever still sends doesn't hear a refusal.
  for await (const part of body ?? []) {
    size += part.length;
    if (size <= limit) parts.push(part);
    else parts.length = 0;
  }
  return size <= limit ? Buffer.concat(parts) : undefined;
}

/** Null when the body is longer than the limit, broke off, or is no JSON of a modest size. */
export async function readJson(request: Request, limit: number, caller?: SignedInCaller): Promise<unknown> {
  const body = await readBody(request, limit).catch(() => undefined);
  const parse = () => parseModest(body?.toString() ?? '');
  return caller ? workFor(caller, parse) : parse();
}

function parseModest(text: string): unknown {
  try {
    return isModestJson(text) ? JSON.parse(text) : null;
  } catch {
    return null;
  }
}
