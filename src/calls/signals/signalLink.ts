import { withTimeout } from '../../core/backend/withTimeout.ts';
import type { SealedText } from '../../core/chatKeys/primitives.ts';
import type { CallLogDraft } from '../../messaging/data/callLog.ts';
import { broadcastToChannel, listenToChannel } from '../../messaging/data/channels.ts';
import { type CallSignal, callSignalChannel } from './callSignals.ts';
import { SignalKeys } from './signalKeys.ts';

const OPEN_MS = 8000;
const NOT_OPENED = 'Канал звонка не открылся. Проверьте подключение и повторите звонок.';

/** Its name tells `classifyCallStartError` that the microphone is not to blame. */
class SignalConnectionError extends Error {
  override name = 'SignalConnectionError';
}

export interface SignalEvents {
  /** After each break too: what was sent meanwhile is lost. */
  onJoined(): void;
  /** `sender` is the device that speaks; null for pages from before devices named themselves. */
  onSignal(signal: CallSignal, sender: string | null): void;
}

/** A chat has one channel for all its calls, and two may go on in it: between other devices, or in both directions. */
type CallOfChat = Pick<CallLogDraft, 'callId' | 'conversationId'>;

/** The sealed channel of one call. Signals leave and are handed on in their order, though sealing is asynchronous. */
export class SignalLink {
  private joined: Promise<void> | null = null;
  private leave = () => {};
  private isClosed = false;
  private outbox = Promise.resolve();
  private inbox = Promise.resolve();
  /** Sealed beforehand, since a page that is being closed can't wait for anything. */
  private farewell: SealedText | null = null;

  constructor(
    private readonly call: CallOfChat,
    private readonly deviceId: string,
    private readonly keys: SignalKeys,
    private readonly events: SignalEvents,
  ) {}

  /** Resolves when signals are heard. The channel goes on trying after the limit, and joins again after each break. */
  async open(): Promise<void> {
    this.joined ??= this.join();
    try {
      await withTimeout(this.joined, OPEN_MS, NOT_OPENED);
    } catch (cause) {
      throw new SignalConnectionError((cause as Error).message, { cause });
    }
  }

  /** Waits for the key where needed. Never fails. */
  send(signal: CallSignal): void {
    if (this.isClosed) return;
    this.outbox = this.outbox.then(async () => {
      const sealed = await this.keys.seal(signal).catch(() => null);
      if (sealed) void broadcastSignal(this.call, this.deviceId, sealed);
    });
  }

  /** The last word of a page that goes. */
  sendFarewell(): void {
    if (this.farewell) void broadcastSignal(this.call, this.deviceId, this.farewell);
  }

  /** Nothing more is heard; what was sent still leaves. */
  close(): void {
    this.isClosed = true;
    void this.outbox.then(() => this.leave());
  }

  private async join(): Promise<void> {
    await this.keys.load();
    this.farewell = await this.keys.seal({ t: 'hangup' });
    if (this.isClosed) return;
    await new Promise<void>((resolve) => {
      this.leave = listenToChannel(callSignalChannel(this.call.conversationId), {
        onStatus: (status) => {
          if (status !== 'SUBSCRIBED' || this.isClosed) return;
          resolve();
          this.events.onJoined();
        },
        onBroadcast: (event, payload) => {
          if (event === 'sig') this.inbox = this.inbox.then(() => this.receive(payload));
        },
      });
    });
  }

  private async receive(payload: Record<string, unknown>): Promise<void> {
    // Pages from before calls were named leave it out.
    if (typeof payload.call === 'string' && payload.call !== this.call.callId) return;
    const signal = await this.keys.unseal(payload);
    if (!this.isClosed) this.events.onSignal(signal, typeof payload.from === 'string' ? payload.from : null);
  }
}

/** Tells pages that don't follow the backend's word that a call is over for them. Never fails. */
export async function sendFarewell(call: CallOfChat, deviceId: string, signal: CallSignal): Promise<void> {
  const sealed = await new SignalKeys(call.conversationId, '', false).seal(signal).catch(() => null);
  if (sealed) await broadcastSignal(call, deviceId, sealed);
}

function broadcastSignal(call: CallOfChat, deviceId: string, sealed: SealedText): Promise<void> {
  const signal = { ...sealed, from: deviceId, call: call.callId };
  return broadcastToChannel(callSignalChannel(call.conversationId), 'sig', signal);
}
