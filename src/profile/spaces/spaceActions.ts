import { supabase } from '../../core/backend/client.ts';
import { currentTime } from '../../core/time/currentTime.ts';
import type { SpacePurpose } from './spacePurposes.ts';

/** What an owner does to a space itself; its people are in `core/workspace/membership.ts`. Each fails with the backend's error. */
export const configureSharedSpace = (purpose: SpacePurpose, name: string) =>
  done(supabase.rpc('configure_shared_workspace', { p_purpose: purpose, p_name: name }));

export const saveSpaceName = (workspaceId: string, name: string) =>
  done(
    supabase
      .from('workspaces')
      .update({ name, updated_at: currentTime().toISOString() })
      .eq('id', workspaceId)
      .select('id')
      .single(),
  );

export const saveSpaceDescription = (workspaceId: string, text: string) =>
  done(supabase.rpc('set_workspace_description', { p_workspace_id: workspaceId, p_description: text }));

export const rotateSpaceJoinCode = (workspaceId: string) =>
  done(supabase.rpc('rotate_team_join_code', { p_workspace_id: workspaceId }));

/** Without a member it is done for everybody. */
export const rotateSpaceChatKeys = (workspaceId: string, memberId: string | null) =>
  done(supabase.rpc('rotate_team_chat_keys', { p_workspace_id: workspaceId, p_member_id: memberId }));

async function done(request: PromiseLike<{ error: unknown }>): Promise<void> {
  const { error } = await request;
  if (error) throw error;
}
