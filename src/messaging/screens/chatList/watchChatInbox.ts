import { supabase } from '../../../core/backend/client.ts';
import { onWindowEvent } from '../../../core/events/windowEvents.ts';
import { debounce } from '../../../core/live/debounce.ts';
import { openRowChannel } from '../../../core/live/openRowChannel.ts';
import { createRefreshRunner } from '../../../core/live/refreshRunner.ts';
import { isUuid } from '../../../core/records/ids.ts';
import { shouldPlayNotificationSound } from '../../../ui/sound/notificationSound.ts';
import { inboxChannelName, listenToChannel } from '../../data/channels.ts';
import type { ChatSummary } from '../../data/chatLists.ts';
import { rowPreviewLine } from '../../data/messagePreview.ts';
import type { ChatMessageRow } from '../../data/messageTypes.ts';
import { soundMessage } from '../../data/soundMessage.ts';

/** Lively chats are read again once they have paused. */
const PAUSE_MS = 800;

interface InboxWatcher {
  onMessage(row: ChatMessageRow): void;
  /** A message has other words now; the chat keeps its place and count. */
  onEdit(row: ChatMessageRow): void;
  /** These chats have changed, or perhaps any, and nothing more has come for a moment. */
  onPause(changed: readonly string[] | 'any'): Promise<unknown>;
}

/**
 * A message is announced many times: by its row, which says what it is and is counted, by its author's ping, which
 * sounds, by its conversation, and by the mark that it was read. All together have its chat read again once, and one that
 * is lost costs only time.
 */
export function watchChatInbox(userId: string, { onMessage, onEdit, onPause }: InboxWatcher): () => void {
  const changes = gatherChanges(onPause);
  const leaveInbox = listenToChannel(inboxChannelName(userId), {
    onBroadcast(event, { conversationId, authorId, kind }) {
      if (event !== 'ping' || !isUuid(conversationId) || !isUuid(authorId)) return;
      changes.add(conversationId);
      const type = kind === 'team' ? 'team_chat_message' : 'direct_message';
      const ping = { type, entityId: conversationId, authorId };
      if (shouldPlayNotificationSound(ping, { userId })) void soundMessage(conversationId);
    },
  });
  const stopListening = onWindowEvent('direct-chats-changed', (detail) => changes.add(detail?.conversationId));

  const rows = openRowChannel('inbox-rows');
  const follow = (table: string, idColumn: string, filter?: string) =>
    rows.on('postgres_changes', { event: '*', schema: 'public', table, filter }, (change) =>
      changes.add({ ...change.old, ...change.new }[idColumn]),
    );
  follow('team_conversations', 'id');
  follow('conversation_reads', 'conversation_id', `user_id=eq.${userId}`);
  follow('direct_chat_requests', 'conversation_id', `to_id=eq.${userId}`);
  // On another device a chat was taken off the list, or came back to it.
  follow('chat_conversation_clears', 'any', `user_id=eq.${userId}`);
  const messages = { schema: 'public', table: 'team_chat_messages' };
  rows
    .on<ChatMessageRow>('postgres_changes', { event: 'INSERT', ...messages }, (change) => {
      onMessage(change.new);
      changes.add(change.new.conversation_id);
    })
    .on<ChatMessageRow>('postgres_changes', { event: 'UPDATE', ...messages }, (change) => {
      if (change.new.edited_at) onEdit(change.new);
    })
    .subscribe((status) => status === 'SUBSCRIBED' && changes.add('any'));

  return () => {
    changes.cancel();
    leaveInbox();
    stopListening();
    void supabase.removeChannel(rows);
  };
}

/** Whatever is no id stands for any chat. */
function gatherChanges(onPause: InboxWatcher['onPause']) {
  const changed = new Set<unknown>();
  const read = createRefreshRunner(
    () => {
      const ids = [...changed];
      changed.clear();
      return onPause(ids.every(isUuid) ? ids : 'any');
    },
    () => true,
  );
  const readSoon = debounce(read, PAUSE_MS);
  return {
    add(id: unknown) {
      changed.add(id);
      readSoon();
    },
    cancel: readSoon.cancel,
  };
}

/** What a new message changes in a chat. Nothing when the list was read after it was stored, and has counted it. */
export function countMessage(chat: ChatSummary, row: ChatMessageRow, userId: string): Partial<ChatSummary> | false {
  if (row.conversation_id !== chat.conversationId || row.created_at <= chat.updatedAt) return false;
  // Which calls need telling, only the server says, and it is asked in a moment.
  const isNews = row.author_id !== userId && !row.call_event_id;
  return {
    updatedAt: row.created_at,
    unreadCount: chat.unreadCount + Number(isNews),
    preview: rowPreviewLine(row, userId) ?? chat.preview,
    previewAt: row.created_at,
  };
}
