import type { CallInfo } from '../../core/navigation/callContext.ts';
import { playSound } from '../../ui/sound/playSound.ts';
import { CallPeer } from '../media/peerConnection.ts';
import { SignalKeys } from '../signals/signalKeys.ts';
import { SignalLink } from '../signals/signalLink.ts';
import { type Call, type CallLine, type CallLogDraft, NO_CALL, show } from './call.ts';
import { failConnection } from './endCall.ts';
import { handleSignal } from './signalHandler.ts';

/** Makes a call the line's current one, with its link and its peer wired to it; neither is open yet. */
export function beginCall(line: CallLine, info: CallInfo, record: CallLogDraft): Call {
  const keys = new SignalKeys(info.conversationId, line.userId, info.outgoing);
  const link = new SignalLink(info.conversationId, keys, (signal) => handleSignal(call, signal));
  const peer = new CallPeer(info, {
    send: (signal) => link.send(signal),
    onRemoteStream: (remoteStream) => show(call, { remoteStream }),
    onConnected: () => {
      if (call.view.liveAt === null) playSound('connected');
      show(call, { phase: 'live', liveAt: call.view.liveAt ?? Date.now() });
    },
    onPath: (path) => show(call, { path }),
    onInterrupted: () => show(call, { phase: 'connecting' }),
    onGivenUp: () => failConnection(call),
  });
  const call: Call = {
    line,
    link,
    peer,
    record,
    recordKnown: Promise.resolve(),
    view: { ...NO_CALL, info, phase: info.outgoing ? 'dial' : 'in' },
    offer: awaitedOffer(),
    isCalleeReady: false,
    answer: null,
    isAnsweredHere: false,
    timers: [],
  };
  line.current = call;
  line.publish();
  return call;
}

function awaitedOffer(): Call['offer'] {
  let arrive!: (sdp: string) => void;
  const arrived = new Promise<string>((resolve) => {
    arrive = resolve;
  });
  return { arrived, arrive };
}
