import { loadBackupKey } from '../../core/chatKeys/backupKey.ts';
import { type ChatIdentity, loadChatIdentity } from '../../core/chatKeys/identity.ts';
import { fetchOwnConversationKeyRow, unwrapConversationKey } from '../../core/chatKeys/keyRows.ts';
import type { SealedText } from '../../core/chatKeys/primitives.ts';
import { distributeConversationKey, getConversationKey } from '../../core/chatKeys/resolveKey.ts';
import { type CallSignal, decryptCallSignal, encryptCallSignal } from './callSignals.ts';

/**
 * The conversation's key as one call sees it. The caller hands his out before he rings, and the callee reads it. A
 * device that can't open the user's identity (he signed in there without a password) hands out a key of its own
 * instead, in the middle of the ringing; the others then follow it.
 */
export class SignalKeys {
  /** The first one seals. */
  private keys: CryptoKey[] = [];
  private loading: Promise<void> | null = null;
  private identity: Promise<ChatIdentity> | null = null;

  constructor(
    private readonly conversationId: string,
    private readonly userId: string,
    private readonly isCaller: boolean,
  ) {}

  load(): Promise<void> {
    this.loading ??= this.firstKey().then((key) => {
      this.keys = [key];
    });
    return this.loading;
  }

  async seal(signal: CallSignal): Promise<SealedText> {
    await this.load();
    return encryptCallSignal(this.keys[0]!, signal);
  }

  async unseal(payload: Record<string, unknown>): Promise<CallSignal | null> {
    for (const key of this.keys) {
      const signal = await this.tryKey(key, payload);
      if (signal) return signal;
    }
    const newer = await this.readHandedKey().catch(() => null);
    return newer && this.tryKey(newer, payload);
  }

  /** The answer to a signal is sealed with the key that opened it. */
  private async tryKey(key: CryptoKey, payload: Record<string, unknown>): Promise<CallSignal | null> {
    const signal = await decryptCallSignal(key, payload);
    if (signal) this.keys = [...new Set([key, ...this.keys])];
    return signal;
  }

  private async firstKey(): Promise<CryptoKey> {
    const handed = this.isCaller ? null : await this.readHandedKey();
    if (handed) return handed;
    // After the caller has made a chat's first key, nobody may make another for longer than one resolution waits.
    const resolve = () => getConversationKey(this.conversationId, this.userId);
    const own = await (this.isCaller ? resolve() : resolve().catch(resolve));
    await distributeConversationKey(this.conversationId, own);
    return own;
  }

  /** Only reads: `getConversationKey` would give a cached key, or write the old one over a newer. */
  private async readHandedKey(): Promise<CryptoKey | null> {
    this.identity ??= loadChatIdentity(this.userId);
    const [{ privateKey }, row, backupKey] = await Promise.all([
      this.identity,
      fetchOwnConversationKeyRow(this.conversationId, this.userId),
      loadBackupKey(this.userId),
    ]);
    return unwrapConversationKey(row, privateKey, backupKey);
  }
}
