import { tx } from '../../core/i18n/translate.ts';
import { dismissIncoming, restoreAfterCall } from '../../core/native/callWake.ts';
import { clearCallNotifications } from '../../core/native/deliveredNotifications.ts';
import type { CallOutcome } from '../../messaging/data/callEvents.ts';
import { type CallLogDraft, logDirectCallEvent } from '../../messaging/data/callLog.ts';
import { formatClock } from '../../ui/voice/formatClock.ts';
import { closeCallNotification } from '../media/callNotification.ts';
import { stopMediaStream } from '../media/captureMedia.ts';
import { finishCall, finishCallWithPage } from '../signals/callRows.ts';
import { sendFarewell } from '../signals/signalLink.ts';
import { type Call, type CallLine, isOver } from './call.ts';
import { outcomeOfOwnHangup, secondsTalked } from './callOutcome.ts';

type Farewell = 'hangup' | 'reject' | 'busy';

export function hangup(call: Call): void {
  const outcome = outcomeOfOwnHangup(call.view);
  const duration = formatClock(secondsTalked(call.view));
  leaveCall(call, outcome);
  if (outcome === 'completed')
    call.line.toast.info(tx('Звонок завершён'), tx('Длительность: {duration}', { duration }));
}

export function reject(call: Call): void {
  leaveCall(call, 'declined', 'reject');
}

export function failConnection(call: Call): void {
  call.line.toast.error(
    tx('Не соединилось'),
    tx('Канал не открылся. Наберите ещё раз — на мобильном Duroz пересоберёт маршрут.'),
  );
  leaveCall(call, call.view.liveAt === null ? 'failed' : 'completed');
}

/** The other side would ring on, or wait for the connection. A call that rings here rings again after a reload. */
export function leaveWithPage(line: CallLine): void {
  const call = line.current;
  if (!call || call.view.phase === 'in') return;
  const outcome = outcomeOfOwnHangup(call.view);
  finishCallWithPage(call.deviceId, { ...call.record, outcome, durationSec: durationOf(call, outcome) });
  call.link.sendFarewell();
  dropCall(call);
}

/** Ends the call here at once, and for everybody else if the backend agrees that this device takes part in it. */
export function leaveCall(call: Call, outcome: CallOutcome, word: Farewell = 'hangup'): void {
  if (isOver(call)) return;
  const { line, record, deviceId } = call;
  const durationSec = durationOf(call, outcome);
  dropCall(call);
  void call.rung
    .then(() => finishForAll(line, record, { deviceId, outcome, word, durationSec }))
    // Whoever called in the same chat meanwhile was passed over, and may still be ringing.
    .then(line.follow);
}

export interface End {
  deviceId: string;
  outcome: CallOutcome;
  word: Farewell;
  durationSec: number;
}

export async function finishForAll(line: CallLine, record: CallLogDraft, end: End): Promise<void> {
  const row = await finishCall(record.callId, end.deviceId, end.outcome);
  if (row && !row.ended_at) return;
  void sendFarewell(record, end.deviceId, { t: end.word });
  logCall(line, record, end.outcome, end.durationSec);
}

/** The backend has said that the call is over. */
export function endCall(call: Call, outcome: CallOutcome): void {
  if (isOver(call)) return;
  const durationSec = durationOf(call, outcome);
  dropCall(call);
  logCall(call.line, call.record, outcome, durationSec);
}

/** Gives back all that the call holds; tells nobody and records nothing. */
export function dropCall(call: Call): void {
  const { conversationId } = call.record;
  call.line.current = null;
  for (const timer of call.timers) clearTimeout(timer);
  call.link.close();
  call.peer.close();
  stopMediaStream(call.view.localStream);
  stopRinging(conversationId);
  void restoreAfterCall();
  call.line.publish();
}

/** On the phone's own call screen and in the notifications of this device. */
export function stopRinging(conversationId: string): void {
  closeCallNotification(conversationId);
  void dismissIncoming();
  void clearCallNotifications(conversationId);
}

const durationOf = (call: Call, outcome: CallOutcome) => (outcome === 'completed' ? secondsTalked(call.view) : 0);

/** Both sides do; the backend keeps one record, with the outcome that it knows. */
function logCall(line: CallLine, record: CallLogDraft, outcome: CallOutcome, durationSec: number): void {
  void logDirectCallEvent({ ...record, authorId: line.userId, outcome, durationSec });
}
