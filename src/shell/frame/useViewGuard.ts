import { useEffect } from 'react';
import { useGuardian } from '../../assistant/chat/card/guardianContext.ts';
import { INITIAL_VIEW } from '../../core/navigation/views.ts';
import { useWorkspace } from '../../core/workspace/workspaceContext.ts';
import { mustLeaveWork, type OpenSections } from './navigationState.ts';
import type { Navigation } from './useNavigation.ts';

/** Moves the user on when the current view doesn't exist in the space, or was closed to them. */
export function useViewGuard({ state, move }: Navigation, sections: OpenSections): void {
  const { currentWorkspace, workspaces, setWorkspace } = useWorkspace();
  const teamId = workspaces.find((workspace) => workspace.type === 'team')?.id;
  const hasNoTeamChat = state.view === 'team_chat' && currentWorkspace?.type === 'personal';
  // A proposal on a task's card is answered first.
  const { hasPendingActions } = useGuardian();
  const hasNoWork = !hasPendingActions && mustLeaveWork(state.view, sections);

  useEffect(() => {
    if (hasNoTeamChat && teamId) setWorkspace(teamId);
    else if (hasNoTeamChat) move({ view: INITIAL_VIEW, unrecorded: true });
    else if (hasNoWork) move({ view: 'profile', unrecorded: true });
  }, [hasNoTeamChat, hasNoWork, teamId, setWorkspace, move]);
}
