import { useEffect, useMemo, useState } from 'react';
import { useWindowEvents } from '../../../core/events/useWindowEvents.ts';
import { emit } from '../../../core/events/windowEvents.ts';
import { useLanguage } from '../../../core/i18n/useLanguage.ts';
import { enterChatListScreen } from '../../../core/navigation/visibleChatList.ts';
import { useWorkspace } from '../../../core/workspace/workspaceContext.ts';
import { readPinnedChats, setChatPinned } from '../../data/pinnedChats.ts';
import { onOthersUnsentChats, readUnsentChats } from '../../data/unsentChats.ts';
import { conversationOf } from '../../thread/state/conversations.ts';
import { listChatEntries } from './chatEntries.ts';
import { NO_CHATS } from './loadChatList.ts';
import { useChatLists } from './useChatLists.ts';

export type ChatListModel = ReturnType<typeof useChatListModel>;

/** What the list of chats shows. The open chat, named by its person or space, has nothing unread. */
export function useChatListModel(userId: string, active: boolean, openId: string | undefined) {
  const { lang: language } = useLanguage();
  const { workspaces } = useWorkspace();
  const spaces = useMemo(() => workspaces.filter(({ type }) => type === 'team'), [workspaces]);
  const lists = useChatLists(
    userId,
    spaces.map(({ id }) => id),
    active,
  );
  const { data = NO_CHATS, reload, change } = lists;
  const [pins, setPins] = useState(() => readPinnedChats(userId));
  const [unsent, setUnsent] = useState(() => readUnsentChats(userId));
  useWindowEvents({ 'unsent-chats-change': () => setUnsent(readUnsentChats(userId)) });
  useEffect(() => onOthersUnsentChats(userId, () => setUnsent(readUnsentChats(userId))), [userId]);
  useEffect(() => {
    for (const conversationId of unsent.keys()) {
      const { composer } = conversationOf(userId, conversationId);
      if (active && data.source !== 'device') void composer.findDelivered();
    }
  }, [userId, active, unsent, data]);
  const entries = useMemo(
    () => listChatEntries(data, spaces, pins, language, openId),
    [data, spaces, pins, language, openId],
  );

  const total = entries.reduce((sum, entry) => sum + entry.unreadCount, 0);
  useDockTotal(total, active && data.source === 'server');

  const setPinned = (key: string, pinned: boolean) => setPins(setChatPinned(userId, key, pinned));
  return {
    entries,
    /** Whether a message waits in the conversation that was not sent. */
    hasUnsent: (conversationId: string | undefined) => unsent.get(conversationId ?? '') === true,
    spaces,
    isLoading: lists.isLoading,
    isKnown: lists.isKnown,
    trouble: lists.trouble,
    lacksTeamChats: data.source === 'direct only',
    reload,
    setPinned,
    conversationWith: (personId: string) => data.direct.find((chat) => chat.otherId === personId)?.conversationId,
    /** A direct chat leaves the list; that of a space stays as long as the space does. */
    remove(pinKey: string) {
      setPinned(pinKey, false);
      change((now = NO_CHATS) => ({ ...now, direct: now.direct.filter((chat) => chat.conversationId !== pinKey) }));
      // An answer that is on its way may still hold it.
      void reload();
    },
  };
}

/** While the list is shown the dock takes its total and doesn't count by itself, so the two never disagree. */
function useDockTotal(total: number, isShown: boolean): void {
  useEffect(() => {
    if (isShown) return enterChatListScreen();
  }, [isShown]);
  useEffect(() => {
    if (isShown) emit('chats-unread-change', total);
  }, [isShown, total]);
}
