import { withFallbackTimeout } from '../../core/backend/withTimeout.ts';
import { tx } from '../../core/i18n/translate.ts';
import { setInCall } from '../../core/native/callWake.ts';
import { newUuid } from '../../core/records/ids.ts';
import { findPeerId } from '../../messaging/data/findPeerId.ts';
import { resumeRingtoneAudio } from '../media/ringtoneAudio.ts';
import { CALL_RING_MS, decideIncomingInvite } from '../signals/inviteDecision.ts';
import { callDismissedAt, inviteAppliedKey, isInviteApplied, vudoInviteApplied } from '../signals/inviteMemory.ts';
import type { IncomingCallInvite } from '../signals/invites.ts';
import { type HandedInvite, reportIncoming } from '../signals/phoneCallScreen.ts';
import { sendLoneSignal } from '../signals/signalLink.ts';
import { beginCall } from './beginCall.ts';
import { after, type Call, type CallLine, type CallLogDraft, callOf, isOver, show } from './call.ts';
import { showCallError } from './callErrorToast.ts';
import { dismissCall } from './dismissCall.ts';
import { endCall, leaveCall } from './endCall.ts';
import { loadCaller } from './loadCaller.ts';
import { attachLocalMedia } from './localMedia.ts';
import { logCallOnce } from './logCallOnce.ts';

const OFFER_WAIT_MS = 25_000;

export function receiveInvite(line: CallLine, invite: IncomingCallInvite): void {
  const { conversationId, kind, notificationId, createdAt } = invite;
  const key = inviteAppliedKey(invite);
  const decision = decideIncomingInvite({
    myId: line.userId,
    inviteFromId: invite.fromId,
    inviteConversationId: conversationId,
    inviteAt: createdAt ?? null,
    alreadyApplied: isInviteApplied(key),
    phase: line.current?.view.phase ?? 'idle',
    liveConversationId: line.current?.record.conversationId ?? null,
    dismissedAt: callDismissedAt(conversationId),
    now: Date.now(),
  });
  if (decision === 'ignore') return;

  const callId = notificationId ?? newUuid();
  const record = { callId, conversationId, callerId: '', kind, startedAt: createdAt ?? Date.now() };
  if (decision === 'busy') {
    void answerBusy(line, record);
  } else {
    vudoInviteApplied(key);
    void ring(line, record);
  }
}

/** The shell may repeat an invite long after: its answer must not pick up another call, nor a later one of that chat. */
export function receiveHandoffInvite(line: CallLine, { invite, autoAccept }: HandedInvite): void {
  const wasApplied = invite.notificationId !== undefined && isInviteApplied(inviteAppliedKey(invite));
  receiveInvite(line, invite);
  const call = callOf(line, invite.conversationId);
  if (call && autoAccept && (!wasApplied || invite.notificationId === call.record.callId)) void accept(call);
}

async function answerBusy(line: CallLine, record: CallLogDraft): Promise<void> {
  void sendLoneSignal(record.conversationId, line.userId, { t: 'busy' });
  const callerId = await findPeerId(record.conversationId, line.userId);
  logCallOnce(line, { ...record, callerId }, 'busy', 0);
}

async function ring(line: CallLine, record: CallLogDraft): Promise<void> {
  const { conversationId, kind } = record;
  const unknown = { peerId: '', peerName: tx('Участник'), peerAvatar: null };
  const call = beginCall(line, { conversationId, kind, outgoing: false, ...unknown }, record);
  const isRinging = () => !isOver(call) && call.view.phase === 'in';
  after(call, CALL_RING_MS, () => isRinging() && leaveCall(call, 'missed'));

  call.recordKnown = identifyCaller(call);
  await call.recordKnown;
  if (!record.callerId) return endCall(call, 'failed');
  if (!isRinging()) return;
  void reportIncoming(call.view.info);
  try {
    await call.link.open();
    if (isRinging()) call.link.send({ t: 'ready' });
  } catch {
    if (!isRinging()) return;
    line.toast.error(tx('Нет ключа чата'), tx('Откройте переписку и пусть наберут снова.'));
    dismissCall(conversationId);
    endCall(call, 'failed');
  }
}

/** An invite says whatever its sender likes, so the caller is looked up; until then nothing is shown or heard. */
async function identifyCaller(call: Call): Promise<void> {
  call.record.callerId = await findPeerId(call.record.conversationId, call.line.userId);
  if (!call.record.callerId) return;
  const caller = await loadCaller(call.record.callerId);
  show(call, { info: { ...call.view.info, ...caller } });
}

export async function accept(call: Call): Promise<void> {
  if (call.view.phase !== 'in') return;
  show(call, { phase: 'connecting' });
  resumeRingtoneAudio();
  void setInCall(true);
  dismissCall(call.record.conversationId);
  try {
    await call.link.open();
    if (isOver(call)) return;
    call.link.send({ t: 'ready' });
    await attachLocalMedia(call);
    const offer = await withFallbackTimeout(call.offer.arrived, OFFER_WAIT_MS, null);
    if (offer === null) throw new Error('Сигнал не пришёл. Пусть наберут ещё раз.');
    call.isAnsweredHere = true;
    await call.peer.answerOffer(offer);
  } catch (error) {
    if (isOver(call)) return;
    leaveCall(call, 'failed');
    showCallError(call.line.toast, error);
  }
}
