import { supabase } from '../backend/client.ts';
import { sessionUserId } from '../backend/session.ts';
import { distinctIds } from '../records/ids.ts';
import { currentTime } from '../time/currentTime.ts';
import { loadBackupKey } from './backupKey.ts';
import {
  importPublicIdentityKey,
  joinBackupBlob,
  splitBackupBlob,
  unwrapKeyWithBackup,
  unwrapKeyWithPrivate,
  wrapKeyForMember,
  wrapKeyWithBackup,
} from './primitives.ts';

export interface OwnKeyRow {
  wrapped_key: string | null;
  wrapped_backup: string | null;
}

const OLDER_BACKEND = /wrapped_backup|schema cache|column/i;

/** The signed-in member's own row; a read that fails is no answer and fails the resolution. */
export async function fetchOwnConversationKeyRow(conversationId: string, userId: string): Promise<OwnKeyRow> {
  const read = (columns: string) =>
    supabase
      .from('team_conversation_keys')
      .select(columns)
      .eq('conversation_id', conversationId)
      .eq('user_id', userId)
      .maybeSingle<Partial<OwnKeyRow>>();
  let answer = await read('wrapped_key, wrapped_backup');
  if (answer.error && OLDER_BACKEND.test(answer.error.message)) answer = await read('wrapped_key');
  if (answer.error) throw answer.error;
  return { wrapped_key: answer.data?.wrapped_key || null, wrapped_backup: answer.data?.wrapped_backup || null };
}

export async function listConversationMembers(conversationId: string): Promise<string[]> {
  const { data: conversation } = await supabase
    .from('team_conversations')
    .select('kind, workspace_id, member_lo, member_hi')
    .eq('id', conversationId)
    .maybeSingle();
  if (!conversation) return [];
  if (!conversation.workspace_id) return distinctIds([conversation.member_lo, conversation.member_hi]);

  const [owner, members] = await Promise.all([
    supabase.from('workspaces').select('owner_id').eq('id', conversation.workspace_id).maybeSingle(),
    supabase
      .from('team_members')
      .select('member_id')
      .eq('workspace_id', conversation.workspace_id)
      .eq('status', 'active'),
  ]);
  return distinctIds([owner.data?.owner_id, ...(members.data ?? []).map((member) => member.member_id)]);
}

/** Hands the key to the members who have published an identity. Best effort: each later resolution shares again. */
export async function shareConversationKey(conversationId: string, key: CryptoKey, memberIds: string[]): Promise<void> {
  try {
    const ids = distinctIds(memberIds);
    if (ids.length === 0) return;
    const [self, profiles] = await Promise.all([
      sessionUserId(),
      supabase.from('profiles').select('id, chat_pubkey').in('id', ids),
    ]);
    const updated_at = currentTime().toISOString();
    const rows = await Promise.all(
      (profiles.data ?? []).map(async (profile) => {
        const wrapped_key = await wrapFor(profile.chat_pubkey, key);
        if (!wrapped_key) return null;
        return { conversation_id: conversationId, user_id: profile.id as string, wrapped_key, updated_at };
      }),
    );
    const readable = rows.filter((row) => row !== null);
    const own = readable.find((row) => row.user_id === self);
    const others = readable.filter((row) => row !== own);
    await Promise.all([own && storeOwnRow(own, key), others.length > 0 && storeRows(others)]);
  } catch {
    // The members ask for the key again when they need it.
  }
}

interface KeyRow {
  conversation_id: string;
  user_id: string;
  wrapped_key: string;
  updated_at: string;
  wrapped_backup?: string;
}

/**
 * Written apart from the others' rows: in one request the backup column would count for every row and empty the copies
 * that the other members keep.
 */
async function storeOwnRow(row: KeyRow, key: CryptoKey): Promise<void> {
  const backupKey = await loadBackupKey(row.user_id);
  if (!backupKey) return storeRows([row]);
  const wrapped_backup = joinBackupBlob(await wrapKeyWithBackup(key, backupKey));
  const { error } = await upsert([{ ...row, wrapped_backup }]);
  if (error && OLDER_BACKEND.test(error.message)) await storeRows([row]);
}

/** One refused row, such as that of a member who has just left, must not keep the key from the others. */
async function storeRows(rows: KeyRow[]): Promise<void> {
  const { error } = await upsert(rows);
  if (error && rows.length > 1) await Promise.all(rows.map((row) => upsert([row])));
}

function upsert(rows: KeyRow[]) {
  return supabase.from('team_conversation_keys').upsert(rows, { onConflict: 'conversation_id,user_id' });
}

async function wrapFor(publicJwk: string | null, key: CryptoKey): Promise<string | null> {
  if (!publicJwk) return null;
  try {
    return await wrapKeyForMember(key, await importPublicIdentityKey(publicJwk));
  } catch {
    return null;
  }
}

/** Opens a key row with the identity, else with the copy under the backup key. */
export async function unwrapConversationKey(
  row: OwnKeyRow,
  privateKey: CryptoKey,
  backupKey: CryptoKey | null,
): Promise<CryptoKey | null> {
  return (await openWithPrivateKey(row, privateKey)) ?? (await openWithBackupKey(row, backupKey));
}

export async function openWithPrivateKey(row: OwnKeyRow, privateKey: CryptoKey): Promise<CryptoKey | null> {
  if (!row.wrapped_key) return null;
  return unwrapKeyWithPrivate(row.wrapped_key, privateKey).catch(() => null);
}

export async function openWithBackupKey(row: OwnKeyRow, backupKey: CryptoKey | null): Promise<CryptoKey | null> {
  const sealed = splitBackupBlob(row.wrapped_backup);
  if (!sealed || !backupKey) return null;
  return unwrapKeyWithBackup(sealed, backupKey).catch(() => null);
}
