import type { Context } from 'hono';
import { readByteRange } from './byteRange.ts';
import type { FileStore } from './fileStore.ts';
import type { StoredObject } from './objects.ts';
import { noObject } from './refusal.ts';

/** Answers with the file, or with the part that a player asks for. */
export async function sendFile(
  request: Context,
  files: FileStore,
  { version, metadata, updated_at }: StoredObject,
  access: 'public' | 'private',
): Promise<Response> {
  const { size, mimetype, cacheControl } = metadata;
  const tag = `"${version}"`;
  const headers: Record<string, string> = {
    'Content-Type': mimetype,
    'Cache-Control': `${access}, ${cacheControl}`,
    'Last-Modified': updated_at.toUTCString(),
    'Accept-Ranges': 'bytes',
    ETag: tag,
    'X-Content-Type-Options': 'nosniff',
  };
  // An uploaded page would otherwise run as a part of the application, which stands at the same address. Browsers show
  // no PDF under this rule, and run nothing in one.
  if (mimetype !== 'application/pdf') headers['Content-Security-Policy'] = 'sandbox';
  if (request.req.header('if-none-match') === tag) return request.body(null, 304, headers);

  const isSameFile = [undefined, tag].includes(request.req.header('if-range'));
  const range = isSameFile ? readByteRange(request.req.header('range'), size) : undefined;
  if (range === 'none') return request.body(null, 416, { ...headers, 'Content-Range': `bytes */${size}` });

  headers['Content-Length'] = String(range ? range.end - range.start + 1 : size);
  if (range) headers['Content-Range'] = `bytes ${range.start}-${range.end}/${size}`;
  const status = range ? 206 : 200;
  if (request.req.method === 'HEAD') return request.body(null, status, headers);
  const bytes = await files.read(version, range);
  if (!bytes) throw noObject();
  return request.body(bytes, status, headers);
}
