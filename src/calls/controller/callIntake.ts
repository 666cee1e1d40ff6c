import { supabase } from '../../core/backend/client.ts';
import { onWindowEvent } from '../../core/events/windowEvents.ts';
import { onAppResume } from '../../core/live/appResume.ts';
import { openRowChannel } from '../../core/live/openRowChannel.ts';
import { listenToChannel } from '../../messaging/data/channels.ts';
import { parseCallLink, stripCallParams } from '../signals/callLink.ts';
import { callRingChannel } from '../signals/callSignals.ts';
import { consumeDeclineToken } from '../signals/declineToken.ts';
import { dispatchIncomingCall, subscribeIncomingCalls } from '../signals/incomingBus.ts';
import { CALL_RING_MS } from '../signals/inviteDecision.ts';
import { parseCallCancel } from '../signals/invites.ts';
import { consumePendingInvite, onIncomingDeclined, onNativeIncomingCall } from '../signals/phoneCallScreen.ts';
import type { CallLine } from './call.ts';
import { declineFromOutside, leaveWithPage, receiveCancel } from './endCall.ts';
import { receiveHandoffInvite, receiveInvite } from './incomingCall.ts';

/** Listens on every road by which a call, or its end, reaches the user. Returns the function that stops it. */
export function listenForCalls(line: CallLine): () => void {
  const listening = new AbortController();
  // In turns: a look for ringing calls must not overtake the link that declines one.
  let checks = Promise.resolve();
  const check = () => {
    checks = checks.then(() => checkStartupInvites(line, listening.signal));
  };
  const stops = [
    subscribeIncomingCalls((invite) => receiveInvite(line, invite)),
    watchRingChannel(line),
    watchCallNotices(line.userId, check),
    onNativeIncomingCall((handed) => receiveHandoffInvite(line, handed)),
    onIncomingDeclined((conversationId) => declineFromOutside(line, conversationId)),
    onWindowEvent('doroz-call-decline', ({ conversationId }) => {
      if (conversationId) declineFromOutside(line, conversationId);
    }),
    onAppResume(check),
  ];
  window.addEventListener('pagehide', () => leaveWithPage(line), { signal: listening.signal });
  check();
  return () => {
    listening.abort();
    for (const stop of stops) stop();
  };
}

function watchRingChannel(line: CallLine): () => void {
  return listenToChannel(callRingChannel(line.userId), {
    onBroadcast(event, payload) {
      if (event === 'ring') dispatchIncomingCall(payload);
      const cancel = event === 'cancel' && parseCallCancel(payload);
      if (cancel) receiveCancel(line, cancel.conversationId);
    },
  });
}

/** The backend's own word of a call. `onJoined` comes after each reconnect too: rows in between were not told. */
function watchCallNotices(userId: string, onJoined: () => void): () => void {
  const inserts = {
    event: 'INSERT',
    schema: 'public',
    table: 'notifications',
    filter: `user_id=eq.${userId}`,
  } as const;
  const channel = openRowChannel(`dm-call-notices-${userId}`)
    .on('postgres_changes', inserts, ({ new: row }) => row.type === 'dm_call' && dispatchIncomingCall(row))
    .subscribe((status) => status === 'SUBSCRIBED' && onJoined());
  return () => void supabase.removeChannel(channel);
}

/** What happened while the page was closed, asleep or offline. */
async function checkStartupInvites(line: CallLine, listening: AbortSignal): Promise<void> {
  await followCallLink(line);
  const handed = await consumePendingInvite();
  if (listening.aborted) return;
  if (handed) receiveHandoffInvite(line, handed);
  if (line.current) return;
  const notice = await loadRingingNotice();
  if (!listening.aborted) dispatchIncomingCall(notice);
}

/** Anybody can make such a link, so it never rings: the call itself is read from the backend. */
async function followCallLink(line: CallLine): Promise<void> {
  const { pathname, search, hash } = location;
  const link = parseCallLink(search);
  if (!link) return;
  history.replaceState(history.state, '', pathname + stripCallParams(search) + hash);
  if (await consumeDeclineToken(search, link.conversationId)) declineFromOutside(line, link.conversationId);
}

async function loadRingingNotice(): Promise<unknown> {
  const { data } = await supabase
    .from('notifications')
    .select('id,type,created_at,title,body,entity_type,entity_id')
    .match({ type: 'dm_call', is_read: false })
    .gte('created_at', new Date(Date.now() - CALL_RING_MS).toISOString())
    .order('created_at', { ascending: false })
    .limit(1)
    .maybeSingle();
  return data;
}
