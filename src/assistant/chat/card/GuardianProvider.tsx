/*
 * Keeps a conversation store for the current user and workspace and offers it to the components
 * below through GuardianContext. A change in the store gives a new conversations object, from
 * which the list of tasks with open proposals is worked out again.
 */
import { type ReactNode, useMemo, useSyncExternalStore } from 'react';
import { useAuth } from '../../../core/auth/authContext.ts';
import { useWorkspace } from '../../../core/workspace/workspaceContext.ts';
import { hasOpenProposals } from '../../engine/actions/actionFilters.ts';
import { GuardianContext, type GuardianContextValue } from './guardianContext.ts';
import { guardianConversationKey } from './guardianStorage.ts';
import { createGuardianStore } from './guardianStore.ts';

/** The signed-in user's conversations about tasks of the current workspace. */
export function GuardianProvider({ children }: { children: ReactNode }) {
  const userId = useAuth().user?.id;
  const { currentWorkspaceId } = useWorkspace();
  // Another user or workspace gets another store. A late reply still holds the old one, which by
  // then has no listener and drops the write.
  const store = useMemo(() => createGuardianStore(userId, currentWorkspaceId), [userId, currentWorkspaceId]);
  const conversations = useSyncExternalStore(store.subscribe, store.read);

  const value = useMemo((): GuardianContextValue => {
    const pendingEntities = Object.values(conversations).filter(({ messages }) => hasOpenProposals(messages));
    return {
      getConversation: (entityType, entityId) => conversations[guardianConversationKey(entityType, entityId)],
      openChat: store.openChat,
      setMessages: store.setMessages,
      pendingEntities,
      hasPendingActions: pendingEntities.length > 0,
    };
  }, [store, conversations]);

  return <GuardianContext value={value}>{children}</GuardianContext>;
}
