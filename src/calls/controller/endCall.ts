import { tx } from '../../core/i18n/translate.ts';
import { dismissIncoming, restoreAfterCall } from '../../core/native/callWake.ts';
import { type CallOutcome, formatCallDuration } from '../../messaging/data/callEvents.ts';
import { closeCallNotification } from '../media/callNotification.ts';
import { stopMediaStream } from '../media/captureMedia.ts';
import { sendLoneSignal } from '../signals/signalLink.ts';
import { type Call, type CallLine, callOf, isOver } from './call.ts';
import { outcomeOfOwnHangup, outcomeOfTheirHangup, secondsTalked } from './callOutcome.ts';
import { dismissCall, stopRinging } from './dismissCall.ts';
import { logCallOnce } from './logCallOnce.ts';

export function hangup(call: Call): void {
  const outcome = outcomeOfOwnHangup(call.view);
  const duration = formatCallDuration(secondsTalked(call.view));
  leaveCall(call, outcome);
  if (outcome === 'completed')
    call.line.toast.info(tx('Звонок завершён'), tx('Длительность: {duration}', { duration }));
}

export function reject(call: Call): void {
  leaveCall(call, 'declined', 'reject');
}

/** The user declined in a notification or on the phone's call screen; the call may never have rung in this page. */
export function declineFromOutside(line: CallLine, conversationId: string): void {
  const call = callOf(line, conversationId);
  if (!call) {
    void sendLoneSignal(conversationId, line.userId, { t: 'reject' });
    dismissCall(conversationId);
  } else if (call.view.phase === 'in') {
    reject(call);
  } else {
    hangup(call);
  }
}

/** The caller sends "cancel" at every end, also after a conversation, and it may overtake his "hangup". */
export function receiveCancel(line: CallLine, conversationId: string): void {
  stopRinging(conversationId);
  const call = callOf(line, conversationId);
  if (!call) return;
  endCall(call, outcomeOfTheirHangup(call.view));
  line.toast.info(tx('Звонок завершён'));
}

export function failConnection(call: Call): void {
  call.line.toast.error(
    tx('Не соединилось'),
    tx('Канал не открылся. Наберите ещё раз — на мобильном Duroz пересоберёт маршрут.'),
  );
  leaveCall(call, 'failed');
}

/** The other side would ring on, or wait for the connection. A call that rings here rings again after a reload. */
export function leaveWithPage(line: CallLine): void {
  const call = line.current;
  if (!call || call.view.phase === 'in') return;
  call.link.sendFarewell();
  dropCall(call);
}

/** Ends the call from this side and tells the other. */
export function leaveCall(call: Call, outcome: CallOutcome, word: 'hangup' | 'reject' = 'hangup'): void {
  const { conversationId, peerId, outgoing } = call.view.info;
  call.link.send({ t: word });
  dismissCall(conversationId, outgoing ? peerId : undefined);
  endCall(call, outcome);
}

/** The record waits for the call's id: under two ids the two sides would leave two lines in the chat. */
export function endCall(call: Call, outcome: CallOutcome): void {
  if (isOver(call)) return;
  const durationSec = outcome === 'completed' ? secondsTalked(call.view) : 0;
  dropCall(call);
  void call.recordKnown.then(() => logCallOnce(call.line, call.record, outcome, durationSec));
}

/** Gives back all that the call holds; tells nobody and records nothing. */
export function dropCall(call: Call): void {
  call.line.current = null;
  for (const timer of call.timers) clearTimeout(timer);
  call.link.close();
  call.peer.close();
  stopMediaStream(call.view.localStream);
  closeCallNotification(call.record.conversationId);
  void dismissIncoming();
  void restoreAfterCall();
  call.line.publish();
}
