import { useEffect, useState } from 'react';
import { useAuth } from '../auth/authContext.ts';
import { supabase } from '../backend/client.ts';
import { getSnapshot, putSnapshot, snapshotKey } from '../offline/snapshots.ts';
import { useWorkspace } from './workspaceContext.ts';

interface TeamEditPermission {
  edit: boolean;
  active: boolean;
}

/**
 * Whether the signed-in person may change the records of the current space; with kind "ops", whether he may do what
 * every active member may, such as recording movements. The backend holds the same rights.
 */
export function useTeamEditPermission({ kind }: { kind?: 'ops' } = {}): boolean {
  const userId = useAuth().user?.id ?? null;
  const { currentWorkspace } = useWorkspace();
  const isMember = userId !== null && currentWorkspace?.type === 'team' && currentWorkspace.owner_id !== userId;
  const key = isMember ? snapshotKey(['team-acl', currentWorkspace.id, userId]) : null;
  const workspaceId = currentWorkspace?.id;
  const [answer, setAnswer] = useState<{ key: string; permission: TeamEditPermission } | null>(null);

  useEffect(() => {
    if (!key || !userId || !workspaceId) return;
    let wanted = true;
    let isKnown = false;
    const show = (permission: TeamEditPermission) => wanted && setAnswer({ key, permission });

    void getSnapshot<TeamEditPermission>(key).then((stored) => stored && !isKnown && show(stored.data));
    void readPermission(userId, workspaceId).then((permission) => {
      if (!permission || !wanted) return;
      isKnown = true;
      show(permission);
      void putSnapshot(key, permission);
    });
    return () => {
      wanted = false;
    };
  }, [key, userId, workspaceId]);

  if (!key) return true;
  if (answer?.key !== key) return false;
  return kind === 'ops' ? answer.permission.active : answer.permission.edit;
}

/** Null when the backend gave no answer: that takes no right away. */
async function readPermission(userId: string, workspaceId: string): Promise<TeamEditPermission | null> {
  const { data, error } = await supabase
    .from('team_members')
    .select('can_edit')
    .eq('workspace_id', workspaceId)
    .eq('member_id', userId)
    .eq('status', 'active')
    .maybeSingle();
  return error ? null : { edit: data?.can_edit === true, active: data !== null };
}
