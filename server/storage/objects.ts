import { randomUUID } from 'node:crypto';
import { takeRights } from '../database/callerRights.ts';
import type { SharedDatabase } from '../database/takingTurns.ts';
import type { Caller, Statements } from '../database/types.ts';
import type { ObjectPath } from './objectPath.ts';
import { noBucket, noObject } from './refusal.ts';

export interface Bucket {
  id: string;
  public: boolean;
  file_size_limit: number | null;
  allowed_mime_types: string[] | null;
}

interface FileFacts {
  size: number;
  mimetype: string;
  cacheControl: string;
}

export interface StoredObject {
  id: string;
  name: string;
  /** Id of the bytes: a replaced file has new ones. */
  version: string;
  metadata: FileFacts;
  updated_at: Date;
}

export async function findBucket(statements: Statements, id: string): Promise<Bucket> {
  const { rows } = await statements.query<Bucket>(
    'select id, public, file_size_limit, allowed_mime_types from storage.buckets where id = $1',
    [id],
  );
  if (!rows[0]) throw noBucket();
  return rows[0];
}

export async function findObject(statements: Statements, { bucket, name }: ObjectPath): Promise<StoredObject> {
  const { rows } = await statements.query<StoredObject>(
    'select id, name, version, metadata, updated_at from storage.objects where bucket_id = $1 and name = $2',
    [bucket, name],
  );
  if (!rows[0]) throw noObject();
  return rows[0];
}

interface NewObject extends ObjectPath {
  replace: boolean;
  version: string;
  facts: FileFacts;
}

/** Under the caller's rights. Answers the id of the object, and of the bytes that it had before. */
export async function placeObject(
  statements: Statements,
  caller: Caller,
  { bucket, name, version, facts, replace }: NewObject,
): Promise<{ id: string; replaced?: string }> {
  // Of two uploads to one name the second has to see the bytes of the first, to take them away.
  await statements.query("select pg_advisory_xact_lock(hashtextextended($1 || '/' || $2, 0))", [bucket, name]);
  const { rows } = await statements.query<{ id: string; version: string }>(
    'select id, version from storage.objects where bucket_id = $1 and name = $2',
    [bucket, name],
  );
  // Otherwise the insert fails on the name, but only after the rights were checked: strangers don't learn what exists.
  const present = replace ? rows[0] : undefined;

  const id = randomUUID();
  const owner = typeof caller.claims.sub === 'string' ? caller.claims.sub : null;
  // Where there is nothing to replace, the right to insert is enough.
  const onPresent = `on conflict (bucket_id, name) do update set owner_id = excluded.owner_id,
    metadata = excluded.metadata, version = excluded.version, updated_at = now()`;
  await takeRights(caller, statements);
  await statements.query(
    `insert into storage.objects (id, bucket_id, name, owner_id, metadata, version)
     values ($1, $2, $3, $4, $5, $6) ${present ? onPresent : ''}`,
    [id, bucket, name, owner, JSON.stringify(facts), version],
  );
  return present ? { id: present.id, replaced: present.version } : { id };
}

class TakenBack extends Error {}

/** Refuses what `placeObject` would refuse, and changes nothing. */
export async function checkPlace(
  database: SharedDatabase,
  caller: Caller,
  place: Omit<NewObject, 'version' | 'facts'>,
): Promise<void> {
  const attempt = database.onBehalfOf(caller, async (statements) => {
    const facts = { size: 0, mimetype: '', cacheControl: '' };
    await placeObject(statements, caller, { ...place, version: '', facts });
    throw new TakenBack();
  });
  await attempt.catch((error) => {
    if (!(error instanceof TakenBack)) throw error;
  });
}

export async function removeObjects(statements: Statements, bucket: string, names: string[]) {
  const { rows } = await statements.query<StoredObject>(
    `delete from storage.objects where bucket_id = $1 and name = any ($2)
     returning id, bucket_id, name, owner_id, version, metadata, created_at, updated_at, last_accessed_at`,
    [bucket, names],
  );
  return rows;
}
