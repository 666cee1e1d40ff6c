/*
 * Plays people, devices and pages against one real test server to show that chat identities and
 * conversation keys survive new devices, lost requests and changed passwords. A test signs someone
 * up, takes the key modules of the page opened last and compares the keys they give with those of
 * another device or with the rows in the database. The order of opening pages matters, since it
 * decides whose modules keysOfPage returns; modules taken earlier stay with their own page.
 */
import { createClient } from '@supabase/supabase-js';
import { expect, test, vi } from 'vitest';
import { PASSWORD, signUp } from '../testing/accounts.ts';
import { createDevice } from '../testing/page.ts';
import { breakRequests, openServer } from '../testing/server.ts';

/**
 * All tests share this server, so each signs up its own people instead of counting on an empty
 * database.
 */
const server = await openServer();

/** The modules of the page that was opened last. */
async function keysOfPage() {
  return {
    ...(await import('./identity.ts')),
    ...(await import('./resolveKey.ts')),
    ...(await import('./rewrapKeys.ts')),
    ...(await import('./backupKey.ts')),
    ...(await import('./primitives.ts')),
  };
}

/** A new device of a person who knows the password. */
async function signInElsewhere(email: string, password = PASSWORD) {
  const page = await (await createDevice(server)).open();
  expect((await page.auth().signIn(email, password)).error).toBeNull();
  return page;
}

/**
 * Gives the first row alone, and undefined despite the type when nothing is found.
 */
async function readOne<Row>(sql: string, ...values: unknown[]): Promise<Row> {
  return (await server.database.query<Row>(sql, values)).rows[0];
}

const publishedKey = (id: string) =>
  readOne<{ chat_pubkey: string }>('select chat_pubkey from profiles where id = $1', id);

/** Anna invites Boris to a direct chat; her page stays open. */
async function openDirectChat() {
  const boris = await signUp(server, await createDevice(server), 'Борис');
  // Loading the identity publishes Boris's public key before Anna's page opens.
  await (await keysOfPage()).loadChatIdentity(boris.id);
  const code = await readOne<{ invite_code: string }>('select invite_code from profiles where id = $1', boris.id);

  // Anna comes second so that the next keysOfPage gives her modules, not those of Boris.
  const anna = await signUp(server, await createDevice(server), 'Анна');
  const { data, error } = await anna.page.supabase.rpc('invite_direct_chat', { p_invite_code: code.invite_code });
  expect(error).toBeNull();
  return { anna, boris, conversation: data as string };
}

test('A person has the same identity on every device', async () => {
  const { email, id } = await signUp(server, await createDevice(server));
  const first = await (await keysOfPage()).loadChatIdentity(id);
  await signInElsewhere(email);
  const second = await (await keysOfPage()).loadChatIdentity(id);
  // The second device holds no private key, so an equal one can only come from the backup. A
  // temporary identity would carry the published public key with a different private one.
  expect(second.privateJwk).toBe(first.privateJwk);
  expect((await publishedKey(id)).chat_pubkey).toBe(first.publicJwk);
});

test.each(['/profiles?', '/chat_identity_backups?'])(
  'A new device that fails to read %s replaces no identity, and tries again',
  async (address) => {
    const { email, id } = await signUp(server, await createDevice(server));
    const first = await (await keysOfPage()).loadChatIdentity(id);

    const device = await createDevice(server);
    const page = await device.open();
    // Broken only after the page has opened, so that the failure meets the sign-in and the load.
    breakRequests(address);
    await page.auth().signIn(email, PASSWORD);
    const keys = await keysOfPage();
    // Both reads run before a key is generated, so a failure of either must stop the load there.
    // Taken for an empty answer, it could lead to a new identity over the old one.
    await expect(keys.loadChatIdentity(id)).rejects.toBeTruthy();
    vi.unstubAllGlobals();
    // The same page can try again because a failed load is dropped from the running ones.
    expect((await keys.loadChatIdentity(id)).publicJwk).toBe(first.publicJwk);
    expect((await publishedKey(id)).chat_pubkey).toBe(first.publicJwk);
  },
);

test('Both people of a chat get one key, and sharing leaves the copies of the other alone', async () => {
  const { anna, boris, conversation } = await openDirectChat();
  const annaKeys = await keysOfPage();
  await annaKeys.shareKeyWithNewConversation(conversation);
  const annaRaw = await annaKeys.exportRawKey(await annaKeys.getConversationKey(conversation, anna.id));

  await signInElsewhere(boris.email);
  const borisKeys = await keysOfPage();
  // Boris shares after Anna already has, which must neither make a second key nor spoil her copy.
  await borisKeys.shareKeyWithNewConversation(conversation);
  const borisRaw = await borisKeys.exportRawKey(await borisKeys.getConversationKey(conversation, boris.id));
  expect(borisRaw).toEqual(annaRaw);

  const { rows } = await server.database.query<{ wrapped_backup: string | null }>(
    'select wrapped_backup from team_conversation_keys where conversation_id = $1',
    [conversation],
  );
  // One row for each person, both with a backup copy; a missing one would show as 'object', the
  // typeof of null.
  expect(rows.map((row) => typeof row.wrapped_backup)).toEqual(['string', 'string']);
});

test('A claim that gets no answer makes no key of its own', async () => {
  const { anna, conversation } = await openDirectChat();
  const keys = await keysOfPage();
  breakRequests('claim_conversation_e2ee_bootstrap');
  await expect(keys.getConversationKey(conversation, anna.id)).rejects.toBeTruthy();
  vi.unstubAllGlobals();
  // No row may be left behind, since a key made without the claim could differ from the one the
  // other person gets.
  expect(
    await readOne('select count(*)::int as rows from team_conversation_keys where conversation_id = $1', conversation),
  ).toEqual({ rows: 0 });
  await expect(keys.getConversationKey(conversation, anna.id)).resolves.toBeTruthy();
});

test('After a change of password a new device opens the identity and the old chats', async () => {
  const { anna, conversation } = await openDirectChat();
  const keys = await keysOfPage();
  await keys.shareKeyWithNewConversation(conversation);
  const identity = await keys.loadChatIdentity(anna.id);
  const raw = await keys.exportRawKey(await keys.getConversationKey(conversation, anna.id));

  // The key of the old password is needed to open the existing copies before they are wrapped
  // anew.
  const oldKey = await keys.loadBackupKey(anna.id);
  expect((await anna.page.supabase.auth.updateUser({ password: 'новый-пароль-8' })).error).toBeNull();
  await keys.rewrapChatKeysForNewPassword(anna.id, oldKey!, 'новый-пароль-8');

  // This device has nothing stored, so it depends wholly on copies that the new password opens.
  await signInElsewhere(anna.email, 'новый-пароль-8');
  const later = await keysOfPage();
  expect((await later.loadChatIdentity(anna.id)).privateJwk).toBe(identity.privateJwk);
  expect(await later.exportRawKey(await later.getConversationKey(conversation, anna.id))).toEqual(raw);
});

test('A device that has missed a change of password does not put the backup under the old one again', async () => {
  const device = await createDevice(server);
  const { email, id } = await signUp(server, device);
  const keys = await keysOfPage();
  const { privateJwk } = await keys.loadChatIdentity(id);

  // A bare client changes the password without the chat modules, so the first device learns
  // nothing of it. Its session is not persisted and stays apart from the device's own.
  const other = createClient(server.url, server.anonKey, { auth: { persistSession: false, autoRefreshToken: false } });
  await other.auth.signInWithPassword({ email, password: PASSWORD });
  expect((await other.auth.updateUser({ password: 'новый-пароль-8' })).error).toBeNull();
  // Does by hand what another device would: the same private key, encrypted under the new
  // password.
  const priv_wrapped = await keys.encryptToBackupBlob(
    privateJwk,
    await keys.backupKeyFromPassword(id, 'новый-пароль-8'),
  );
  await other.from('chat_identity_backups').upsert({ user_id: id, priv_wrapped }).throwOnError();

  // The change has ended its session.
  await device.open();
  // The device still holds the identity and the key of the old password, but its load has to end
  // in a refusal, not in a renewed backup.
  await expect((await keysOfPage()).loadChatIdentity(id)).rejects.toThrow('permission denied');

  await signInElsewhere(email, 'новый-пароль-8');
  // Opening the identity with the new password shows that the backup was left as the other client
  // wrote it.
  expect((await (await keysOfPage()).loadChatIdentity(id)).privateJwk).toBe(privateJwk);
});
