import { clear, createStore, del, get, set, type UseStore } from 'idb-keyval';
import { deviceValues } from '../storage/storedValues.ts';

/** The device's store of chat keys. Copies in local storage come from earlier versions and are only read. */
const IDENTITY_KEY_PREFIX = 'doroz_chat_identity:';
const BACKUP_KEY_PREFIX = 'doroz_chat_backup:';
const STORED_BACKUP_KEY_PREFIX = 'backup:';

let database: UseStore | null = null;

export function loadLocalPrivateKey(userId: string): Promise<string | null> {
  return read(userId, IDENTITY_KEY_PREFIX + userId);
}

export function saveLocalPrivateKey(userId: string, privateJwk: string): Promise<void> {
  return set(userId, privateJwk, open());
}

export function loadStoredBackupKey(userId: string): Promise<string | null> {
  return read(STORED_BACKUP_KEY_PREFIX + userId, BACKUP_KEY_PREFIX + userId);
}

export function saveStoredBackupKey(userId: string, base64: string): Promise<void> {
  return set(STORED_BACKUP_KEY_PREFIX + userId, base64, open());
}

/** Removes one person's keys, or everybody's. */
export async function deleteStoredKeys(userId?: string): Promise<void> {
  if (userId) {
    removeCopies((key) => key === IDENTITY_KEY_PREFIX + userId || key === BACKUP_KEY_PREFIX + userId);
    await Promise.all([del(userId, open()), del(STORED_BACKUP_KEY_PREFIX + userId, open())]);
  } else {
    removeCopies((key) => key.startsWith(IDENTITY_KEY_PREFIX) || key.startsWith(BACKUP_KEY_PREFIX));
    await clear(open());
  }
}

/** A database that can't be read fails the load: taking it for empty would make a second identity. */
async function read(key: string, copyKey: string): Promise<string | null> {
  return (await get<string>(key, open())) || deviceValues.read(copyKey);
}

function removeCopies(matches: (key: string) => boolean): void {
  for (const key of deviceValues.keys().filter(matches)) deviceValues.remove(key);
}

function open(): UseStore {
  database ??= createStore('doroz-chat-keys-v1', 'keys');
  return database;
}
