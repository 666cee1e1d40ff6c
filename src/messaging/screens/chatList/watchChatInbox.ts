import { supabase } from '../../../core/backend/client.ts';
import { debounce } from '../../../core/live/debounce.ts';
import { openRowChannel } from '../../../core/live/openRowChannel.ts';
import { isUuid } from '../../../core/records/ids.ts';
import { shouldPlayNotificationSound } from '../../../ui/sound/notificationSound.ts';
import { playMessageSound } from '../../../ui/sound/playSound.ts';
import { inboxChannelName, listenToChannel } from '../../data/channels.ts';
import type { ChatSummary } from '../../data/chatLists.ts';
import { isConversationMuted } from '../../data/conversationMutes.ts';
import { rowPreviewLine } from '../../data/messagePreview.ts';
import type { ChatMessageRow } from '../../data/messageTypes.ts';

/** A lively chat is read again once it has paused. */
const PAUSE_MS = 800;

interface InboxWatcher {
  onMessage(row: ChatMessageRow): void;
  /** A message has other words now; the chat keeps its place and count. */
  onEdit(row: ChatMessageRow): void;
  /** Something has changed, and nothing more has come for a moment. */
  onChange(): void;
}

/**
 * A message is announced twice: by its row, which says what it is and is counted, and by its author's ping, which
 * sounds. Either has the list read again, so one that is lost costs only time.
 */
export function watchChatInbox(userId: string, { onMessage, onEdit, onChange }: InboxWatcher): () => void {
  const changed = debounce(onChange, PAUSE_MS);
  const leaveInbox = listenToChannel(inboxChannelName(userId), {
    onBroadcast(event, ping) {
      if (event !== 'ping') return;
      changed();
      void soundPing(userId, ping);
    },
  });
  const rows = openRowChannel('inbox-rows')
    .on('postgres_changes', { event: 'INSERT', schema: 'public', table: 'team_chat_messages' }, (change) => {
      onMessage(change.new as ChatMessageRow);
      changed();
    })
    .on('postgres_changes', { event: 'UPDATE', schema: 'public', table: 'team_chat_messages' }, (change) => {
      if (change.new.edited_at) onEdit(change.new as ChatMessageRow);
    })
    .on('postgres_changes', { event: '*', schema: 'public', table: 'team_conversations' }, changed)
    .on(
      'postgres_changes',
      { event: '*', schema: 'public', table: 'conversation_reads', filter: `user_id=eq.${userId}` },
      changed,
    )
    .subscribe((status) => status === 'SUBSCRIBED' && changed());
  return () => {
    changed.cancel();
    leaveInbox();
    void supabase.removeChannel(rows);
  };
}

async function soundPing(userId: string, { conversationId, authorId, kind }: Record<string, unknown>): Promise<void> {
  if (!isUuid(conversationId) || !isUuid(authorId)) return;
  const type = kind === 'team' ? 'team_chat_message' : 'direct_message';
  if (!shouldPlayNotificationSound({ type, entityId: conversationId, authorId }, { userId })) return;
  if (!(await isConversationMuted(conversationId))) playMessageSound(conversationId);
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
