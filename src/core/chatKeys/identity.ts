import { supabase } from '../backend/client.ts';
import { withTabLock } from '../offline/tabLock.ts';
import { loadBackupKey } from './backupKey.ts';
import {
  loadIdentityBackup,
  restorePrivateKeyFromBackup,
  samePublicKey,
  saveIdentityBackup,
} from './identityBackup.ts';
import { loadLocalPrivateKey, saveLocalPrivateKey } from './keyDatabase.ts';
import { keyMemory } from './keyMemory.ts';
import {
  exportPrivateJwk,
  generateIdentityKeyPair,
  importPrivateIdentityKey,
  publicJwkFromPrivate,
} from './primitives.ts';

export interface ChatIdentity {
  publicJwk: string;
  privateJwk: string;
  privateKey: CryptoKey;
  /** Made for this moment only, since this device can't open the published identity. Never stored or published. */
  temporary: boolean;
}

/** Starts the load where nobody waits for it. */
export function preloadChatIdentity(userId: string): void {
  loadChatIdentity(userId).catch(() => undefined);
}

export function loadChatIdentity(userId: string): Promise<ChatIdentity> {
  const { identityLoads } = keyMemory;
  const running = identityLoads.get(userId);
  if (running) return running;

  const forget = () => identityLoads.delete(userId);
  // Two tabs of a new account would otherwise each make an identity and publish it over the other's.
  const load = withTabLock(`doroz-chat-identity:${userId}`, () => openIdentity(userId));
  identityLoads.set(userId, load);
  // A failed load is tried again, and a later password may open what a temporary identity could not.
  load.then((identity) => identity.temporary && forget(), forget);
  return load;
}

async function openIdentity(userId: string): Promise<ChatIdentity> {
  const [local, backupKey, stored] = await Promise.all([
    loadLocalPrivateKey(userId),
    loadBackupKey(userId),
    loadIdentityBackup(userId),
  ]);
  const published = stored.publicJwk;
  const fitsPublished = local && (!published || samePublicKey(publicJwkFromPrivate(local), published));
  const restored = await restorePrivateKeyFromBackup(stored.privWrapped, backupKey, published);
  if (local && fitsPublished) {
    const isOutdated = backupKey && stored.privWrapped && !restored && !(await isSessionAlive());
    return settle(userId, local, published, isOutdated ? null : backupKey);
  }
  if (restored) {
    await saveLocalPrivateKey(userId, restored);
    return settle(userId, restored, published, backupKey);
  }
  if (local) return settle(userId, local, null, backupKey);

  const created = await exportPrivateJwk((await generateIdentityKeyPair()).privateKey);
  if (published) return { ...(await readIdentity(created)), publicJwk: published, temporary: true };
  await saveLocalPrivateKey(userId, created);
  return settle(userId, created, null, backupKey);
}

/** Publishes the identity unless it is, and renews its backup, which the newest password then opens. */
async function settle(
  userId: string,
  privateJwk: string,
  published: string | null,
  backupKey: CryptoKey | null,
): Promise<ChatIdentity> {
  const identity = await readIdentity(privateJwk);
  const isPublished = published !== null || (await publishIdentity(userId, identity.publicJwk));
  if (isPublished) await saveIdentityBackup(userId, privateJwk, backupKey);
  return identity;
}

/**
 * A change of password ends the other sessions, but their tokens hold for a while. Such a device still has the key of
 * the old password, and must not renew the backup with it.
 */
async function isSessionAlive(): Promise<boolean> {
  const { error } = await supabase.auth.getUser();
  return !error;
}

async function publishIdentity(userId: string, publicJwk: string): Promise<boolean> {
  const { data, error } = await supabase
    .from('profiles')
    .update({ chat_pubkey: publicJwk })
    .eq('id', userId)
    .select('id');
  return !error && data.length > 0;
}

async function readIdentity(privateJwk: string): Promise<ChatIdentity> {
  const publicJwk = publicJwkFromPrivate(privateJwk);
  return { publicJwk, privateJwk, privateKey: await importPrivateIdentityKey(privateJwk), temporary: false };
}
