import { useEffect, useRef } from 'react';
import { emit, onWindowEvent } from '../../core/events/windowEvents.ts';
import { debounce } from '../../core/live/debounce.ts';
import { useLiveRefresh } from '../../core/live/useLiveRefresh.ts';
import { isChatListVisible } from '../../core/navigation/visibleChatList.ts';
import type { Workspace } from '../../core/workspace/workspaceContext.ts';
import { countTotalUnread } from '../../messaging/data/unreadCounts.ts';

/** A lively chat is counted once it has paused. */
const PAUSE_MS = 800;

/** Announces the number of unread messages while no chat list does so itself. */
export function useDockUnreadCounter(userId: string, workspaces: readonly Workspace[]): void {
  const teams = workspaces.filter(({ type }) => type === 'team').map(({ id }) => id);
  const teamKey = teams.sort().join(',');
  const countSoon = useRef(() => {});

  useEffect(() => {
    let newest = 0;
    const count = async () => {
      if (isChatListVisible()) return;
      const number = ++newest;
      // A failed count leaves the last one standing.
      const total = await countTotalUnread(userId, teamKey ? teamKey.split(',') : []).catch(() => null);
      if (total !== null && number === newest && !isChatListVisible()) emit('chats-unread-change', total);
    };
    const soon = debounce(count, PAUSE_MS);
    countSoon.current = soon;
    void count();
    const stopListening = onWindowEvent('direct-chats-changed', soon);
    return () => {
      newest++;
      soon.cancel();
      stopListening();
    };
  }, [userId, teamKey]);

  useLiveRefresh({
    channelName: `dock-unread:${userId}`,
    tables: [
      { table: 'conversation_reads', filter: `user_id=eq.${userId}` },
      // A chat changes with each message that is written or deleted in it.
      { table: 'team_conversations' },
    ],
    intervalMs: 0,
    onRefresh: () => countSoon.current(),
  });
}
