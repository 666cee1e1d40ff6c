import { supabase } from '../../core/backend/client.ts';
import { tx } from '../../core/i18n/translate.ts';
import { setInCall } from '../../core/native/callWake.ts';
import type { CallInfo } from '../../core/navigation/callContext.ts';
import { isBrowserOffline } from '../../core/offline/connectivity.ts';
import { ONLINE_ONLY_MESSAGE } from '../../core/offline/teamGuard.ts';
import { newUuid } from '../../core/records/ids.ts';
import { broadcastToChannel } from '../../messaging/data/channels.ts';
import { resumeRingtoneAudio } from '../media/ringtoneAudio.ts';
import { callRingChannel } from '../signals/callSignals.ts';
import { CALL_RING_MS } from '../signals/inviteDecision.ts';
import { beginCall } from './beginCall.ts';
import { after, type Call, type CallLine, callOf, isOver, isRingingOut, show } from './call.ts';
import { showCallError } from './callErrorToast.ts';
import { dismissCall } from './dismissCall.ts';
import { endCall, leaveCall } from './endCall.ts';
import { attachLocalMedia } from './localMedia.ts';

/** A callee whom no push can reach has this long to answer from an open page. */
const NO_DEVICE_FAIL_MS = 10_000;

export interface Caller {
  name: string;
  avatar: string | null;
}

export async function startCall(line: CallLine, callee: Omit<CallInfo, 'outgoing'>, caller: Caller): Promise<void> {
  if (line.current) return line.toast.warning(tx('Уже в звонке'));
  if (isBrowserOffline()) return line.toast.error(tx('Не удалось начать звонок'), tx(ONLINE_ONLY_MESSAGE));
  const { conversationId, peerId, kind } = callee;
  const record = { callId: newUuid(), conversationId, callerId: line.userId, kind, startedAt: Date.now() };
  const call = beginCall(line, { ...callee, outgoing: true }, record);
  resumeRingtoneAudio();
  void setInCall(true);
  try {
    await Promise.all([attachLocalMedia(call), call.link.open()]);
    await call.peer.makeOffer();
    if (!isOver(call)) await ringCallee(call, caller);
  } catch (error) {
    if (isOver(call)) return;
    dismissCall(conversationId, peerId);
    endCall(call, 'failed');
    showCallError(line.toast, error);
  }
}

async function ringCallee(call: Call, caller: Caller): Promise<void> {
  call.recordKnown = ringDevices(call);
  const [hasNoDevice] = await Promise.all([lacksDevices(call.record.conversationId), call.recordKnown]);
  if (!stillRings(call)) return;
  await ringOpenPages(call, caller);
  if (!stillRings(call)) return;

  if (!hasNoDevice) show(call, { phase: 'out' });
  after(call, CALL_RING_MS, () => {
    if (!isRingingOut(call.view.phase)) return;
    call.line.toast.info(tx('Не ответили'));
    leaveCall(call, 'missed');
  });
  if (hasNoDevice) after(call, NO_DEVICE_FAIL_MS, () => call.isCalleeReady || leaveCall(call, 'failed'));
}

/** A ring that was under way when the call ended has come after its cancellation, and is cancelled once more. */
function stillRings(call: Call): boolean {
  const { conversationId, peerId } = call.view.info;
  if (!callOf(call.line, conversationId)) dismissCall(conversationId, peerId);
  return !isOver(call) && isRingingOut(call.view.phase);
}

/** The backend's id of the call is the one under which both sides record it. */
async function ringDevices({ record }: Call): Promise<void> {
  const { data, error } = await supabase.rpc('ring_dm_call', {
    p_conversation_id: record.conversationId,
    p_kind: record.kind,
    p_started_at: new Date(record.startedAt).toISOString(),
  });
  if (error) console.warn('[call] ring_dm_call', error.message);
  record.callId = data?.trim() || record.callId;
}

/** False when it can't be told: the call then rings its whole time. */
async function lacksDevices(conversationId: string): Promise<boolean> {
  const { data, error } = await supabase.rpc('dm_call_peer_device_count', { p_conversation_id: conversationId });
  if (error) console.warn('[call] dm_call_peer_device_count', error.message);
  return !error && Number(data) <= 0;
}

function ringOpenPages({ record, view }: Call, caller: Caller): Promise<void> {
  return broadcastToChannel(callRingChannel(view.info.peerId), 'ring', {
    conversationId: record.conversationId,
    fromId: record.callerId,
    fromName: caller.name,
    fromAvatar: caller.avatar,
    kind: record.kind,
    createdAt: record.startedAt,
    notificationId: record.callId,
  });
}
