import type { CallInfo, CallPhase, CallState } from '../../core/navigation/callContext.ts';
import type { ToastApi } from '../../ui/toast/useToast.ts';
import type { CallPeer } from '../media/peerConnection.ts';
import type { SignalLink } from '../signals/signalLink.ts';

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
  readonly loggedCallIds: Set<string>;
  /** Tells the screens that the current call, or its view, has changed. */
  publish(): void;
}

export interface CallLogDraft {
  callId: string;
  conversationId: string;
  /** Empty until the backend has said who calls. */
  callerId: string;
  kind: CallInfo['kind'];
  startedAt: number;
}

/**
 * One call from its first ring to its end. Every step holds the call that it belongs to and asks `isOver` after each
 * wait, so nothing that comes late can touch the next call.
 */
export interface Call {
  readonly line: CallLine;
  readonly link: SignalLink;
  readonly peer: CallPeer;
  readonly record: CallLogDraft;
  /** Settles when the record has its final id and caller. */
  recordKnown: Promise<unknown>;
  view: CallView & { info: CallInfo };
  /** The callee's side: the caller's first offer. */
  readonly offer: { arrived: Promise<string>; arrive(sdp: string): void };
  /** The caller's side: the callee has said "ready". */
  isCalleeReady: boolean;
  /** The caller's side: the answer that came first. */
  answer: string | null;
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
