import { useEffect, useState } from 'react';
import { useAuth } from '../auth/authContext.ts';
import { getSnapshot, putSnapshot, snapshotKey } from '../offline/snapshots.ts';
import { fetchProfileNameRows } from '../people/profileRows.ts';
import { loadActiveMembers, type TeamMember } from './members.ts';
import type { Workspace } from './workspaceContext.ts';

export interface WorkspacePeople {
  /** Active members, the newest first; the owner is none of them. */
  members: readonly TeamMember[];
  /** Whole names and pictures of the owner and the members, by their ids. */
  names: ReadonlyMap<string, string>;
  avatars: ReadonlyMap<string, string | null>;
}

const NOBODY: WorkspacePeople = { members: [], names: new Map(), avatars: new Map() };

/** The people of a space, also without a network; the signed-in one as he has just named himself. */
export function useWorkspacePeople(workspace: Workspace | null): WorkspacePeople {
  const { user, profile } = useAuth();
  const [known, setKnown] = useState<{ workspaceId: string; people: WorkspacePeople } | null>(null);
  const { id: workspaceId, owner_id: ownerId } = workspace ?? {};
  const userId = user?.id;
  const ownName = profile?.full_name;
  const ownAvatar = profile?.avatar_url;

  useEffect(() => {
    if (!workspaceId || !userId) return;
    let isWanted = true;
    let isFresh = false;
    const show = (people: WorkspacePeople) => {
      if (!isWanted) return;
      const names = new Map(people.names);
      const avatars = new Map(people.avatars);
      if (ownName) names.set(userId, ownName);
      if (ownAvatar) avatars.set(userId, ownAvatar);
      setKnown({ workspaceId, people: { ...people, names, avatars } });
    };

    const key = snapshotKey(['people', workspaceId]);
    void getSnapshot<WorkspacePeople>(key).then((stored) => stored && !isFresh && show(stored.data));
    void readPeople(workspaceId, ownerId).then((people) => {
      // Nothing of a space is stored after its person has left the device.
      if (!people || !isWanted) return;
      isFresh = true;
      show(people);
      void putSnapshot(key, people);
    });
    return () => {
      isWanted = false;
    };
  }, [workspaceId, ownerId, userId, ownName, ownAvatar]);

  return known && known.workspaceId === workspaceId ? known.people : NOBODY;
}

/** Null when the backend gave no answer: nobody is forgotten for that. */
async function readPeople(workspaceId: string, ownerId: string | undefined): Promise<WorkspacePeople | null> {
  try {
    const members = await loadActiveMembers(workspaceId);
    const profiles = await fetchProfileNameRows(
      [ownerId, ...members.map(({ member_id }) => member_id)],
      ['avatar_url'],
    );
    return {
      members,
      names: new Map(profiles.map(({ id, full_name }) => [id, full_name ?? ''])),
      avatars: new Map(profiles.map(({ id, avatar_url }) => [id, (avatar_url as string | null) || null])),
    };
  } catch {
    return null;
  }
}
