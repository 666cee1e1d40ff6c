/*
 * Keeps the inbox current from three sources: the loader with its polling, the live channel, and
 * reports of open threads about what they have read. Loads and live changes meet in the loader's
 * rows, while read times are kept apart and applied when the list is handed out. A new notice is
 * also passed on through window events, and may sound.
 */
import { useEffect, useEffectEvent, useState } from 'react';
import { dispatchIncomingCall } from '../../calls/signals/incomingBus.ts';
import { useWindowEvents } from '../../core/events/useWindowEvents.ts';
import { emit } from '../../core/events/windowEvents.ts';
import { type Loaded, useLoader } from '../../core/live/useLoader.ts';
import { isInboxNotification } from '../../core/navigation/notificationKinds.ts';
import { nudgeStaleAssignments } from '../../core/tasks/assignees/assigneeProcedures.ts';
import { shouldNudgeAssignments } from '../../core/tasks/assignees/assignmentNudge.ts';
import { shouldPlayNotificationSound } from '../../ui/sound/notificationSound.ts';
import { playMessageSound, playNotifySound } from '../../ui/sound/playSound.ts';
import { loadInbox, watchNotifications } from './inboxData.ts';
import {
  isChatNotice,
  isReadInChat,
  type Notice,
  type ReadTimes,
  withChangedNotice,
  withNewNotice,
  withoutNotice,
  withReadTime,
} from './inboxRows.ts';

export interface Inbox extends Loaded<readonly Notice[]> {
  /** What is listed: the loaded rows without those that an open thread has read. */
  notices: Notice[];
}

const POLL_MS = 30_000;

/** The user's unread notices, kept current; new ones sound. */
export function useInbox(userId: string): Inbox {
  // Kept beside the rows, because a reload may still bring a notice as unread that a thread has
  // already shown.
  const [readTimes, setReadTimes] = useState<ReadTimes>({});
  const list = useLoader<readonly Notice[]>({
    key: `notif-assignees-${userId}`,
    tables: [{ table: 'entity_assignees', filter: `user_id=eq.${userId}` }],
    pollMs: POLL_MS,
    async read() {
      const notices = await loadInbox(userId);
      // Runs for every row of every load, so an open thread also hears of notices the live channel
      // missed. Listeners get the same notice repeatedly.
      notices.forEach(tellOthers);
      return notices;
    },
  });
  const { change, reload } = list;

  useWindowEvents({
    'doroz-chat-read': ({ conversationId, readAt }) => setReadTimes((now) => withReadTime(now, conversationId, readAt)),
  });

  // An effect event reads the latest readTimes without making the subscription below depend on
  // them; otherwise each read report would open the channel anew.
  const receive = useEffectEvent((notice: Notice) => {
    // Comes before the inbox check, so a call is dispatched whether or not its notice belongs in
    // the list.
    if (notice.type === 'dm_call') dispatchIncomingCall(notice);
    if (!isInboxNotification(notice)) return;
    // Others are told even of a notice that the next line keeps out of the list.
    tellOthers(notice);
    if (isReadInChat(notice, readTimes)) return;
    // The rows are undefined until the first load has ended, hence the default.
    change((rows = []) => withNewNotice(rows, notice));
    sound(notice);
  });

  useEffect(
    () =>
      watchNotifications(userId, {
        onInsert: (notice) => receive(notice),
        // Changes go straight to the rows: no sound and no word to others.
        onUpdate: (notice) => change((rows = []) => withChangedNotice(rows, notice)),
        onDelete: (id) => change((rows = []) => withoutNotice(rows, id)),
        onGap: reload,
      }),
    [userId, change, reload],
  );

  useEffect(() => {
    // The client sends a request only once somebody waits for it.
    if (shouldNudgeAssignments(userId)) void nudgeStaleAssignments().then();
  }, [userId]);

  // With a thread read up to 11:07:00, its notice of 11:07:00 is hidden and one of 11:07:01 is
  // shown.
  return { ...list, notices: (list.data ?? []).filter((notice) => !isReadInChat(notice, readTimes)) };
}

/** An open thread marks the notices of its conversation as read; the device takes in the tasks that it is told of. */
function tellOthers(notice: Notice): void {
  const { workspace_id: workspaceId, created_at: createdAt } = notice;
  if (notice.entity_type === 'task' && workspaceId) emit('doroz-task-notice', { workspaceId, createdAt });
  if (isChatNotice(notice) && notice.entity_id) {
    emit('doroz-chat-notice', { conversationId: notice.entity_id, createdAt: notice.created_at });
  }
}

function sound(notice: Notice): void {
  const { type, entity_id: entityId } = notice;
  if (!shouldPlayNotificationSound({ type, entityId }, {})) return;
  // Chat notices pass their conversation to the message sound; one without an entity_id falls back
  // to the general sound.
  if (isChatNotice(notice) && entityId) playMessageSound(entityId);
  else playNotifySound();
}
