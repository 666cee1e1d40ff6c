import { useEffect, useRef } from 'react';
import { useGuardian } from '../../assistant/chat/card/guardianContext.ts';
import { useWorkspace, type Workspace } from '../../core/workspace/workspaceContext.ts';
import { mustLeaveWork, type OpenSections } from './navigationState.ts';
import type { Navigation } from './useNavigation.ts';

/** Moves the user on when the current view doesn't exist in the space, or was closed to them. */
export function useViewGuard({ state, move }: Navigation, sections: OpenSections): void {
  const { currentWorkspace, workspaces } = useWorkspace();
  const isLost = useIsLost(currentWorkspace, workspaces);
  const hasNoTeamChat = state.view === 'team_chat' && (isLost || currentWorkspace?.type === 'personal');
  // A proposal on a task's card is answered first.
  const { hasPendingActions } = useGuardian();
  const hasNoWork = !hasPendingActions && mustLeaveWork(state.view, sections);

  useEffect(() => {
    // Not into the chat of another team, either: whoever was removed while they wrote would go on writing there.
    if (hasNoTeamChat) move({ view: 'direct_chat', peer: null, unrecorded: true });
    else if (hasNoWork) move({ view: 'profile', unrecorded: true });
  }, [hasNoTeamChat, hasNoWork, move]);
}

/** Whether the space that was current is gone, and another has taken its place unasked: perhaps one that another tab chose. */
function useIsLost(current: Workspace | null, workspaces: readonly Workspace[]): boolean {
  const last = useRef(current);
  const { id } = last.current ?? {};
  useEffect(() => {
    last.current = current;
  }, [current]);
  return id !== undefined && id !== current?.id && workspaces.every((space) => space.id !== id);
}
