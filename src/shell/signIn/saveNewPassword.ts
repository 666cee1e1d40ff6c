import { isAuthRetryableFetchError } from '@supabase/supabase-js';
import type { AccountResult } from '../../core/auth/authContext.ts';
import { errorToText } from '../../core/auth/errorToText.ts';
import { supabase } from '../../core/backend/client.ts';
import { deriveAndStoreBackupKey, loadBackupKey } from '../../core/chatKeys/backupKey.ts';
import { rewrapChatKeysForNewPassword } from '../../core/chatKeys/rewrapKeys.ts';
import { tx } from '../../core/i18n/translate.ts';
import { tabValues } from '../../core/storage/storedValues.ts';

/** Whose new password was sent and may be stored, though nobody has said so or the chat keys are still under the old one. */
const SENT_KEY = 'doroz_new_password_sent';

/**
 * Gives the account its new password and takes the chat keys over to it. Throws when the chat keys fail. A repeat goes
 * on from where it stopped, also after a reload: the account service refuses the password that it has already.
 */
export async function saveNewPassword(userId: string, password: string): Promise<AccountResult> {
  const wasSent = tabValues.read(SENT_KEY) === userId;
  // Before the answer: the page may be reloaded while it waits for one.
  tabValues.write(SENT_KEY, userId);
  const { error } = await supabase.auth.updateUser({ password });
  if (error && !(wasSent && error.code === 'same_password')) {
    if (!wasSent && !isAuthRetryableFetchError(error)) tabValues.remove(SENT_KEY);
    return { error: errorToText(error, tx('Не удалось сохранить пароль.')) };
  }
  // A page without a secure address can neither hold keys nor make any.
  if (crypto.subtle) await takeOverChatKeys(userId, password);
  tabValues.remove(SENT_KEY);
  return { error: null };
}

async function takeOverChatKeys(userId: string, password: string): Promise<void> {
  const oldBackupKey = await loadBackupKey(userId);
  if (oldBackupKey) await rewrapChatKeysForNewPassword(userId, oldBackupKey, password);
  else await deriveAndStoreBackupKey(userId, password);
}
