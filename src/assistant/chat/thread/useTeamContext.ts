/*
 * Gathers the user, the workspace, its people and the rights into the surroundings of a chat
 * session. What is needed at once is read on the first render; the briefing, the overloaded
 * assignees and the warehouse wait until `useHasBeenIdle` turns true. Until then the briefing is
 * null and no name counts as heavy.
 */
import { useEffect, useMemo, useState } from 'react';
import { useAuth } from '../../../core/auth/authContext.ts';
import { useLoader } from '../../../core/live/useLoader.ts';
import { assigneesFor } from '../../../core/tasks/assignees/assigneesFor.ts';
import { loadOverloadedAssignees } from '../../../core/tasks/assignees/overload.ts';
import { loadTeamBriefing } from '../../../core/tasks/briefing.ts';
import { useWarehouse } from '../../../core/warehouse/useWarehouse.ts';
import { useTeamEditPermission } from '../../../core/workspace/useTeamEditPermission.ts';
import { useWorkspacePeople } from '../../../core/workspace/useWorkspacePeople.ts';
import { sectionAllowed, useVisibleTabs } from '../../../core/workspace/visibleTabs.ts';
import { useWorkspace } from '../../../core/workspace/workspaceContext.ts';
import { useToast } from '../../../ui/toast/useToast.ts';
import type { ChatSurroundings } from '../chatSession.ts';

/** The user, their rights and the people of the current workspace, as the assistant needs them. */
export function useTeamContext(active: boolean) {
  const { user, profile, refreshProfile } = useAuth();
  const { currentWorkspace: workspace, currentWorkspaceId, personalWorkspaceId, workspaces } = useWorkspace();
  const toast = useToast();
  const canEdit = useTeamEditPermission();
  const { visibleTabs } = useVisibleTabs();
  const people = useWorkspacePeople(workspace);
  const userId = user?.id ?? '';
  // Without a workspace both are undefined. As `userId` is then at least an empty string,
  // `isOwner` stays false even when nobody is signed in.
  const { owner_id: ownerId, type } = workspace ?? {};

  const laterId = useHasBeenIdle(active) ? currentWorkspaceId : null;
  // The key carries the user and the workspace, so the data of one is not taken for that of
  // another. It is null until the idle moment, and for members who may not see the tasks section.
  const { data: load } = useLoader({
    key: laterId && sectionAllowed(visibleTabs, 'tasks') ? `assistant-briefing-${userId}-${laterId}` : null,
    read: () => Promise.all([loadTeamBriefing(String(laterId)), loadOverloadedAssignees(String(laterId))]),
    active,
  });
  // Orders without a network are read against the device's copy, and result cards show its balances.
  useWarehouse(sectionAllowed(visibleTabs, 'resources') ? laterId : null, { live: active });

  // Depends on the two fields instead of the workspace object, so a fresh object with the same
  // owner and type does not build the list again.
  const assigneeCandidates = useMemo(() => assigneesFor({ owner_id: ownerId, type }, people), [ownerId, people, type]);
  const heavyNames = useMemo(
    () => assigneeCandidates.filter(({ id }) => load?.[1].includes(id)).map(({ label }) => label),
    [assigneeCandidates, load],
  );
  // A new object on each render is fine here: `useChatSession` copies its fields onto the one
  // lasting session.
  const surroundings: ChatSurroundings = {
    userId,
    authorName: profile?.full_name || user?.email || '',
    workspace,
    personalWorkspaceId,
    workspaces,
    gate: {
      userId,
      workspaceId: currentWorkspaceId,
      isTeam: type === 'team',
      isOwner: ownerId === userId,
      canEdit,
      visibleTabs,
    },
    assigneeCandidates,
    briefing: load?.[0] ?? null,
    toast,
    isShown: active,
    reloadProfile: refreshProfile,
  };
  return { surroundings, people, heavyNames };
}

const IDLE_TIMEOUT_MS = 1800;
const IDLE_FALLBACK_MS = 400;
const ELSEWHERE_MS = 8000;

/** The thread and the composer come first, and so does the view to which the user has gone on at once. */
function useHasBeenIdle(active: boolean): boolean {
  const [hasBeenIdle, setHasBeenIdle] = useState(false);
  useEffect(() => {
    const begin = () => setHasBeenIdle(true);
    // An open view waits for an idle moment, at most about 1800 ms, or a flat 400 ms where the
    // browser has no `requestIdleCallback`. A hidden view waits 8000 ms. A change of `active`
    // cancels the wait and starts the other one.
    if (!active || typeof requestIdleCallback === 'undefined') {
      const timer = setTimeout(begin, active ? IDLE_FALLBACK_MS : ELSEWHERE_MS);
      return () => clearTimeout(timer);
    }
    const request = requestIdleCallback(begin, { timeout: IDLE_TIMEOUT_MS });
    return () => cancelIdleCallback(request);
  }, [active]);
  // Never goes back to false, so leaving the view later does not withdraw the keys.
  return hasBeenIdle;
}
