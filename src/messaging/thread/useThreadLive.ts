/*
 * Ties a thread store to the life of the screen that shows it. Mounting opens the store and
 * unmounting closes it, while following, marking read, polling and sounding run only while the
 * thread is watched: online, active and in a visible tab. Window events are handled whether it is
 * watched or not, and they reach the store as a reload, a new row or a reread. A last effect
 * publishes the active conversation as the focused chat.
 */
import { useEffect, useSyncExternalStore } from 'react';
import { useWindowEvents } from '../../core/events/useWindowEvents.ts';
import { onAppResume } from '../../core/live/appResume.ts';
import { onVisibilityChange } from '../../core/live/onVisibilityChange.ts';
import { useLiveRefresh } from '../../core/live/useLiveRefresh.ts';
import { useOfflineStatus } from '../../core/offline/useOfflineStatus.ts';
import { getFocusedChat, setFocusedChat } from '../../ui/sound/notificationSound.ts';
import type { ChatMessageRow } from '../data/messageTypes.ts';
import { soundMessage } from '../data/soundMessage.ts';
import { isOpenToActions } from './messageKinds.ts';
import { followThread } from './state/followThread.ts';
import { keepMarkingRead } from './state/readMarker.ts';
import type { ThreadStore } from './state/threadStore.ts';

export const THREAD_POLL_MS = 30_000;

/** Loads the thread, and while the user looks at it keeps it current, sounds for new messages and marks them read. */
export function useThreadLive(thread: ThreadStore, active: boolean): void {
  const isVisible = useSyncExternalStore(onVisibilityChange, () => document.visibilityState === 'visible');
  // The offline hook stands first because `&&` stops early: behind `active` it would be skipped in
  // some renders and break React's order of hooks.
  const isWatched = !useOfflineStatus() && active && isVisible;

  useEffect(() => {
    void thread.open();
    return () => thread.close();
  }, [thread]);

  useEffect(() => {
    if (!isWatched) return;
    // Assigned before following starts, so that the first message it brings in already finds the
    // handler.
    thread.onArrival = (message) => {
      if (message.author_id !== thread.userId && isOpenToActions(message)) void soundMessage(thread.conversationId);
    };
    const stops = [followThread(thread), keepMarkingRead(thread), onAppResume(() => void thread.catchUp())];
    return () => {
      thread.onArrival = undefined;
      for (const stop of stops) stop();
    };
  }, [thread, isWatched]);

  // `resume` is off because coming back to the app is answered above by `catchUp`.
  useLiveRefresh({ enabled: isWatched, intervalMs: THREAD_POLL_MS, resume: false, onRefresh: thread.reload });

  useWindowEvents({
    'doroz-chat-live'({ conversationId, message }) {
      if (conversationId !== thread.conversationId) return;
      // No row means that something changed but not what, so the thread reloads. An unknown id is
      // taken in as new, and a known one is read again only if it was edited; a known, unedited
      // row is a repeat and is dropped.
      const row = message as ChatMessageRow | undefined;
      // The answer to a write may be older than a row change that has overtaken it.
      if (!row) thread.scheduleReload();
      else if (!thread.knows(row.id)) void thread.receive(row);
      else if (row.edited_at) void thread.reread(row.id);
    },
  });

  useEffect(() => {
    if (!active) return;
    const key = `conv:${thread.conversationId}`;
    setFocusedChat(key);
    return () => {
      // Another thread may have taken the focus before this cleanup runs, so the key is cleared
      // only while it is still this one's.
      if (getFocusedChat() === key) setFocusedChat('');
    };
  }, [thread, active]);
}
