/*
 * Re-seals a person's conversation keys and private identity key under a backup key derived from a
 * new password. Each key row is opened with the identity or the old backup key, and only its
 * backup copy is rewritten; wrapped_key doesn't depend on the password. The new key is stored on
 * the device as the last step.
 */
import { supabase } from '../backend/client.ts';
import { currentTime } from '../time/currentTime.ts';
import { storeBackupKey } from './backupKey.ts';
import { loadChatIdentity } from './identity.ts';
import { saveIdentityBackup } from './identityBackup.ts';
import { keyMemory } from './keyMemory.ts';
import { unwrapConversationKey } from './keyRows.ts';
import { backupKeyFromPassword, joinBackupBlob, wrapKeyWithBackup } from './primitives.ts';

/**
 * Moves everything that the old password opens to the new one. The device keeps the old key until all is moved, so a
 * run that broke off can be repeated.
 */
export async function rewrapChatKeysForNewPassword(
  userId: string,
  oldBackupKey: CryptoKey,
  newPassword: string,
): Promise<void> {
  // Set before the identity is loaded, so that code consulting this memory finds the key under
  // which the existing backups are sealed.
  keyMemory.backupKeys.set(userId, oldBackupKey);
  const identity = await loadChatIdentity(userId);
  const newBackupKey = await backupKeyFromPassword(userId, newPassword);

  const { data: rows, error } = await supabase
    .from('team_conversation_keys')
    .select('conversation_id, wrapped_key, wrapped_backup')
    .eq('user_id', userId);
  if (error) throw error;
  for (const row of rows) {
    const key = await unwrapConversationKey(row, identity.privateKey, oldBackupKey);
    // A row that neither key opens keeps its present copy, and the remaining rows still move.
    if (!key) continue;
    const wrapped_backup = joinBackupBlob(await wrapKeyWithBackup(key, newBackupKey));
    await supabase
      .from('team_conversation_keys')
      .update({ wrapped_backup, updated_at: currentTime().toISOString() })
      .eq('conversation_id', row.conversation_id)
      .eq('user_id', userId);
  }
  // A temporary identity must not overwrite the backup of the lasting one.
  if (!identity.temporary) await saveIdentityBackup(userId, identity.privateJwk, newBackupKey);
  await storeBackupKey(userId, newBackupKey);
}
