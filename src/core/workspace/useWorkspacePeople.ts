import { useMemo } from 'react';
import { useAuth } from '../auth/authContext.ts';
import { useLoader } from '../live/useLoader.ts';
import { snapshotKey } from '../offline/snapshots.ts';
import { fetchProfileNameRows } from '../people/profileRows.ts';
import { loadActiveMembers, loadFormerColleagues, type TeamMember } from './members.ts';
import type { Workspace } from './workspaceContext.ts';

export interface WorkspacePeople {
  /** Active members, the newest first; the owner is none of them. */
  members: readonly TeamMember[];
  /** Whole names and pictures of the owner and the members, by their ids; also names of who left results behind. */
  names: ReadonlyMap<string, string>;
  avatars: ReadonlyMap<string, string | null>;
}

const NOBODY: WorkspacePeople = { members: [], names: new Map(), avatars: new Map() };

/** The people of a space, also without a network; the signed-in one with the newest name and picture. */
export function useWorkspacePeople(workspace: Workspace | null): WorkspacePeople {
  const { user, profile } = useAuth();
  const userId = user?.id;
  const ownName = profile?.full_name;
  const ownAvatar = profile?.avatar_url;
  const { data: people } = useLoader({
    key: workspace && userId ? snapshotKey(['people', workspace.id]) : null,
    read: () => readPeople(workspace as Workspace),
    copy: true,
    tables: workspace?.type === 'team' ? [{ table: 'team_members', filter: `workspace_id=eq.${workspace.id}` }] : [],
  });

  return useMemo(() => {
    if (!people || !userId) return NOBODY;
    const names = new Map(people.names);
    const avatars = new Map(people.avatars);
    if (ownName) names.set(userId, ownName);
    if (ownAvatar) avatars.set(userId, ownAvatar);
    return { ...people, names, avatars };
  }, [people, userId, ownName, ownAvatar]);
}

async function readPeople({ id, owner_id, type }: Workspace): Promise<WorkspacePeople> {
  const [members, former] = await Promise.all([loadActiveMembers(id), type === 'team' ? loadFormerColleagues(id) : []]);
  const profiles = await fetchProfileNameRows([owner_id, ...members.map(({ member_id }) => member_id)], ['avatar_url']);
  return {
    members,
    names: new Map([...former, ...profiles].map(({ id, full_name }) => [id, full_name ?? ''])),
    avatars: new Map(profiles.map(({ id, avatar_url }) => [id, (avatar_url as string | null) || null])),
  };
}
