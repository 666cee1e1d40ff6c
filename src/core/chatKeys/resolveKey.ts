import { supabase } from '../backend/client.ts';
import { sessionUserId } from '../backend/session.ts';
import { loadBackupKey } from './backupKey.ts';
import { loadChatIdentity } from './identity.ts';
import { keyMemory } from './keyMemory.ts';
import {
  fetchOwnConversationKeyRow,
  listConversationMembers,
  openWithBackupKey,
  openWithPrivateKey,
  shareConversationKey,
  unwrapConversationKey,
} from './keyRows.ts';
import { decryptJson, deriveTeamConversationKey, generateConversationKey, type SealedText } from './primitives.ts';

const WRONG_KEY = 'Ключ на этом устройстве не подошёл. Войдите паролем ещё раз.';
const NO_KEY = 'Не удалось получить ключ чата. Откройте чат ещё раз.';

/** How long another member is given to hand the key over, and how often the own row is looked at meanwhile. */
const HANDOVER_MS = 2500;
const POLL_MS = 200;

interface Resolution {
  key: CryptoKey;
  /** The members get the key again, since one of them may lack it. */
  share: boolean;
}

/** The key with which a conversation's calls and old messages are sealed. One resolution at a time per conversation. */
export function getConversationKey(conversationId: string, userId: string): Promise<CryptoKey> {
  const { conversationKeys, conversationLoads } = keyMemory;
  const held = conversationKeys.get(conversationId);
  if (held) return Promise.resolve(held);
  const running = conversationLoads.get(conversationId);
  if (running) return running;

  const load = resolveConversationKey(conversationId, userId).then(({ key, share }) => {
    conversationKeys.set(conversationId, key);
    if (share) void distributeConversationKey(conversationId, key);
    return key;
  });
  const forget = () => conversationLoads.delete(conversationId);
  conversationLoads.set(conversationId, load);
  load.then(forget, forget);
  return load;
}

export function peekConversationKey(conversationId: string): CryptoKey | null {
  return keyMemory.conversationKeys.get(conversationId) ?? null;
}

export function clearConversationKeyCache(conversationId: string): void {
  keyMemory.conversationKeys.delete(conversationId);
  keyMemory.conversationLoads.delete(conversationId);
}

export async function distributeConversationKey(conversationId: string, key: CryptoKey): Promise<void> {
  const members = await listConversationMembers(conversationId).catch(() => []);
  await shareConversationKey(conversationId, key, members);
}

/** A chat that has just begun gets its key, so that both people can call each other. */
export async function shareKeyWithNewConversation(conversationId: string): Promise<void> {
  const userId = await sessionUserId();
  if (!userId || !conversationId) return;
  const key = await getConversationKey(conversationId, userId);
  await distributeConversationKey(conversationId, key);
}

async function resolveConversationKey(conversationId: string, userId: string): Promise<Resolution> {
  if ((await loadConversationKind(conversationId)) === 'team') {
    return { key: await deriveTeamConversationKey(conversationId), share: true };
  }
  const [identity, newest, row, backupKey] = await Promise.all([
    loadChatIdentity(userId),
    newestEncryptedMessage(conversationId),
    fetchOwnConversationKeyRow(conversationId, userId),
    loadBackupKey(userId),
  ]);
  const candidates = [await openWithPrivateKey(row, identity.privateKey), await openWithBackupKey(row, backupKey)];
  for (const key of candidates) if (key && (await keyOpensMessage(key, newest))) return { key, share: true };
  if (!newest) return bootstrapConversationKey(conversationId, userId, identity.privateKey);

  const handed = await pollConversationKey(conversationId, userId, identity.privateKey);
  if (handed && (await keyOpensMessage(handed, newest))) return { key: handed, share: true };
  const derived = await deriveTeamConversationKey(conversationId);
  if (await keyOpensMessage(derived, newest)) return { key: derived, share: false };
  throw new Error(WRONG_KEY);
}

/** Only the member who holds the claim makes the first key; the other waits for it. */
async function bootstrapConversationKey(
  conversationId: string,
  userId: string,
  privateKey: CryptoKey,
): Promise<Resolution> {
  for (let attempt = 0; attempt < 2; attempt++) {
    if (await mayMakeKey(conversationId)) return { key: await generateConversationKey(), share: true };
    const key = await pollConversationKey(conversationId, userId, privateKey);
    if (key) return { key, share: true };
  }
  throw new Error(NO_KEY);
}

/**
 * A backend without the procedure lets everybody make a key. Any other failure, a lost connection included, must not:
 * a rival key would replace the one that the other side uses.
 */
async function mayMakeKey(conversationId: string): Promise<boolean> {
  const { data, error } = await supabase.rpc('claim_conversation_e2ee_bootstrap', {
    p_conversation_id: conversationId,
  });
  if (error && error.code !== 'PGRST202') throw error;
  return error !== null || data === true;
}

async function pollConversationKey(
  conversationId: string,
  userId: string,
  privateKey: CryptoKey,
): Promise<CryptoKey | null> {
  const backupKey = await loadBackupKey(userId);
  for (const deadline = Date.now() + HANDOVER_MS; Date.now() < deadline; ) {
    const row = await fetchOwnConversationKeyRow(conversationId, userId).catch(() => null);
    const key = row && (await unwrapConversationKey(row, privateKey, backupKey));
    if (key) return key;
    await new Promise((resolve) => setTimeout(resolve, POLL_MS));
  }
  return null;
}

async function loadConversationKind(conversationId: string): Promise<string> {
  const { data, error } = await supabase
    .from('team_conversations')
    .select('kind')
    .eq('id', conversationId)
    .maybeSingle();
  if (error) throw error;
  return data?.kind ?? '';
}

async function newestEncryptedMessage(conversationId: string): Promise<SealedText | null> {
  const { data, error } = await supabase
    .from('team_chat_messages')
    .select('ciphertext, nonce')
    .eq('conversation_id', conversationId)
    .order('created_at', { ascending: false })
    .limit(1)
    .maybeSingle();
  if (error) throw error;
  const isPlain = !data?.ciphertext || !data.nonce || data.nonce === 'plain' || data.ciphertext.trim().startsWith('{');
  return isPlain ? null : { ciphertext: data.ciphertext, nonce: data.nonce };
}

/** Without an encrypted message any key that opens its row is the right one. */
async function keyOpensMessage(key: CryptoKey, newest: SealedText | null): Promise<boolean> {
  if (!newest) return true;
  return decryptJson(key, newest.ciphertext, newest.nonce).then(
    () => true,
    () => false,
  );
}
