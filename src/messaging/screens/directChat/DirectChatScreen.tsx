/*
 * Puts together the screen for one person: a bar with avatar, presence and tools, and below it
 * either the thread or the reason why there is none. Everything hangs on the conversationId from
 * useDirectConversation, which is undefined while the chat is being opened and after it was
 * deleted. Tools and thread therefore appear and vanish together. Deleting runs through a dialog
 * that stands outside this choice.
 */
import { useMemo, useState } from 'react';
import { describeError } from '../../../core/errors/describeError.ts';
import { tx } from '../../../core/i18n/translate.ts';
import { useLanguage } from '../../../core/i18n/useLanguage.ts';
import { useLoader } from '../../../core/live/useLoader.ts';
import { closeDirectChat, type DirectChatPeer } from '../../../core/navigation/openChat.ts';
import { fetchAvatarUrls } from '../../../core/people/avatars.ts';
import { AvatarWithPresence } from '../../../ui/avatar/AvatarWithPresence.tsx';
import { ChatWallpaper } from '../../../ui/chat/ChatWallpaper.tsx';
import { usePresenceOf } from '../../presence/presenceContext.ts';
import { EncryptedChatThread } from '../../thread/EncryptedChatThread.tsx';
import { ChatBar, ChatTitle } from '../ChatBar.tsx';
import { ChatMenu } from '../ChatMenu.tsx';
import { ChatUnavailable } from '../ChatUnavailable.tsx';
import { DeleteChatDialog } from '../DeleteChatDialog.tsx';
import { CallButtons } from './CallButtons.tsx';
import { useDirectConversation } from './useDirectConversation.ts';

interface DirectChatScreenProps {
  peer: DirectChatPeer;
  /** What the list of chats has with this person now. */
  listedConversationId: string | undefined;
  active: boolean;
  onDeleted: (conversationId: string) => void;
}

/** The chat with one person: mount it anew for another. */
export function DirectChatScreen({ peer, listedConversationId, active, onDeleted }: DirectChatScreenProps) {
  // Hides the imported tx within this component; NoConversation below uses the imported one.
  const { tx } = useLanguage();
  const { userId: peerId, name } = peer;
  const conversation = useDirectConversation(peer, listedConversationId);
  const { conversationId } = conversation;
  const presence = usePresenceOf([peerId])(peerId);
  const avatars = useLoader({ key: `avatar:${peerId}`, read: () => fetchAvatarUrls([peerId]) });
  // The loaded address wins over the one the peer was opened with, which bridges the time until
  // the answer; null means no picture is known.
  const avatarUrl = avatars.data?.get(peerId) ?? peer.avatarUrl ?? null;
  // Memoized, so the thread gets the same object until the person or the picture changes.
  const knownAvatars = useMemo(() => ({ [peerId]: avatarUrl }), [peerId, avatarUrl]);
  // The id that the dialog asks about, null while it is closed. Kept apart from conversationId, so
  // the dialog still has its id if the conversation goes away while it is open.
  const [doomed, setDoomed] = useState<string | null>(null);

  // Calls and the menu both need an id, so without a conversation the bar has no tools.
  const tools = conversationId && (
    <>
      <CallButtons conversationId={conversationId} peerId={peerId} peerName={name} peerAvatar={avatarUrl} />
      <ChatMenu conversationId={conversationId} onDelete={() => setDoomed(conversationId)} />
    </>
  );

  return (
    <div className="relative flex min-h-0 flex-1 flex-col">
      <ChatWallpaper />
      <ChatBar name={name} onBack={closeDirectChat} tools={tools}>
        <AvatarWithPresence name={name} url={avatarUrl} size={38} visual={presence.visual} />
        <ChatTitle name={name} status={presence.label} isOnline={presence.visual === 'online'} />
      </ChatBar>
      {conversationId ? (
        <EncryptedChatThread
          conversationId={conversationId}
          workspaceId={null}
          emptyTitle={tx('Напишите первым')}
          placeholder={tx('Сообщение')}
          active={active}
          knownAvatars={knownAvatars}
          onConversationClosed={closeDirectChat}
        />
      ) : (
        <NoConversation {...conversation} />
      )}
      <DeleteChatDialog conversationId={doomed} onClose={() => setDoomed(null)} onDeleted={onDeleted} />
    </div>
  );
}

/**
 * Gets the whole result of the hook and turns it into a reason and a hint.
 */
function NoConversation({ isOpening, isDeleted, trouble, failure }: ReturnType<typeof useDirectConversation>) {
  const isOffline = trouble === 'offline';
  // The order matters: being offline comes before a deletion, and a deletion before a general
  // failure. With none of them the reason is empty, as while the chat is still opening.
  const reason = isOffline
    ? tx('Нет интернета. Новые сообщения появятся после подключения.')
    : isDeleted
      ? tx('Чат удалён')
      : trouble && describeError(failure);
  // Offline this hint is left out below, since neither text would explain a lost connection.
  const hint = isDeleted
    ? tx('Переписка удалена у обоих участников')
    : tx('Пригласите человека по коду из списка чатов, если у вас нет общего пространства.');
  return (
    <ChatUnavailable isLoading={isOpening} reason={reason}>
      {!isOffline && <p className="max-w-80 text-balance text-muted">{hint}</p>}
    </ChatUnavailable>
  );
}
