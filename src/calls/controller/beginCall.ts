/*
 * Builds a call and wires its parts: the signal link passes incoming signals to the handler, the
 * peer sends its own through the link, and changes in the connection reach the screens through
 * `show`. Opening the link and the peer is left to whoever calls this.
 */
import type { CallInfo } from '../../core/navigation/callContext.ts';
import { newUuid } from '../../core/records/ids.ts';
import type { CallLogDraft } from '../../messaging/data/callLog.ts';
import { checkChannels } from '../../messaging/data/channels.ts';
import { playSound } from '../../ui/sound/playSound.ts';
import { CallPeer } from '../media/peerConnection.ts';
import { SignalKeys } from '../signals/signalKeys.ts';
import { SignalLink } from '../signals/signalLink.ts';
import { type Call, type CallLine, NO_CALL, show } from './call.ts';
import { failConnection } from './endCall.ts';
import { catchUp, handleSignal } from './signalHandler.ts';

/** While nobody talks, the backend is asked this often, in case the news of an answer or an end was lost. */
const FOLLOW_MS = 3000;

/** Makes a call the line's current one, with its link and its peer wired to it; neither is open yet. */
export function beginCall(line: CallLine, info: CallInfo, record: CallLogDraft): Call {
  // The caller's device goes by the call's id; the callee, who may have several devices, gets a
  // fresh one.
  const deviceId = info.outgoing ? record.callId : newUuid();
  const link = new SignalLink(record, deviceId, new SignalKeys(info.conversationId, line.userId, info.outgoing), {
    // These callbacks name `call` before its declaration below, so none may run until that line
    // has been reached.
    onJoined: () => catchUp(call),
    onSignal: (signal, sender) => handleSignal(call, signal, sender),
  });
  const peer = new CallPeer(info, {
    send: (signal) => link.send(signal),
    onRemoteStream: (remoteStream) => show(call, { remoteStream }),
    onConnected: () => {
      if (call.view.liveAt === null) playSound('connected');
      // After an interruption the first `liveAt` stays, so the talk time runs on and the sound
      // isn't repeated.
      show(call, { phase: 'live', liveAt: call.view.liveAt ?? Date.now() });
    },
    onPath: (path) => show(call, { path }),
    onInterrupted: () => {
      show(call, { phase: 'connecting' });
      checkChannels();
    },
    onGivenUp: () => failConnection(call),
  });
  // Asks in every phase but `live`, so also while an interrupted call reconnects. It stands in
  // `timers`, which `dropCall` clears.
  const timer = setInterval(() => call.view.phase === 'live' || line.follow(), FOLLOW_MS);
  const call: Call = {
    line,
    deviceId,
    link,
    peer,
    record,
    rung: Promise.resolve(),
    view: { ...NO_CALL, info, phase: info.outgoing ? 'dial' : 'in' },
    partner: undefined,
    offer: awaitedOffer(),
    isCalleeReady: false,
    isAnsweredHere: false,
    timers: [timer],
  };
  // Must come before `publish`, which reads the view from `line.current`; `show` also ignores a
  // call that isn't current.
  line.current = call;
  line.publish();
  return call;
}

/**
 * Takes the resolver out of its promise, so that the offer may arrive before or after somebody
 * waits for it. Only the first `arrive` counts.
 */
function awaitedOffer(): Call['offer'] {
  let arrive!: (sdp: string) => void;
  const arrived = new Promise<string>((resolve) => {
    arrive = resolve;
  });
  return { arrived, arrive };
}
