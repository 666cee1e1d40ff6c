import type { ReactNode } from 'react';
import { closeDirectChat, type DirectChatPeer } from '../../core/navigation/openChat.ts';
import { TabPane } from '../../ui/layout/TabPane.tsx';
import { useWideWindow } from '../../ui/layout/useWideWindow.ts';
import { ChatListScreen } from './chatList/ChatListScreen.tsx';
import { useChatListModel } from './chatList/useChatListModel.ts';
import { DirectChatScreen } from './directChat/DirectChatScreen.tsx';

interface DirectChatViewProps {
  userId: string;
  /** Whose chat is open. */
  peer: DirectChatPeer | null;
  /** The space whose chat is open, whatever direct chat was left under it. */
  openSpaceId: string | null;
  /** That chat. The frame makes it, since tasks wait for an answer in it. */
  spaceChat: ReactNode;
  active: boolean;
}

/** The list of chats, and the open one: over the list, or beside it in a wide window. The list keeps its search and place. */
export default function DirectChatView({ userId, peer, openSpaceId, spaceChat, active }: DirectChatViewProps) {
  const isWide = useWideWindow();
  const openId = openSpaceId ?? peer?.userId;
  const isBeside = active && isWide && openId !== undefined;
  const isListShown = isBeside || openId === undefined;
  const list = useChatListModel(userId, active && isListShown, openId);
  return (
    <div className="flex min-h-0 flex-1">
      <div className={isBeside ? 'chat-list-beside' : 'contents'}>
        <TabPane active={isListShown}>
          <ChatListScreen list={list} active={active && isListShown} isBeside={isBeside} />
        </TabPane>
      </div>
      {peer && (
        <TabPane active={openSpaceId === null}>
          <DirectChatScreen
            key={peer.userId}
            peer={peer}
            listedConversationId={list.conversationWith(peer.userId)}
            active={active && openSpaceId === null}
            onDeleted={(conversationId) => {
              list.remove(conversationId);
              closeDirectChat();
            }}
          />
        </TabPane>
      )}
      {spaceChat && <TabPane active={openSpaceId !== null}>{spaceChat}</TabPane>}
    </div>
  );
}
