/*
 * Reads, changes and watches the user's rows in the notifications table. A load fetches the unread
 * rows and then drops those whose task is archived, marking them as read in the background. The
 * watcher turns database changes into listener calls, and asks for a full reload where single
 * changes can't be relied on. The functions differ in how they tell a failure: some throw, one
 * returns false, others stay silent.
 */
import { supabase } from '../../core/backend/client.ts';
import { debounce } from '../../core/live/debounce.ts';
import { openRowChannel } from '../../core/live/openRowChannel.ts';
import {
  INBOX_NOTIFICATION_TYPES,
  isInboxNotification,
  notificationSpec,
} from '../../core/navigation/notificationKinds.ts';
import { distinctIds } from '../../core/records/ids.ts';
import { INBOX_SIZE, type Notice } from './inboxRows.ts';

/** The notice speaks of an assignment that was not answered yet. */
const isUnanswered = ({ type }: Notice): boolean =>
  ['asks', 'waits'].includes(notificationSpec(type)?.assignment ?? '');

/** The user's unread notices, newest first. An assignment of a task in the trash needs no answer and counts as read. */
export async function loadInbox(userId: string): Promise<Notice[]> {
  // throwOnError makes a failed query reject; otherwise it could not be told from an empty inbox.
  // The limit applies before archived tasks are taken out, so fewer than INBOX_SIZE rows may come
  // back while older unread ones exist.
  const { data } = await supabase
    .from('notifications')
    .select('*')
    .eq('user_id', userId)
    .eq('is_read', false)
    .in('type', INBOX_NOTIFICATION_TYPES)
    .order('created_at', { ascending: false })
    .limit(INBOX_SIZE)
    .throwOnError();
  const notices = data.filter(isInboxNotification);
  const archived = await findArchivedTasks(notices.filter(isUnanswered));
  const obsolete = notices.filter(({ entity_id }) => archived.has(entity_id));
  // Not awaited: the list need not wait for this write. If it fails, the rows are still unread and
  // the next load finds them again.
  if (obsolete.length > 0) void vudoNotificationsRead(obsolete.map(({ id }) => id));
  return notices.filter((notice) => !obsolete.includes(notice));
}

async function findArchivedTasks(notices: Notice[]): Promise<Set<string | null>> {
  const ids = distinctIds(notices.map(({ entity_id }) => entity_id));
  if (ids.length === 0) return new Set();
  // The error is not looked at. A failed query gives an empty set, so notices stay listed rather
  // than being marked as read by mistake.
  const { data } = await supabase.from('tasks').select('id').in('id', ids).eq('is_archived', true);
  return new Set(data?.map(({ id }) => id));
}

/** False when it failed. */
export async function vudoNotificationsRead(ids: string[]): Promise<boolean> {
  const { error } = await supabase.from('notifications').update({ is_read: true }).in('id', ids);
  return !error;
}

/**
 * Tries the database procedure first and updates the rows directly if that returns an error. It
 * rejects when the second way fails too, and readAll relies on that to restore the list.
 */
export async function vudoAllNotificationsRead(userId: string): Promise<void> {
  const { error } = await supabase.rpc('vudo_all_my_notifications_read');
  if (!error) return;
  await supabase
    .from('notifications')
    .update({ is_read: true })
    .eq('user_id', userId)
    .eq('is_read', false)
    .throwOnError();
}

export async function deleteNotification(id: string): Promise<void> {
  await supabase.from('notifications').delete().eq('id', id);
}

export interface NoticeListeners {
  onInsert: (notice: Notice) => void;
  onUpdate: (notice: Notice) => void;
  onDelete: (id: string) => void;
  /** Changes may have been missed. */
  onGap: () => void;
}

/**
 * Gaps reported within this pause lead to one reload.
 */
const GAP_PAUSE_MS = 400;

export function watchNotifications(userId: string, listeners: NoticeListeners): () => void {
  const scheduleInboxReload = debounce(listeners.onGap, GAP_PAUSE_MS);
  const rows = { event: '*', schema: 'public', table: 'notifications', filter: `user_id=eq.${userId}` } as const;
  const channel = openRowChannel(`notifications-${userId}`)
    .on<Notice>('postgres_changes', rows, (change) => {
      // A deleted row arrives in old, the other changes in new. Without an id the change can't be
      // matched to a row, so the whole list is read again.
      const { id } = change.eventType === 'DELETE' ? change.old : change.new;
      if (!id) scheduleInboxReload();
      else if (change.eventType === 'INSERT') listeners.onInsert(change.new);
      else if (change.eventType === 'UPDATE') listeners.onUpdate(change.new);
      else listeners.onDelete(id);
    })
    .subscribe((status) => status === 'SUBSCRIBED' && scheduleInboxReload());
  return () => {
    // Cancelled first, so that a pending reload does not fire after the watcher has been stopped.
    scheduleInboxReload.cancel();
    void supabase.removeChannel(channel);
  };
}
