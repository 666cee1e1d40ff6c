import { supabase } from '../backend/client.ts';

export interface MemberNotice {
  workspaceId: string | null | undefined;
  type: 'task' | 'comment';
  /** In Russian: each reader's inbox translates it. */
  title: string;
  body: string;
  entityType?: string;
  entityId?: string | null;
}

/** Tells the members of a space; the work that calls it stands whether or not they hear of it. */
export async function notifyWorkspaceMembers(notice: MemberNotice): Promise<void> {
  if (!notice.workspaceId) return;
  const { error } = await supabase.rpc('notify_workspace_members', {
    p_workspace_id: notice.workspaceId,
    p_type: notice.type,
    p_title: notice.title,
    p_body: notice.body,
    p_entity_type: notice.entityType ?? '',
    p_entity_id: notice.entityId ?? null,
  });
  if (error) console.error('notify_workspace_members', error);
}
