/*
 * Checks who may write and read the wrapped keys of a direct chat, who gets to make its first key,
 * and who can reach the backup of a private key. Each test begins with two teammates who share a
 * direct chat and a third person outside it. Keys are written with `share` and read back with
 * `keysOf`, whose query has no filter, so it shows just what the database lets that person see.
 */
import { afterAll, beforeEach, expect, test } from 'vitest';
import { startTestServer } from '../../server/testing/testServer.ts';
import { call, dataOf, makeTeam, type Person, refusalOf, signUp } from './people.ts';

const server = await startTestServer();
afterAll(() => server.close());

let anna: Person;
let boris: Person;
let vera: Person;
let chat: string;

beforeEach(async () => {
  ({ Анна: anna, Борис: boris, Вера: vera } = await signUp(server, 'Анна', 'Борис', 'Вера'));
  await makeTeam(anna, boris);
  chat = await call(anna, 'open_or_create_direct_chat', { p_other: boris.id });
});

const now = () => new Date().toISOString();

/** One upsert for all members, as the client shares a key: only the writer's own row has a backup. */
function share(person: Person, key: string, members: Person[]) {
  // The writer's row is found by comparing objects, so `members` must hold the very object passed
  // as `person`. When rows differ in their fields, supabase-js names the columns of all of them,
  // and a missing wrapped_backup arrives as null; the stored backups of the others have to survive
  // that.
  return person.client.from('team_conversation_keys').upsert(
    members.map((member) => ({
      conversation_id: chat,
      user_id: member.id,
      wrapped_key: `${key} for ${member.id}`,
      updated_at: now(),
      ...(member === person && { wrapped_backup: `${key} backup` }),
    })),
    { onConflict: 'conversation_id,user_id' },
  );
}

async function keysOf(person: Person) {
  return dataOf(person.client.from('team_conversation_keys').select('user_id, wrapped_key, wrapped_backup'));
}

test('sharing a key renews it for all and leaves the backups of the others alone', async () => {
  await dataOf(share(anna, 'first', [anna, boris]));
  await dataOf(share(boris, 'first', [boris, anna]));
  // This rewrites both rows: Boris now has the 'second' key from Anna, but his backup is still the
  // 'first' one that he wrote himself a step earlier.
  await dataOf(share(anna, 'second', [anna, boris]));
  expect(await keysOf(anna)).toEqual([
    { user_id: anna.id, wrapped_key: `second for ${anna.id}`, wrapped_backup: 'second backup' },
  ]);
  expect(await keysOf(boris)).toEqual([
    { user_id: boris.id, wrapped_key: `second for ${boris.id}`, wrapped_backup: 'first backup' },
  ]);
});

test('no key goes to or comes from a stranger', async () => {
  // One outsider in the list fails the whole statement, so Anna's own row is not stored either;
  // the empty list at the end confirms it.
  expect(await refusalOf(share(anna, 'first', [anna, vera]))).toBe('Чат недоступен');
  expect(await refusalOf(share(vera, 'forged', [anna]))).toBe('Чат недоступен');
  // For a row of her own, Vera is stopped by 42501, the Postgres code for insufficient privilege,
  // and not by a sentence.
  expect((await share(vera, 'forged', [vera])).error?.code).toBe('42501');
  expect(await keysOf(anna)).toEqual([]);
});

test('of two who open a new chat at once, one makes the key', async () => {
  const claim = (person: Person) =>
    call<boolean>(person, 'claim_conversation_e2ee_bootstrap', { p_conversation_id: chat });
  const claims = await Promise.all([claim(anna), claim(boris), claim(anna)]);
  // Sorting puts false before true, so it does not matter which claim won. Anna asks twice at
  // once, and still there is a single winner.
  expect(claims.sort()).toEqual([false, false, true]);

  // Ages the claim by five seconds instead of waiting. A claim that old no longer holds, so Boris
  // can take over as long as no key has been shared.
  const age = `update conversation_key_claims set claimed_at = claimed_at - interval '5 seconds' where conversation_id = $1`;
  await server.database.query(age, [chat]);
  expect(await claim(boris)).toBe(true);

  // Old messages can only be opened with the key that somebody still has.
  await dataOf(share(anna, 'old', [anna]));
  const encrypted = `insert into team_chat_messages (conversation_id, author_id, author_name, ciphertext, nonce)
    values ($1, $2, 'Анна', 'bm90IHBsYWlu', 'aXY=')`;
  await server.database.query(encrypted, [chat, anna.id]);
  // Aged once more, so that the refusal below comes from the stored key and message and not from a
  // claim that is still fresh.
  await server.database.query(age, [chat]);
  expect(await claim(boris)).toBe(false);
});

test('only its owner reads and writes the backup of a private key', async () => {
  const backup = { user_id: anna.id, priv_wrapped: 'sealed', updated_at: now() };
  await dataOf(anna.client.from('chat_identity_backups').upsert(backup));
  // Without a filter this asks for every row that Boris may read; he gets an empty list and no
  // error.
  expect(await dataOf(boris.client.from('chat_identity_backups').select('*'))).toEqual([]);
  expect((await boris.client.from('chat_identity_backups').upsert(backup)).error?.code).toBe('42501');
  expect(await dataOf(anna.client.from('chat_identity_backups').select('priv_wrapped'))).toEqual([
    { priv_wrapped: 'sealed' },
  ]);
});
