import type { AccountResult } from '../../core/auth/authContext.ts';
import { errorToText } from '../../core/auth/errorToText.ts';
import { supabase } from '../../core/backend/client.ts';
import { deriveAndStoreBackupKey, loadBackupKey } from '../../core/chatKeys/backupKey.ts';
import { rewrapChatKeysForNewPassword } from '../../core/chatKeys/rewrapKeys.ts';
import { tx } from '../../core/i18n/translate.ts';

/** The account has this password already, but the chat keys are still under the old one. */
let unfinished: { userId: string; password: string } | null = null;

/**
 * Gives the account its new password and takes the chat keys over to it. Throws when the chat keys fail; a repeat then
 * goes on from there, since the account service refuses the same password a second time.
 */
export async function saveNewPassword(password: string): Promise<AccountResult> {
  if (unfinished?.password !== password) {
    const { data, error } = await supabase.auth.updateUser({ password });
    if (error) return { error: errorToText(error, tx('Не удалось сохранить пароль.')) };
    unfinished = { userId: data.user.id, password };
  }
  const { userId } = unfinished;
  // A page without a secure address can neither hold keys nor make any.
  if (crypto.subtle) await takeOverChatKeys(userId, password);
  unfinished = null;
  return { error: null };
}

async function takeOverChatKeys(userId: string, password: string): Promise<void> {
  const oldBackupKey = await loadBackupKey(userId);
  if (oldBackupKey) await rewrapChatKeysForNewPassword(userId, oldBackupKey, password);
  else await deriveAndStoreBackupKey(userId, password);
}
