import { closeDirectChat, type DirectChatPeer } from '../../core/navigation/openChat.ts';
import { TabPane } from '../../ui/layout/TabPane.tsx';
import { ChatListScreen } from './chatList/ChatListScreen.tsx';
import { useChatListModel } from './chatList/useChatListModel.ts';
import { DirectChatScreen } from './directChat/DirectChatScreen.tsx';

interface DirectChatViewProps {
  userId: string;
  /** Whose chat is open; without one the list is shown. */
  peer: DirectChatPeer | null;
  active: boolean;
}

/** The list of chats, and the direct chat that is opened over it. The list keeps its search and place meanwhile. */
export default function DirectChatView({ userId, peer, active }: DirectChatViewProps) {
  const list = useChatListModel(userId, active, peer?.userId);
  return (
    <>
      <TabPane active={!peer}>
        <ChatListScreen list={list} active={active} />
      </TabPane>
      {peer && (
        <DirectChatScreen
          key={peer.userId}
          peer={peer}
          knownConversationId={peer.conversationId ?? list.conversationWith(peer.userId)}
          active={active}
          onDeleted={(conversationId) => {
            list.remove(conversationId);
            closeDirectChat();
          }}
        />
      )}
    </>
  );
}
