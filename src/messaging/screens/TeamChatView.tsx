/*
 * Shows the group chat of the current workspace if it is a team space, and otherwise a hint to
 * choose one. The inner component looks up the conversation and the people, then feeds the header,
 * the thread and the info panel from them. Window width decides whether invitations and info stand
 * in a side column or inside and over the thread. Until a conversation id is known,
 * ChatUnavailable takes the thread's place.
 */
import { type ReactNode, useState } from 'react';
import { describeError } from '../../core/errors/describeError.ts';
import { useLanguage } from '../../core/i18n/useLanguage.ts';
import { openDirectChat } from '../../core/navigation/openChat.ts';
import { useWorkspace, type Workspace } from '../../core/workspace/workspaceContext.ts';
import { ChatWallpaper } from '../../ui/chat/ChatWallpaper.tsx';
import { Button } from '../../ui/controls/Button.tsx';
import { useRoomForDetails } from '../../ui/layout/useWideWindow.ts';
import { usePresenceOf } from '../presence/presenceContext.ts';
import { EncryptedChatThread } from '../thread/EncryptedChatThread.tsx';
import { ChatMenu } from './ChatMenu.tsx';
import { ChatUnavailable } from './ChatUnavailable.tsx';
import { TeamChatHeader } from './teamChat/TeamChatHeader.tsx';
import { TeamChatNotice } from './teamChat/TeamChatNotice.tsx';
import { TeamInfo } from './teamChat/TeamInfo.tsx';
import { useTeamConversation } from './teamChat/useTeamConversation.ts';
import { useSpacePeople } from './useSpacePeople.ts';

interface TeamChatViewProps {
  userId: string;
  active: boolean;
  /** The tasks that wait for the user's answer: above the messages, or beside them on a wide window. */
  invitations: ReactNode;
}

/** The group chat of the current space. The frame leads from a personal space to a shared one. */
export default function TeamChatView(props: TeamChatViewProps) {
  const { tx } = useLanguage();
  const { currentWorkspace: space, loading } = useWorkspace();
  // The key remounts the chat when the space changes, so an info panel opened in one space does
  // not stay open in the next.
  if (space?.type === 'team') return <TeamChat key={space.id} space={space} {...props} />;
  return (
    <p className="m-auto max-w-80 text-balance text-center text-muted">
      {!loading && tx('Выберите пространство семьи или команды, чтобы открыть общий чат.')}
    </p>
  );
}

function TeamChat({ space, userId, active, invitations }: TeamChatViewProps & { space: Workspace }) {
  const { tx } = useLanguage();
  const hasColumn = useRoomForDetails();
  const conversation = useTeamConversation(userId, space.id, active);
  // A known id wins over trouble: the thread stays on screen when a later refresh fails, and the
  // reason is shown only while there is no id.
  const { data: conversationId, trouble } = conversation;
  const { data: people = [] } = useSpacePeople(space, active);
  // The user is left out, so three people including the user give a peerCount of 2. Before the
  // people are loaded the list is empty, and Math.max below raises 0 to 1.
  const peerIds = people.map(({ id }) => id).filter((id) => id !== userId);
  usePresenceOf(peerIds);
  const [isInfoOpen, setIsInfoOpen] = useState(false);

  // Serves both a person in the info panel and the author of a message. A tap on oneself does
  // nothing, since there is no direct chat to open; otherwise the panel is closed before leaving.
  const writeTo = (personId: string, name: string, avatarUrl: string | null) => {
    if (personId === userId) return;
    setIsInfoOpen(false);
    openDirectChat(personId, name, avatarUrl);
  };
  // Made once and placed in one of two spots below: in the side column, or over the thread where
  // there is no room for it.
  const info = (
    <TeamInfo
      open={isInfoOpen}
      beside={hasColumn}
      onClose={() => setIsInfoOpen(false)}
      space={space}
      people={people}
      userId={userId}
      onPerson={writeTo}
    />
  );
  // Being offline gets its own text, as it is a state to wait out. If the result is empty,
  // ChatUnavailable falls back to its general message.
  const reason =
    trouble === 'offline' ? tx('Пока без сети. Как появится, открою общий чат.') : describeError(conversation.failure);

  return (
    <>
      <TeamChatHeader space={space} people={people} onInfo={() => setIsInfoOpen(!isInfoOpen)}>
        {conversationId && <ChatMenu conversationId={conversationId} />}
      </TeamChatHeader>
      <TeamChatNotice spaceId={space.id} />
      <div className="relative flex min-h-0 flex-1">
        <ChatWallpaper />
        <div className="relative flex min-w-0 flex-1 flex-col">
          {conversationId ? (
            <EncryptedChatThread
              conversationId={conversationId}
              workspaceId={space.id}
              emptyTitle={tx('Напишите первым')}
              placeholder={tx('Сообщение или задача')}
              active={active}
              peerCount={Math.max(1, peerIds.length)}
              feedTop={!hasColumn && <div className="px-3 py-2 empty:hidden">{invitations}</div>}
              onAuthorTap={writeTo}
            />
          ) : (
            <ChatUnavailable isLoading={conversation.isLoading} reason={reason}>
              <Button variant="secondary" onClick={conversation.reload}>
                {tx('Попробовать снова')}
              </Button>
            </ChatUnavailable>
          )}
        </div>
        {hasColumn ? (
          <aside className="relative flex w-89 shrink-0 flex-col gap-3 overflow-y-auto py-4 pr-4 empty:hidden">
            {invitations}
            {info}
          </aside>
        ) : (
          info
        )}
      </div>
    </>
  );
}
