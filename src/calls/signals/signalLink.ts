import { withTimeout } from '../../core/backend/withTimeout.ts';
import type { SealedText } from '../../core/chatKeys/primitives.ts';
import { broadcastToChannel, listenToChannel } from '../../messaging/data/channels.ts';
import { type CallSignal, callSignalChannel, signalDedupeKey } from './callSignals.ts';
import { SignalKeys } from './signalKeys.ts';

const OPEN_MS = 8000;
const INTERRUPTED = 'Связь с сервером звонков прервана. Повторите попытку.';
const NOT_OPENED = 'Канал звонка не открылся. Проверьте подключение и повторите звонок.';

/** Its name tells `classifyCallStartError` that the microphone is not to blame. */
class SignalConnectionError extends Error {
  override name = 'SignalConnectionError';
}

/** The sealed channel of one call. Signals leave and are handed on in their order, though sealing is asynchronous. */
export class SignalLink {
  private opening: Promise<void> | null = null;
  private leave = () => {};
  private isClosed = false;
  private outbox = Promise.resolve();
  private inbox = Promise.resolve();
  private readonly seen = new Set<string>();
  /** Sealed beforehand, since a page that is being closed can't wait for anything. */
  private farewell: SealedText | null = null;

  constructor(
    private readonly conversationId: string,
    private readonly keys: SignalKeys,
    private readonly onSignal: (signal: CallSignal) => void,
  ) {}

  /** Resolves when signals are heard; everybody who asks waits for the same opening. */
  open(): Promise<void> {
    this.opening ??= this.join().catch((cause: Error) => {
      throw new SignalConnectionError(cause.message, { cause });
    });
    return this.opening;
  }

  /** Waits for the key where needed, so that a call declined at the first ring is heard of too. Never fails. */
  send(signal: CallSignal): void {
    if (this.isClosed) return;
    this.outbox = this.outbox.then(() => broadcastSignal(this.conversationId, this.keys, signal));
  }

  /** The last word of a page that goes. */
  sendFarewell(): void {
    if (this.farewell) void broadcastToChannel(callSignalChannel(this.conversationId), 'sig', this.farewell);
  }

  /** Nothing more is heard; what was sent still leaves. */
  close(): void {
    this.isClosed = true;
    void this.outbox.then(() => this.leave());
  }

  private async join(): Promise<void> {
    await this.keys.load();
    if (this.isClosed) return;
    const joined = new Promise<void>((resolve, reject) => {
      this.leave = listenToChannel(callSignalChannel(this.conversationId), {
        onStatus: (status) => (status === 'SUBSCRIBED' ? resolve() : reject(new Error(INTERRUPTED))),
        onBroadcast: (event, payload) => {
          if (event === 'sig') this.inbox = this.inbox.then(() => this.receive(payload));
        },
      });
    });
    await withTimeout(joined, OPEN_MS, NOT_OPENED);
    this.farewell = await this.keys.seal({ t: 'hangup' });
  }

  private async receive(payload: Record<string, unknown>): Promise<void> {
    const signal = await this.keys.unseal(payload);
    if (this.isClosed) return;
    const key = signalDedupeKey(signal);
    // Each of the callee's devices says "ready" to get the offer.
    if (signal.t !== 'ready' && this.seen.has(key)) return;
    this.seen.add(key);
    this.onSignal(signal);
  }
}

/** A word to the caller of a call that this page does not take up. Never fails. */
export function sendLoneSignal(conversationId: string, userId: string, signal: CallSignal): Promise<void> {
  return broadcastSignal(conversationId, new SignalKeys(conversationId, userId, false), signal);
}

async function broadcastSignal(conversationId: string, keys: SignalKeys, signal: CallSignal): Promise<void> {
  const sealed = await keys.seal(signal).catch(() => null);
  if (sealed) await broadcastToChannel(callSignalChannel(conversationId), 'sig', sealed);
}
