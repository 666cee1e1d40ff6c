import type { CallInfo, CallPhase, CallState } from '../../core/navigation/callContext.ts';
import type { CallLogDraft } from '../../messaging/data/callLog.ts';
import type { ToastApi } from '../../ui/toast/useToast.ts';
import type { CallPeer } from '../media/peerConnection.ts';
import type { SignalLink } from '../signals/signalLink.ts';

/** How long a call rings unanswered. The backend has the same limit. */
export const CALL_RING_MS = 45_000;

/** What the screens show of a call. */
export type CallView = Pick<
  CallState,
  'phase' | 'info' | 'localStream' | 'remoteStream' | 'muted' | 'camOff' | 'path' | 'liveAt'
>;

export const NO_CALL: CallView = {
  phase: 'idle',
  info: null,
  localStream: null,
  remoteStream: null,
  muted: false,
  camOff: false,
  path: null,
  liveAt: null,
};

/** The telephone of the signed-in user: at most one call at a time. */
export interface CallLine {
  readonly userId: string;
  readonly toast: ToastApi;
  current: Call | null;
  /** The incoming calls that this page has taken up. They don't ring here again. */
  readonly heard: Set<string>;
  /** The user has signed out. */
  isClosed: boolean;
  /** Asks the backend how calls stand now, and follows it. */
  follow(): void;
  /** Tells the screens that the current call, or its view, has changed. */
  publish(): void;
}

/**
 * One call from its first ring to its end. Every step holds the call that it belongs to and asks `isOver` after each
 * wait, so nothing that comes late can touch the next call.
 */
export interface Call {
  readonly line: CallLine;
  /** What the backend and the other side call this device in this call. */
  readonly deviceId: string;
  readonly link: SignalLink;
  readonly peer: CallPeer;
  readonly record: CallLogDraft;
  /** The caller's side: settles when the backend rings. A call can't be ended before that. */
  rung: Promise<unknown>;
  view: CallView & { info: CallInfo };
  /** The device on the other side: null for a page that has no name, undefined as long as nobody has answered. */
  partner: string | null | undefined;
  /** The callee's side: the caller's first offer. */
  readonly offer: { arrived: Promise<string>; arrive(sdp: string): void };
  /** The caller's side: a device of the callee listens. */
  isCalleeReady: boolean;
  /** The callee's side: this device has the offer and answers it. */
  isAnsweredHere: boolean;
  readonly timers: ReturnType<typeof setTimeout>[];
}

export const isOver = (call: Call): boolean => call.line.current !== call;

export const isRingingOut = (phase: CallPhase): boolean => phase === 'dial' || phase === 'out';

/** The current call, if it is this conversation's. */
export function callOf(line: CallLine, conversationId: string): Call | null {
  return line.current?.record.conversationId === conversationId ? line.current : null;
}

export function show(call: Call, changes: Partial<Call['view']>): void {
  if (isOver(call)) return;
  call.view = { ...call.view, ...changes };
  call.line.publish();
}

/** A timer that ends with the call. */
export function after(call: Call, ms: number, work: () => void): void {
  call.timers.push(setTimeout(work, ms));
}
