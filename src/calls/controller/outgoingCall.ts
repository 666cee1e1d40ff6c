/*
 * Starts a call from this device: it captures media and opens the link side by side, makes the
 * offer, and only then places the call with the backend. The user can hang up during any of these
 * waits, so the code asks whether the call is over before it rings the callee or reports an error.
 */
import { supabase } from '../../core/backend/client.ts';
import { describeError } from '../../core/errors/describeError.ts';
import { tx } from '../../core/i18n/translate.ts';
import { setInCall } from '../../core/native/callWake.ts';
import type { CallInfo } from '../../core/navigation/callContext.ts';
import { isBrowserOffline } from '../../core/offline/connectivity.ts';
import { ONLINE_ONLY_MESSAGE } from '../../core/offline/teamGuard.ts';
import { newUuid } from '../../core/records/ids.ts';
import { currentTime } from '../../core/time/currentTime.ts';
import { resumeRingtoneAudio } from '../media/ringtoneAudio.ts';
import { placeCall } from '../signals/callRows.ts';
import { beginCall } from './beginCall.ts';
import { after, CALL_RING_MS, type Call, type CallLine, isOver, isRingingOut, show } from './call.ts';
import { showCallError } from './callErrorToast.ts';
import { dropCall, leaveCall } from './endCall.ts';
import { attachLocalMedia } from './localMedia.ts';
import { ringOut } from './ringOut.ts';

/** A callee whom no push can reach has this long to answer from an open page. */
const NO_DEVICE_FAIL_MS = 10_000;

export async function startCall(line: CallLine, callee: Omit<CallInfo, 'outgoing'>): Promise<void> {
  if (line.current) return line.toast.warning(tx('Уже в звонке'));
  if (isBrowserOffline()) return line.toast.error(tx('Не удалось начать звонок'), tx(ONLINE_ONLY_MESSAGE));
  const { conversationId, kind } = callee;
  // The id is chosen here, before the backend knows of the call; the same record later goes to
  // `placeCall`.
  const record = { callId: newUuid(), conversationId, callerId: line.userId, kind, startedAt: currentTime().getTime() };
  const call = beginCall(line, { ...callee, outgoing: true }, record);
  // Runs before the first await, because browsers may let sound start only close to a user's
  // gesture.
  resumeRingtoneAudio();
  void setInCall(true);
  try {
    await Promise.all([attachLocalMedia(call), call.link.open()]);
    await call.peer.makeOffer();
    if (!isOver(call)) await ringCallee(call);
  } catch (error) {
    if (isOver(call)) return;
    leaveCall(call, 'failed');
    showCallError(line.toast, error);
  }
}

async function ringCallee(call: Call): Promise<void> {
  const placed = placeCall(call.record, () => !isOver(call));
  call.rung = placed;
  const [hasNoDevice, refusal] = await Promise.all([lacksDevices(call.record.conversationId), placed]);
  // An answer or a hang-up may have come during the wait; the timers below must not start then.
  if (isOver(call) || !isRingingOut(call.view.phase)) return;
  if (refusal) {
    // Nobody has heard of it, so nothing is recorded.
    dropCall(call);
    call.line.follow();
    return call.line.toast.error(tx('Не удалось начать звонок'), describeError(refusal));
  }

  if (!hasNoDevice) show(call, { phase: 'out' });
  after(call, CALL_RING_MS, () => void ringOut(call));
  // Without a device to push to, the call fails after 10 seconds, unless a page of the callee has
  // sent `ready` by then and `greetDevice` has set `isCalleeReady`.
  if (hasNoDevice) after(call, NO_DEVICE_FAIL_MS, () => call.isCalleeReady || leaveCall(call, 'failed'));
}

/** False when it can't be told: the call then rings its whole time. */
async function lacksDevices(conversationId: string): Promise<boolean> {
  const { data, error } = await supabase.rpc('dm_call_peer_device_count', { p_conversation_id: conversationId });
  if (error) console.warn('[call] dm_call_peer_device_count', error.message);
  // A count of 0 gives true. A reply that is not a number becomes NaN, and the comparison is then
  // false.
  return !error && Number(data) <= 0;
}
