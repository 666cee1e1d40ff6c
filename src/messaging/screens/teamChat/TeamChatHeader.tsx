/*
 * The bar above a team chat: faces, name and status on a button for the details, a switcher to
 * other shared spaces, and the tools. It keeps one piece of state, whether the dialog for a new
 * direct chat is open; all else comes from the host. Going back leads to the list of chats.
 */
import Users from 'lucide-react/icons/users';
import { type ReactNode, useState } from 'react';
import { tx } from '../../../core/i18n/translate.ts';
import { closeDirectChat } from '../../../core/navigation/openChat.ts';
import { navigate } from '../../../core/navigation/views.ts';
import { formatMemberCount } from '../../../core/people/teamFaces.ts';
import type { Workspace } from '../../../core/workspace/workspaceContext.ts';
import { IconButton } from '../../../ui/controls/IconButton.tsx';
import type { SpacePerson } from '../../data/chatLists.ts';
import { ChatBar, ChatTitle } from '../ChatBar.tsx';
import { ChatPeopleModal } from '../people/ChatPeopleModal.tsx';
import { facesOf, SpaceFaces, spaceKindLabel } from '../SpaceFaces.tsx';
import { TeamChatSwitcher } from './TeamChatSwitcher.tsx';

interface TeamChatHeaderProps {
  space: Workspace;
  /**
   * While this is empty the status names the kind of space, as a count of nobody would be wrong.
   */
  people: readonly SpacePerson[];
  /**
   * Called by the button around the faces and the title; what it opens is up to the host.
   */
  onInfo: () => void;
  /** The last of the tools. */
  children: ReactNode;
}

export function TeamChatHeader({ space, people, onInfo, children }: TeamChatHeaderProps) {
  const [isPickingPerson, setIsPickingPerson] = useState(false);
  // An empty name falls back too, which is why this is || and not ??.
  const name = space.name || tx('Общий чат');
  // The button for people comes first, and the host's own tool follows it.
  const tools = (
    <>
      <IconButton hint label={tx('Люди и участники')} onClick={() => setIsPickingPerson(true)}>
        <Users size={20} aria-hidden />
      </IconButton>
      {children}
    </>
  );
  // The dialog stands beside the bar and stays mounted while closed. It gets no code here, so it
  // begins with the people.
  return (
    <>
      <ChatBar name={name} onBack={showChatList} tools={tools}>
        <button
          type="button"
          title={tx('О пространстве')}
          onClick={onInfo}
          className="flex min-h-11 min-w-0 items-center rounded-control max-lg:flex-1"
        >
          <span className="sr-only">{tx('О пространстве')}</span>
          <SpaceFaces space={space} faces={facesOf(people)} size={38} />
          <ChatTitle
            name={name}
            status={people.length > 0 ? formatMemberCount(people.length) : spaceKindLabel(space)}
          />
        </button>
        <TeamChatSwitcher currentId={space.id} />
      </ChatBar>
      <ChatPeopleModal open={isPickingPerson} onClose={() => setIsPickingPerson(false)} />
    </>
  );
}

/** A direct chat that was left open would stand in the list's place. */
function showChatList(): void {
  // Has to run before the change of view, for the reason above.
  closeDirectChat();
  navigate('direct_chat');
}
