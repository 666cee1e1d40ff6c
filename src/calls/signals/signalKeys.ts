import { loadBackupKey } from '../../core/chatKeys/backupKey.ts';
import { loadChatIdentity } from '../../core/chatKeys/identity.ts';
import { fetchOwnConversationKeyRow, unwrapConversationKey } from '../../core/chatKeys/keyRows.ts';
import { deriveTeamConversationKey, type SealedText } from '../../core/chatKeys/primitives.ts';
import { distributeConversationKey, getConversationKey } from '../../core/chatKeys/resolveKey.ts';
import { type CallSignal, decryptCallSignal, encryptCallSignal, isFarewell } from './callSignals.ts';

/**
 * The keys of one call's signals. The caller hands the conversation's key out before ringing, and the callee reads it.
 * A device on which the user signed in without a password can't open that key, and speaks under the one that both
 * people derive from the conversation's id; the other devices then follow it. Strangers don't get into the channel.
 */
export class SignalKeys {
  private derived: Promise<CryptoKey> | null = null;
  private handed: Promise<CryptoKey | null> | null = null;
  private speaksDerived = false;

  constructor(
    private readonly conversationId: string,
    private readonly userId: string,
    private readonly isCaller: boolean,
  ) {}

  /** Fails only where the browser has no ciphers, which is without HTTPS. */
  async load(): Promise<CryptoKey | null> {
    await this.derive();
    this.handed ??= this.loadHandedKey().catch(() => null);
    return this.handed;
  }

  /** Farewells hold nothing secret, and every device must understand them. */
  async seal(signal: CallSignal): Promise<SealedText> {
    const handed = this.speaksDerived || isFarewell(signal) ? null : await this.load();
    return encryptCallSignal(handed ?? (await this.derive()), signal);
  }

  /** What can't be opened comes from a device with an older key. It is answered like one that has just woken up. */
  async unseal(payload: Record<string, unknown>): Promise<CallSignal> {
    const handed = await this.load();
    const sealed = handed && (await decryptCallSignal(handed, payload));
    if (sealed) return sealed;
    const signal = (await decryptCallSignal(await this.derive(), payload)) ?? { t: 'ready' };
    this.speaksDerived ||= !isFarewell(signal);
    return signal;
  }

  private derive(): Promise<CryptoKey> {
    this.derived ??= deriveTeamConversationKey(this.conversationId);
    return this.derived;
  }

  private async loadHandedKey(): Promise<CryptoKey | null> {
    const { conversationId, userId } = this;
    const { privateKey, temporary } = await loadChatIdentity(userId);
    if (this.isCaller && !temporary) {
      const key = await getConversationKey(conversationId, userId);
      await distributeConversationKey(conversationId, key);
      return key;
    }
    // Only reads: `getConversationKey` would give a cached key, or write the old one over a newer.
    const [row, backupKey] = await Promise.all([
      fetchOwnConversationKeyRow(conversationId, userId),
      loadBackupKey(userId),
    ]);
    return unwrapConversationKey(row, privateKey, backupKey);
  }
}
