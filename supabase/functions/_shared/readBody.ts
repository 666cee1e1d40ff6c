import { Buffer } from 'node:buffer';
import { isModestJson } from './jsonBounds.ts';

/** The whole body, or undefined when it is longer than the limit. */
export async function readBody({ body }: Request | Response, limit: number): Promise<Uint8Array | undefined> {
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
export async function readJson(request: Request, limit: number): Promise<unknown> {
  try {
    const text = new TextDecoder().decode(await readBody(request, limit));
    return isModestJson(text) ? JSON.parse(text) : null;
  } catch {
    return null;
  }
}
