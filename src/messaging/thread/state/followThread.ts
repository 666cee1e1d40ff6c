/*
 * Feeds a thread from two sources at once. Row changes carry the data and are applied directly,
 * while a broadcast gives just an id, for which the thread then reads the row itself.
 */
import { supabase } from '../../../core/backend/client.ts';
import { openRowChannel } from '../../../core/live/openRowChannel.ts';
import { isUuid } from '../../../core/records/ids.ts';
import { listenToChannel, teamChatChannelName } from '../../data/channels.ts';
import type { ChatMessageRow } from '../../data/messageTypes.ts';
import type { ThreadStore } from './threadStore.ts';

/** Keeps a thread current by row changes and by the senders' broadcasts, which are faster. Returns the end of it. */
export function followThread(thread: ThreadStore): () => void {
  const stops = [followRows(thread), followBroadcasts(thread)];
  return () => {
    for (const stop of stops) stop();
  };
}

function followRows(thread: ThreadStore): () => void {
  const { conversationId, userId } = thread;
  const changesOf = (table: string, filter: string) => ({ event: '*' as const, schema: 'public', table, filter });
  // Hides and clears are filtered by user alone, so those made in the user's other chats arrive
  // here too. Each time the channel reports SUBSCRIBED the thread catches up, since changes made
  // while it wasn't listening bring no event.
  const channel = openRowChannel(`chat-rows-${conversationId}`)
    .on<ChatMessageRow>(
      'postgres_changes',
      changesOf('team_chat_messages', `conversation_id=eq.${conversationId}`),
      (change) => (change.eventType === 'DELETE' ? thread.remove(change.old.id ?? '') : thread.receive(change.new)),
    )
    .on<{ message_id: string }>(
      'postgres_changes',
      changesOf('chat_message_hides', `user_id=eq.${userId}`),
      (change) => change.eventType === 'INSERT' && thread.hide([change.new.message_id]),
    )
    .on('postgres_changes', changesOf('chat_conversation_clears', `user_id=eq.${userId}`), () =>
      thread.scheduleReload(),
    )
    .subscribe((status) => status === 'SUBSCRIBED' && thread.catchUp());
  return () => void supabase.removeChannel(channel);
}

/** A broadcast is only a hint, which any member could forge: the row itself is read from the backend. */
function followBroadcasts(thread: ThreadStore): () => void {
  const beingRead = new Set<string>();
  return listenToChannel(teamChatChannelName(thread.conversationId), {
    onBroadcast(event, { id }) {
      if (typeof id !== 'string' || !isUuid(id) || beingRead.has(id)) return;
      // An edit is read even if the message is known, because its content may differ. A 'msg'
      // whose row has already come in is skipped.
      const isNews = event === 'msg_edit' || (event === 'msg' && !thread.knows(id));
      if (!isNews) return;
      beingRead.add(id);
      void thread.reread(id).then(() => beingRead.delete(id));
    },
  });
}
