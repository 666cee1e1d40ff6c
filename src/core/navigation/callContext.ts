import { createContext, useContext } from 'react';

export type CallPhase = 'idle' | 'dial' | 'out' | 'in' | 'connecting' | 'live';
export type CallKind = 'audio' | 'video';

export interface CallInfo {
  conversationId: string;
  /** The backend's id of an incoming call. */
  callId?: string;
  peerId: string;
  peerName: string;
  peerAvatar: string | null;
  kind: CallKind;
  outgoing: boolean;
}

export interface CallState {
  phase: CallPhase;
  info: CallInfo | null;
  localStream: MediaStream | null;
  remoteStream: MediaStream | null;
  muted: boolean;
  /** The own camera is off, or the call has none. */
  camOff: boolean;
  /** How the media travels once connected. */
  path: 'p2p' | 'relay' | null;
  /** When the call first connected, in milliseconds; it outlives reconnections. */
  liveAt: number | null;
  /** The phone's own call screen shows the incoming call. */
  suppressIncomingUi: boolean;
  startCall(call: Omit<CallInfo, 'outgoing'>): Promise<void>;
  accept(): Promise<void>;
  reject(): void;
  hangup(): void;
  toggleMute(): void;
  toggleCam(): void;
}

/** Chats show the call buttons and stand below the code that makes calls, hence the context here. */
export const CallContext = createContext<CallState | null>(null);

export function useCall(): CallState | null {
  return useContext(CallContext);
}
