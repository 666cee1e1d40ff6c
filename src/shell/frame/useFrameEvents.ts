/*
 * Turns window events into moves of the frame. Requests by view name go through goToView, which
 * checks whether the section is open; the other events call move directly and skip that check.
 * Where an event concerns another space, the space is switched before the view. Two values go back
 * to the caller: whether the chat has something pending, and a count of requests for the team
 * section.
 */
import { useState } from 'react';
import { useWindowEvents } from '../../core/events/useWindowEvents.ts';
import { tx } from '../../core/i18n/translate.ts';
import type { DirectChatPeer } from '../../core/navigation/openChat.ts';
import { INITIAL_VIEW } from '../../core/navigation/views.ts';
import { deviceValues } from '../../core/storage/storedValues.ts';
import { pickTeamWorkspaceId } from '../../core/workspace/visibleTabs.ts';
import { useWorkspace } from '../../core/workspace/workspaceContext.ts';
import { useToast } from '../../ui/toast/useToast.ts';
import type { Navigation } from './useNavigation.ts';

/** It comes unasked, perhaps while the person looks elsewhere. */
const LOSS_MS = 12_000;

/** How all other parts of the application ask the frame to move, and what they let it know. */
export function useFrameEvents({ state, move, goToView }: Navigation) {
  const toast = useToast();
  const { workspaces, currentWorkspaceId, setWorkspace } = useWorkspace();
  const [chatHasPending, setChatHasPending] = useState(false);
  // A count and not a flag, so that a second request in a row is still a change.
  const [openSpaceRequest, setOpenSpaceRequest] = useState(0);

  useWindowEvents({
    navigate(request) {
      const teamId = request === 'team_chat' && pickTeamWorkspaceId(workspaces, currentWorkspaceId);
      if (teamId) setWorkspace(teamId);
      if (typeof request === 'string') return goToView(request);
      const space = workspaces.find(({ id }) => id === request.workspaceId);
      // A space that is not in the list leaves the current one in place, and the request is judged
      // by the sections already known.
      const changesSpace = space !== undefined && space.id !== currentWorkspaceId;
      if (changesSpace) setWorkspace(space.id);
      if (request.view === 'profile' && request.section === 'team') setOpenSpaceRequest((count) => count + 1);
      goToView(request.view, { tab: request.tab, changesSpace });
    },
    'open-direct-chat'(request) {
      if (request.userId) move({ view: 'direct_chat', peer: peerFor(request, state.peer) });
    },
    'direct-peer-details'(details) {
      const { peer } = state;
      if (!peer || peer.userId !== details.userId) return;
      // An empty name keeps the known one. View and userId stay the same, so applyMove adds no
      // step back.
      move({ peer: { ...peer, name: details.name || peer.name, avatarUrl: details.avatarUrl ?? peer.avatarUrl } });
    },
    'close-direct-chat'() {
      // Unrecorded, or "back" would reopen the chat that was just closed.
      move({ peer: null, unrecorded: true });
    },
    'open-team-chat'(request) {
      const workspaceId = pickTeamWorkspaceId(workspaces, request.workspaceId);
      if (!workspaceId) {
        toast.warning(tx('Нет команды'), tx('Сначала вступите в командное пространство.'));
        return;
      }
      setWorkspace(workspaceId);
      move({ view: 'team_chat' });
    },
    'spaces-lost'({ names }) {
      toast.info(
        tx('Больше недоступно: {names}', { names: names.map((name) => `«${name}»`).join(', ') }),
        tx('Владелец удалил пространство или убрал вас из участников.'),
        LOSS_MS,
      );
    },
    'joined-team'(request) {
      // The team chat greets a new member once.
      deviceValues.write(`doroz_team_chat_hint:${request.workspaceId}`, '1');
      move({ view: INITIAL_VIEW });
    },
    'chat-pending-change'(hasPending) {
      setChatHasPending(hasPending);
      // Only the change from false to true moves the user; a repeated true leaves them where they
      // have gone since.
      if (hasPending && !chatHasPending) move({ view: 'chat' });
    },
  });

  return { chatHasPending, openSpaceRequest };
}

/** What a request leaves out stays as it is known of the same person. */
function peerFor(request: Partial<DirectChatPeer>, known: DirectChatPeer | null): DirectChatPeer {
  // Details of another person must not leak into this chat, so the known peer counts only when the
  // userId matches.
  const same = known?.userId === request.userId ? known : null;
  return {
    userId: request.userId!,
    conversationId: request.conversationId ?? same?.conversationId,
    name: request.name || tx('Участник'),
    avatarUrl: request.avatarUrl ?? same?.avatarUrl,
  };
}
