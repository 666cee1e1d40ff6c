/*
 * Finds the key that opens a person's chat backups, trying memory first, then the password of a
 * running sign-in, then the copy stored on the device. Whatever is found or derived is put into
 * the shared key memory, so later calls in the page skip the slower ways. The password has to be
 * set before the load that should use it.
 */
import { base64ToBytes, bytesToBase64 } from './base64.ts';
import { loadStoredBackupKey, saveStoredBackupKey } from './keyDatabase.ts';
import { keyMemory } from './keyMemory.ts';
import { backupKeyFromPassword, exportRawKey, importAesKey } from './primitives.ts';

/** The password being entered, while the sign-in runs. It is never stored. */
let sessionPassword: string | null = null;

export function setSessionPassword(password: string | null): void {
  sessionPassword = password;
}

export async function loadBackupKey(userId: string): Promise<CryptoKey | null> {
  const { backupKeys } = keyMemory;
  const held = backupKeys.get(userId);
  if (held) return held;
  if (sessionPassword) {
    try {
      return await deriveAndStoreBackupKey(userId, sessionPassword);
    } catch {
      // The stored key may still serve.
    }
  }
  try {
    const stored = await loadStoredBackupKey(userId);
    if (!stored) return null;
    const key = await importAesKey(base64ToBytes(stored));
    backupKeys.set(userId, key);
    return key;
  } catch {
    // A failed read looks the same to the caller as no stored key.
    return null;
  }
}

export async function deriveAndStoreBackupKey(userId: string, password: string): Promise<CryptoKey> {
  const key = await backupKeyFromPassword(userId, password);
  await storeBackupKey(userId, key);
  return key;
}

export async function storeBackupKey(userId: string, key: CryptoKey): Promise<void> {
  // Memory is filled before the slower save.
  keyMemory.backupKeys.set(userId, key);
  await saveStoredBackupKey(userId, bytesToBase64(await exportRawKey(key)));
}
