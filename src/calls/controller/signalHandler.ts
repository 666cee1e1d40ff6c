import { tx } from '../../core/i18n/translate.ts';
import type { CallOutcome } from '../../messaging/data/callEvents.ts';
import type { CallSignal } from '../signals/callSignals.ts';
import { type Call, isRingingOut, show } from './call.ts';
import { outcomeOfTheirHangup } from './callOutcome.ts';
import { dismissCall, stopRinging } from './dismissCall.ts';
import { dropCall, endCall } from './endCall.ts';

/** All devices of both people hear the channel, so a signal may as well come from the user's own other device. */
export function handleSignal(call: Call, signal: CallSignal): void {
  const { toast } = call.line;
  const { outgoing } = call.view.info;
  const isAnswered = call.answer !== null || call.isAnsweredHere;
  switch (signal.t) {
    case 'ready':
      if (outgoing) greetDevice(call);
      break;
    case 'offer':
      if (!outgoing) takeOffer(call, signal.sdp);
      break;
    case 'answer':
      if (outgoing) takeAnswer(call, signal.sdp);
      else if (!isAnswered) yieldToOtherDevice(call);
      break;
    case 'ice':
      void call.peer.takeCandidate(signal.candidate);
      break;
    case 'busy':
      if (isAnswered) break;
      toast.warning(tx('Занято'));
      endAsTold(call, 'busy');
      break;
    case 'reject':
      if (isAnswered) break;
      toast.info(tx('Отклонили'));
      endAsTold(call, 'declined');
      break;
    case 'hangup':
      toast.info(tx('Звонок завершён'));
      endAsTold(call, outcomeOfTheirHangup(call.view));
      break;
  }
}

/** A device that wakes after another has answered is shown that answer. It would ring on, and hang up on the two. */
function greetDevice(call: Call): void {
  if (call.answer !== null) {
    call.link.send({ t: 'answer', sdp: call.answer });
    return;
  }
  call.isCalleeReady = true;
  show(call, { phase: 'out' });
  call.peer.repeatProposal();
}

/** A later offer looks for a new route. If answering it fails, the peer's watchdog ends the call. */
function takeOffer(call: Call, sdp: string): void {
  if (call.isAnsweredHere) call.peer.answerOffer(sdp).catch(warn);
  else call.offer.arrive(sdp);
}

function takeAnswer(call: Call, sdp: string): void {
  call.answer ??= sdp;
  if (isRingingOut(call.view.phase)) show(call, { phase: 'connecting' });
  call.peer.takeAnswer(sdp).catch(warn);
}

function yieldToOtherDevice(call: Call): void {
  stopRinging(call.record.conversationId);
  dropCall(call);
}

function endAsTold(call: Call, outcome: CallOutcome): void {
  dismissCall(call.record.conversationId);
  endCall(call, outcome);
}

const warn = (error: unknown) => console.warn('[call] signal', error);
