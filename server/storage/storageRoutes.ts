import { type Context, Hono } from 'hono';
import { readCaller, TokenRefused } from '../caller.ts';
import type { OnNode, ServerContext } from '../context.ts';
import { DISK_FULL } from '../database/roomOnDisk.ts';
import { isObject } from '../json.ts';
import { readJsonBody } from '../requestBody.ts';
import { lineOfEach, WaitingLine } from '../waitingLine.ts';
import { openFileStore } from './fileStore.ts';
import { readObjectPath } from './objectPath.ts';
import { findBucket, findObject, removeObjects } from './objects.ts';
import { badRequest, duplicate, noObject, noRoom, StorageRefusal, unauthorized } from './refusal.ts';
import { sendFile } from './sendFile.ts';
import { checkAddress, signAddress } from './signedAddress.ts';
import { upload } from './upload.ts';

/** Enough for the names of a thousand files that are to be removed. */
const LONGEST_JSON = 1024 * 1024;
/** What is still arriving counts towards nobody's limits yet. Further files of the same person wait unread. */
const UPLOADS_AT_ONCE = 6;
/** Pages load these without a token, so anybody may ask for them, any number of times. */
const PUBLIC_FILES_AT_ONCE = 4;

/** Files, at /storage/v1. Who may do what is decided by the policies on `storage.objects`. */
export function storageRoutes(context: ServerContext): Hono<OnNode> {
  const { database, settings, secrets } = context;
  const files = openFileStore(settings.dataDir);
  const turnAway = () => badRequest('Too many files are waiting already');
  const uploadsOf = lineOfEach(() => ({ atOnce: UPLOADS_AT_ONCE, mostWaiting: 1000, turnAway }));
  const publicFiles = new WaitingLine({ atOnce: PUBLIC_FILES_AT_ONCE, mostWaiting: 10_000, turnAway });
  const routes = new Hono<OnNode>();

  async function readJson(request: Context<OnNode>): Promise<Record<string, unknown>> {
    const body = await readJsonBody(request.env.incoming, LONGEST_JSON);
    if (!isObject(body)) throw badRequest('The body must be a JSON object');
    return body;
  }

  routes.get('/object/public/*', async (request) => {
    const path = readObjectPath(request.req.url, '/object/public/');
    // Only the lookup takes a place in the line. The place is free again before the bytes are
    // sent, so a slow reader does not hold up the others.
    const object = await publicFiles.run(async () => {
      const bucket = await findBucket(database, path.bucket);
      // No caller's rights are asked here, so this flag alone decides. A private bucket answers
      // just as a missing file does, whether or not the file exists.
      if (!bucket.public) throw noObject();
      return findObject(database, path);
    });
    return sendFile(request, files, object, 'public');
  });

  routes.get('/object/sign/*', async (request) => {
    const path = readObjectPath(request.req.url, '/object/sign/');
    const signer = await checkAddress(secrets, path, request.req.query('token'));
    // The token tells only who signed. The row is read with the rights which that person has now,
    // so an address stops working early once the signer may no longer see the file.
    const object = await database.asCaller(signer, (statements) => findObject(statements, path));
    return sendFile(request, files, object, 'private');
  });

  routes.post('/object/sign/*', async (request) => {
    const path = readObjectPath(request.req.url, '/object/sign/');
    const caller = await readCaller(request.env.incoming, context);
    const { expiresIn } = await readJson(request);
    // The row itself is not used. The lookup throws if the caller cannot see the file, so it has
    // to come before the signing.
    await database.asCaller(caller, (statements) => findObject(statements, path));
    return request.json({ signedURL: await signAddress(secrets, path, caller, expiresIn) });
  });

  routes.on('GET', ['/object/authenticated/*', '/object/*'], async (request) => {
    // Two addresses lead to one file: `/object/authenticated/a/b.jpg` and `/object/a/b.jpg` both
    // give the bucket `a` and the name `b.jpg`.
    const prefix = request.req.path.includes('/object/authenticated/') ? '/object/authenticated/' : '/object/';
    const path = readObjectPath(request.req.url, prefix);
    const caller = await readCaller(request.env.incoming, context);
    const object = await database.asCaller(caller, (statements) => findObject(statements, path));
    return sendFile(request, files, object, 'private');
  });

  routes.post('/object/*', async (request) => {
    const path = readObjectPath(request.req.url, '/object/');
    const caller = await readCaller(request.env.incoming, context);
    const store = () => upload(request.env.incoming, path, { database, files, caller });
    // The service role does not queue. Everybody else gets a place in their own line, and `store`
    // starts reading the body only when its turn comes.
    const id = await (caller.role === 'service_role' ? store() : uploadsOf(caller).run(store));
    return request.json({ Id: id, Key: `${path.bucket}/${path.name}` });
  });

  routes.delete('/object/:bucket', async (request) => {
    const caller = await readCaller(request.env.incoming, context);
    const { prefixes } = await readJson(request);
    if (!Array.isArray(prefixes) || !prefixes.every((name) => typeof name === 'string')) {
      throw badRequest('prefixes must be a list of names');
    }
    // Without this lookup an unknown bucket would look like a success: the delete would match no
    // row and answer an empty list.
    const { id } = await database.onBehalfOf(caller, (statements) =>
      findBucket(statements, request.req.param('bucket')),
    );
    // Names that do not exist, or that the policies keep from the caller, are simply absent from
    // `removed`.
    const removed = await database.asCaller(caller, (statements) => removeObjects(statements, id, prefixes));
    // Rows go first, and only the bytes of rows that were really deleted follow. The other way
    // round, a refused delete would leave rows without their bytes.
    await Promise.all(removed.map(({ version }) => files.remove(version)));
    return request.json(removed);
  });

  // Has to stay last, as it matches every address. It throws instead of answering, so that
  // `onError` gives it the same form as other refusals.
  routes.all('*', () => {
    throw new StorageRefusal(404, 'not_found', 'There is no such operation');
  });
  routes.onError((error, request) => {
    const refusal = toRefusal(error);
    if (!refusal) throw error;
    return request.json(refusal.body, 400);
  });
  return routes;
}

/**
 * Errors of Postgres and of Node both carry a `code`, so one switch serves them. Undefined means
 * that the failure is not the sender's, and `onError` throws it on.
 */
function toRefusal(error: Error & { code?: unknown }): StorageRefusal | undefined {
  if (error instanceof StorageRefusal) return error;
  if (error instanceof TokenRefused) return unauthorized(error.message);
  switch (error.code) {
    case '42501':
      return unauthorized(error.message);
    // An upload without `x-upsert` to a taken name ends here, because `placeObject` then inserts
    // without `on conflict`.
    case '23505':
      return duplicate();
    // A sentence for the user, from an access rule.
    case 'P0001':
    // Too many requests of this person wait already.
    case '53300':
      return badRequest(error.message);
    case DISK_FULL:
    case 'ENOSPC':
    case 'EDQUOT':
      // The log keeps the real cause, since the user reads only the general sentence of `noRoom`.
      console.error(`A file was refused: ${error.message}`);
      return noRoom();
    // The sender has gone in the middle of the upload.
    case 'ECONNRESET':
    case 'ERR_STREAM_PREMATURE_CLOSE':
      return badRequest('The upload broke off');
  }
  // Class 22: a text that the database cannot hold, such as one with a zero byte.
  return /^22...$/.test(String(error.code))
    ? badRequest('The request holds characters that cannot be stored')
    : undefined;
}
