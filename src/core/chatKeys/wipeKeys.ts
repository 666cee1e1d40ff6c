import { deleteStoredKeys } from './keyDatabase.ts';
import { forgetKeysInMemory } from './keyMemory.ts';

/** Removes a person's chat keys from this device, or everybody's; never fails. */
export async function wipeLocalChatKeys(userId?: string): Promise<void> {
  forgetKeysInMemory();
  await deleteStoredKeys(userId).catch(() => undefined);
}
