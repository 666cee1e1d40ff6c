import { useEffect, useEffectEvent, useState } from 'react';
import { useAuth } from '../../../core/auth/authContext.ts';
import { useLoader } from '../../../core/live/useLoader.ts';
import { assigneesFor } from '../../../core/tasks/assignees/assigneesFor.ts';
import { loadCardChatThread } from '../../../core/tasks/cardThread.ts';
import { useWorkspacePeople } from '../../../core/workspace/useWorkspacePeople.ts';
import type { Workspace } from '../../../core/workspace/workspaceContext.ts';
import { createChatState } from '../chatState.ts';
import { type CardTalk, threadKeyOf } from './cardTalk.ts';
import { useGuardian } from './guardianContext.ts';
import { type GuardedCard, type GuardianMessage, withProposals } from './guardianStorage.ts';

/** The conversation about a card: the device's copy at once, then the backend's. */
export function useCardTalk(card: GuardedCard, workspace: Workspace, canEdit: boolean): CardTalk {
  const { entityType, entityId } = card;
  const userId = useAuth().user?.id ?? '';
  const { getConversation, openChat, setMessages } = useGuardian();
  const people = useWorkspacePeople(workspace);
  const [chat] = useState(createChatState);

  const open = useEffectEvent(() => openChat(card));
  useEffect(() => open(), []);

  const { data: stored } = useLoader({
    key: `card-talk-${userId}-${entityId}`,
    read: () => loadCardChatThread(threadKeyOf({ card, userId, workspace })),
  });
  useEffect(() => {
    // During a send the stored rows may lack what is shown already.
    if (stored?.length && !chat.getState().busy)
      setMessages(entityType, entityId, (shown) => withProposals(stored as GuardianMessage[], shown));
  }, [stored, chat, setMessages, entityType, entityId]);

  return {
    card,
    userId,
    workspace,
    canEdit,
    candidates: assigneesFor(workspace, people),
    chat,
    messages: getConversation(entityType, entityId)?.messages ?? [],
    changeMessages: (change) => setMessages(entityType, entityId, change),
  };
}
