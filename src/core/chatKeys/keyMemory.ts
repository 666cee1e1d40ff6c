import type { ChatIdentity } from './identity.ts';

interface KeyMemory {
  conversationKeys: Map<string, CryptoKey>;
  conversationLoads: Map<string, Promise<CryptoKey>>;
  identityLoads: Map<string, Promise<ChatIdentity>>;
  backupKeys: Map<string, CryptoKey>;
}

/**
 * Keys held for the life of the page. A load keeps the memory it began with, so what it finds after the user has changed
 * lands in one that nobody reads any more.
 */
export let keyMemory = emptyMemory();

export function forgetKeysInMemory(): void {
  keyMemory = emptyMemory();
}

function emptyMemory(): KeyMemory {
  return { conversationKeys: new Map(), conversationLoads: new Map(), identityLoads: new Map(), backupKeys: new Map() };
}
