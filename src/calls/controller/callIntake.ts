import { supabase } from '../../core/backend/client.ts';
import { onWindowEvent } from '../../core/events/windowEvents.ts';
import { onAppResume } from '../../core/live/appResume.ts';
import { openRowChannel } from '../../core/live/openRowChannel.ts';
import { onConnectivityChange } from '../../core/offline/connectivity.ts';
import { parseCallLink, stripCallParams } from '../signals/callLink.ts';
import { loadCalls } from '../signals/callRows.ts';
import { consumeDeclineToken } from '../signals/declineToken.ts';
import { subscribeIncomingCalls } from '../signals/incomingBus.ts';
import {
  consumePendingInvite,
  type HandedInvite,
  onIncomingDeclined,
  onNativeIncomingCall,
} from '../signals/phoneCallScreen.ts';
import { type CallLine, callOf } from './call.ts';
import { leaveWithPage, reject, stopRinging } from './endCall.ts';
import { followCall } from './followCall.ts';
import { accept, receiveCall } from './incomingCall.ts';

/**
 * Listens to every source from which news of a call reaches the user. None is believed by itself: each gives cause to
 * ask the backend. Returns the function that stops it.
 */
export function listenForCalls(line: CallLine): () => void {
  const listening = new AbortController();
  const stops = [
    watchCallRows(line.userId, line.follow),
    subscribeIncomingCalls(line.follow),
    onConnectivityChange(line.follow),
    onNativeIncomingCall((handed) => void takeFromPhone(line, handed)),
    onIncomingDeclined((conversationId) => void declineFromOutside(line, conversationId)),
    onWindowEvent('doroz-call-decline', ({ conversationId }) => void declineFromOutside(line, conversationId)),
    onAppResume(() => void checkPhone(line)),
  ];
  window.addEventListener('pagehide', () => leaveWithPage(line), { signal: listening.signal });
  void followCallLink(line);
  void checkPhone(line);
  return () => {
    listening.abort();
    for (const stop of stops) stop();
  };
}

/** `onNews` also runs after each reconnect: changes in between were not told. */
function watchCallRows(userId: string, onNews: () => void): () => void {
  const about = (role: string) =>
    ({ event: '*', schema: 'public', table: 'dm_calls', filter: `${role}=eq.${userId}` }) as const;
  const channel = openRowChannel(`dm-calls-${userId}`)
    .on('postgres_changes', about('callee_id'), onNews)
    .on('postgres_changes', about('caller_id'), onNews)
    .subscribe((status) => status === 'SUBSCRIBED' && onNews());
  return () => void supabase.removeChannel(channel);
}

/** Asks the backend how calls stand, and does here what follows. */
export async function followCalls(line: CallLine): Promise<void> {
  const asked = line.current;
  const rows = await loadCalls(asked?.record.callId);
  // Whoever has hung up meanwhile may have ended more than this answer knows.
  if (line.current !== asked) return followCalls(line);
  for (const row of rows) {
    if (row.id === line.current?.record.callId) followCall(line.current, row);
    else if (row.callee_id === line.userId && !row.answered_at && !row.ended_at) receiveCall(line, row);
  }
}

/** What the user did on the phone's call screen while the page was closed or asleep. */
async function checkPhone(line: CallLine): Promise<void> {
  const pending = await consumePendingInvite();
  if (pending?.declined) await declineFromOutside(line, pending.declined);
  if (pending?.handed) await takeFromPhone(line, pending.handed);
  line.follow();
}

/** The shell may repeat an invite long after: its answer must not pick up a later call of that chat. */
async function takeFromPhone(line: CallLine, { invite, autoAccept }: HandedInvite): Promise<void> {
  await followCalls(line);
  const call = callOf(line, invite.conversationId);
  if (!call) stopRinging(invite.conversationId);
  else if (autoAccept && (!invite.callId || invite.callId === call.record.callId)) await accept(call);
}

/** In a notification or on the phone's call screen, which may be one of a call that was answered elsewhere since. */
async function declineFromOutside(line: CallLine, conversationId: string): Promise<void> {
  await followCalls(line);
  const call = callOf(line, conversationId);
  if (call?.view.phase === 'in') reject(call);
}

/** Anybody can make such a link, so it never rings: the call itself is read from the backend. */
async function followCallLink(line: CallLine): Promise<void> {
  const { pathname, search, hash } = location;
  const link = parseCallLink(search);
  if (!link) return;
  history.replaceState(history.state, '', pathname + stripCallParams(search) + hash);
  if (await consumeDeclineToken(search, link.conversationId)) await declineFromOutside(line, link.conversationId);
}
