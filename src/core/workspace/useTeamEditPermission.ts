import { useAuth } from '../auth/authContext.ts';
import { supabase } from '../backend/client.ts';
import { useLoader } from '../live/useLoader.ts';
import { snapshotKey } from '../offline/snapshots.ts';
import { useWorkspace } from './workspaceContext.ts';

interface TeamEditPermission {
  edit: boolean;
  active: boolean;
}

/**
 * Whether the signed-in person may change the records of the current space; with kind "ops", whether they may do what
 * every active member may, such as recording movements. The backend holds the same rights.
 */
export function useTeamEditPermission({ kind }: { kind?: 'ops' } = {}): boolean {
  const userId = useAuth().user?.id ?? null;
  const { currentWorkspace } = useWorkspace();
  const isMember = userId !== null && currentWorkspace?.type === 'team' && currentWorkspace.owner_id !== userId;
  const key = isMember ? snapshotKey(['team-acl', currentWorkspace.id, userId]) : null;
  const { data: permission } = useLoader({
    key,
    read: () => readPermission(String(userId), String(currentWorkspace?.id)),
    copy: true,
    tables: [{ table: 'team_members', filter: `member_id=eq.${userId}` }],
  });

  if (!key) return true;
  return Boolean(kind === 'ops' ? permission?.active : permission?.edit);
}

/** Throws when the backend gave no answer: that takes no right away. */
async function readPermission(userId: string, workspaceId: string): Promise<TeamEditPermission> {
  const { data, error } = await supabase
    .from('team_members')
    .select('can_edit')
    .eq('workspace_id', workspaceId)
    .eq('member_id', userId)
    .eq('status', 'active')
    .maybeSingle();
  if (error) throw new Error(error.message);
  return { edit: data?.can_edit === true, active: data !== null };
}
