import { useMemo } from 'react';
import { useAuth } from '../auth/authContext.ts';
import { useLoader } from '../live/useLoader.ts';
import { snapshotKey } from '../offline/snapshots.ts';
import { type Face, faceOf } from '../people/names.ts';
import { fetchProfileNameRows } from '../people/profileRows.ts';
import { loadActiveMembers, loadFormerColleagues, type TeamMember } from './members.ts';
import type { Workspace } from './workspaceContext.ts';

export interface WorkspacePeople {
  /** Active members, the newest first; the owner is none of them. */
  members: readonly TeamMember[];
  /** Whole names of the owner, the members and those who left results behind, by their ids. */
  names: ReadonlyMap<string, string>;
  faces: ReadonlyMap<string, Face>;
}

const NOBODY: WorkspacePeople = { members: [], names: new Map(), faces: new Map() };

/** The people of a space, also without a network; the signed-in one with the newest name and picture. */
export function useWorkspacePeople(workspace: Workspace | null): WorkspacePeople {
  const { user, profile } = useAuth();
  const userId = user?.id;
  const { data: people } = useLoader({
    key: workspace && userId ? snapshotKey(['people', workspace.id]) : null,
    read: () => readPeople(workspace as Workspace),
    copy: true,
    tables: workspace?.type === 'team' ? [{ table: 'team_members', filter: `workspace_id=eq.${workspace.id}` }] : [],
  });

  return useMemo(() => {
    if (!people || !userId) return NOBODY;
    const names = new Map(people.names);
    // A copy that an earlier version left on the device has no faces.
    const faces = new Map(people.faces ?? [...names].map(([id, name]) => [id, { name, url: null }]));
    if (profile?.full_name) names.set(userId, profile.full_name);
    if (profile) faces.set(userId, faceOf(profile));
    return { ...people, names, faces };
  }, [people, userId, profile]);
}

async function readPeople({ id, owner_id, type }: Workspace): Promise<WorkspacePeople> {
  const [members, former] = await Promise.all([loadActiveMembers(id), type === 'team' ? loadFormerColleagues(id) : []]);
  const profiles = await fetchProfileNameRows([owner_id, ...members.map(({ member_id }) => member_id)], ['avatar_url']);
  return {
    members,
    names: new Map([...former, ...profiles].map(({ id, full_name }) => [id, full_name ?? ''])),
    faces: new Map([...former, ...profiles].map((person) => [person.id, faceOf(person)])),
  };
}
