import { withFallbackTimeout } from '../../core/backend/withTimeout.ts';
import { tx } from '../../core/i18n/translate.ts';
import { setInCall } from '../../core/native/callWake.ts';
import type { CallInfo } from '../../core/navigation/callContext.ts';
import { newUuid } from '../../core/records/ids.ts';
import type { CallLogDraft } from '../../messaging/data/callLog.ts';
import { loadPeople } from '../../messaging/data/chatLists.ts';
import { resumeRingtoneAudio } from '../media/ringtoneAudio.ts';
import { type CallRow, takeCall } from '../signals/callRows.ts';
import { reportIncoming } from '../signals/phoneCallScreen.ts';
import { beginCall } from './beginCall.ts';
import { after, CALL_RING_MS, type Call, type CallLine, callOf, isOver, show } from './call.ts';
import { showCallError } from './callErrorToast.ts';
import { finishForAll, leaveCall, stopRinging } from './endCall.ts';
import { followCall } from './followCall.ts';
import { attachLocalMedia } from './localMedia.ts';
import { ringOut } from './ringOut.ts';

const NAME_WAIT_MS = 3000;
const ANSWER_WAIT_MS = 15_000;
const OFFER_WAIT_MS = 25_000;
const NO_SIGNAL = 'Сигнал не пришёл. Пусть наберут ещё раз.';

/** A call rings for the user. The backend says so for as long as it does. */
export function receiveCall(line: CallLine, row: CallRow): void {
  if (line.isClosed || line.heard.has(row.id)) return;
  // Two people who call each other at once both go on ringing. One who rings back is heard once the call before is over.
  if (callOf(line, row.conversation_id)) return;
  line.heard.add(row.id);

  const record: CallLogDraft = {
    callId: row.id,
    conversationId: row.conversation_id,
    callerId: row.caller_id,
    kind: row.kind === 'video' ? 'video' : 'audio',
    startedAt: Date.parse(row.started_at),
  };
  if (!crypto.subtle) {
    // Without HTTPS a browser has no ciphers, and could only take the call from the user's other devices.
    line.toast.error(tx('Нет ключа чата'), tx('Откройте переписку и пусть наберут снова.'));
  } else if (line.current) {
    stopRinging(record.conversationId);
    void finishForAll(line, record, { deviceId: newUuid(), outcome: 'busy', word: 'busy', durationSec: 0 });
  } else {
    void ring(line, record, row.caller_device);
  }
}

async function ring(line: CallLine, record: CallLogDraft, callerDevice: string | null): Promise<void> {
  const { callId, conversationId, kind } = record;
  const unknown = { peerId: '', peerName: tx('Участник'), peerAvatar: null };
  const call = beginCall(line, { callId, conversationId, kind, outgoing: false, ...unknown }, record);
  call.partner = callerDevice;
  after(call, CALL_RING_MS, () => void ringOut(call));
  // The caller gets to know that a device rings, and sends the offer.
  call.link.open().catch(() => undefined);

  const showCaller = (caller: Partial<CallInfo>) => show(call, { info: { ...call.view.info, ...caller } });
  // Until the caller is known nothing is shown or heard, but an answer that is lost silences no call.
  const naming = loadPeople([record.callerId]).then(([{ id, name, avatarUrl }]) =>
    showCaller({ peerId: id, peerName: name, peerAvatar: avatarUrl }),
  );
  await withFallbackTimeout(naming, NAME_WAIT_MS, undefined);
  showCaller({ peerId: record.callerId });
  if (!isOver(call) && call.view.phase === 'in') void reportIncoming(call.view.info);
}

export async function accept(call: Call): Promise<void> {
  if (call.view.phase !== 'in') return;
  show(call, { phase: 'connecting' });
  resumeRingtoneAudio();
  void setInCall(true);
  stopRinging(call.record.conversationId);
  try {
    const row = await withFallbackTimeout(takeCall(call.record.callId, call.deviceId), ANSWER_WAIT_MS, undefined);
    if (!row) throw new Error(NO_SIGNAL);
    followCall(call, row);
    if (isOver(call)) return;
    await call.link.open();
    call.link.send({ t: 'ready' });
    await attachLocalMedia(call);
    const offer = await withFallbackTimeout(call.offer.arrived, OFFER_WAIT_MS, null);
    if (offer === null) throw new Error(NO_SIGNAL);
    call.isAnsweredHere = true;
    await call.peer.answerOffer(offer);
  } catch (error) {
    if (isOver(call)) return;
    leaveCall(call, 'failed');
    showCallError(call.line.toast, error);
  }
}
