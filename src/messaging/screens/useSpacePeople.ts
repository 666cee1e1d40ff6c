import { useLoader } from '../../core/live/useLoader.ts';
import type { Workspace } from '../../core/workspace/workspaceContext.ts';
import { loadSpacePeople } from '../data/chatLists.ts';

/** The owner and the active members of a space, as they join and leave. */
export function useSpacePeople(space: Workspace | null, active: boolean) {
  return useLoader({
    key: space && `space-people:${space.id}`,
    read: async () => (space ? loadSpacePeople(space.id, space.owner_id) : []),
    // Without it a team chat would open as one of two people, and move when the faces come.
    copy: true,
    tables: [{ table: 'team_members', filter: `workspace_id=eq.${space?.id}` }],
    active,
  });
}
