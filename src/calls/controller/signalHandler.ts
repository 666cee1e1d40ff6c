import { loadCall } from '../signals/callRows.ts';
import type { CallSignal } from '../signals/callSignals.ts';
import { type Call, isOver, isRingingOut, show } from './call.ts';
import { outcomeOfTheirHangup } from './callOutcome.ts';
import { leaveCall } from './endCall.ts';
import { followCall, tellOfEnd } from './followCall.ts';

/**
 * Signals carry the connection. How the call stands is the backend's to say: all devices of both people hear the
 * channel, and one of them may have slept through the answer.
 */
export function handleSignal(call: Call, signal: CallSignal, sender: string | null): void {
  const { outgoing } = call.view.info;
  switch (signal.t) {
    case 'ready':
      if (outgoing) greetDevice(call, sender);
      break;
    case 'offer':
      if (!outgoing) takeOffer(call, signal.sdp);
      break;
    case 'answer':
      if (outgoing) takeAnswer(call, signal.sdp, sender);
      break;
    case 'ice':
      void call.peer.takeCandidate(signal.candidate);
      break;
    default:
      void hearFarewell(call, signal.t, sender);
  }
}

/** Signals were lost while the channel was down, and the network may be another one. */
export function catchUp(call: Call): void {
  call.line.follow();
  if (call.view.info.outgoing) call.peer.resume();
  else call.link.send({ t: 'ready' });
}

/** A device that listens gets the offer; the one that has answered is back after a break, and needs a new route. */
function greetDevice(call: Call, sender: string | null): void {
  if (call.partner !== undefined) {
    if (sender === call.partner) call.peer.resume();
    return;
  }
  call.isCalleeReady = true;
  if (isRingingOut(call.view.phase)) show(call, { phase: 'out' });
  call.peer.resume();
}

/** A later offer looks for a new route. If answering it fails, the peer's watchdog ends the call. */
function takeOffer(call: Call, sdp: string): void {
  if (call.isAnsweredHere) call.peer.answerOffer(sdp).catch(warn);
  else call.offer.arrive(sdp);
}

function takeAnswer(call: Call, sdp: string, sender: string | null): void {
  call.partner ??= sender;
  if (sender !== call.partner) return;
  if (isRingingOut(call.view.phase)) show(call, { phase: 'connecting' });
  call.peer.takeAnswer(sdp).catch(warn);
}

/** Pages that are being closed, and those from before the backend knew of calls, say this and no more. */
async function hearFarewell(call: Call, word: 'busy' | 'reject' | 'hangup', sender: string | null): Promise<void> {
  let holder = call.partner;
  if (holder === undefined) {
    const row = await loadCall(call.record.callId);
    if (row) followCall(call, row);
    holder = row?.callee_device ?? null;
  }
  if (isOver(call) || sender !== holder) return;
  const outcome = word === 'hangup' ? outcomeOfTheirHangup(call.view) : word === 'busy' ? 'busy' : 'declined';
  tellOfEnd(call, outcome);
  leaveCall(call, outcome);
}

const warn = (error: unknown) => console.warn('[call] signal', error);
