import { useLoader } from '../../core/live/useLoader.ts';
import { loadTeamFaces } from '../../core/people/teamFaces.ts';
import type { Workspace } from '../../core/workspace/workspaceContext.ts';

/** The first faces and the number of people of each shared space; undefined until they are read. */
export function useTeamFaces(spaces: readonly Workspace[], active: boolean) {
  const ids = spaces.map(({ id }) => id).sort();
  return useLoader({ key: `team-faces:${ids.join()}`, read: () => loadTeamFaces(spaces), active }).data;
}
