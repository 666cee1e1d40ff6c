import { supabase } from '../backend/client.ts';
import { tx } from '../i18n/translate.ts';
import { readCode } from '../people/codes.ts';
import { HIDDEN_MEMBER_SECTIONS, type TeamMember } from './members.ts';

/**
 * Who belongs to a shared space, and with which rights. Each operation fails with the backend's error, whose message
 * the screens word; whoever changes memberships of the signed-in person refreshes the list of spaces afterwards.
 */
export async function inviteTeamMember(inviteCode: string, workspaceId: string | null): Promise<void> {
  await call('invite_team_member', { p_invite_code: readCode(inviteCode), p_workspace_id: workspaceId });
}

/** Takes the invitation's id or that of its space, as notices carry either; gives the id of the space. */
export function acceptTeamInvite(inviteId: string): Promise<string> {
  return call('accept_team_invite', { p_invite_id: inviteId });
}

export async function rejectTeamInvite(inviteId: string): Promise<void> {
  await call('reject_team_invite', { p_invite_id: inviteId });
}

export async function applyToTeam(joinCode: string): Promise<void> {
  await call('apply_to_team', { p_join_code: readCode(joinCode) });
}

export async function decideTeamApplication(rowId: string, accept: boolean): Promise<void> {
  await call('decide_team_application', { p_row_id: rowId, p_accept: accept });
}

export async function leaveTeam(rowId: string): Promise<void> {
  const { data, error } = await supabase.from('team_members').delete().eq('id', rowId).select('id');
  if (error) throw error;
  requireRow(data);
}

/** Which of these spaces the person has left of their own accord, on whatever device. */
export async function findLeftSpaces(workspaceIds: readonly string[]): Promise<ReadonlySet<string>> {
  const { data, error } = await supabase
    .from('ended_memberships')
    .select('workspace_id')
    .in('workspace_id', workspaceIds)
    .eq('by_member', true);
  if (error) throw error;
  return new Set(data.map((ended) => ended.workspace_id));
}

export async function removeTeamMember(rowId: string): Promise<void> {
  const { error } = await supabase.rpc('remove_team_member', { p_row_id: rowId });
  if (!error) return;
  const { data } = await supabase.from('team_members').delete().eq('id', rowId).select('id');
  if (!data?.length) throw error;
}

export async function updateTeamMember(
  rowId: string,
  change: Partial<Pick<TeamMember, 'can_edit' | 'uchastok'>>,
): Promise<void> {
  const { data, error } = await supabase.from('team_members').update(change).eq('id', rowId).select('id');
  if (error) throw error;
  requireRow(data);
}

/** Gives the list as stored. All four sections stay a list: no list would also open what is added later. */
export async function setMemberVisibleTabs(rowId: string, tabs: readonly string[]): Promise<string[]> {
  const shown = tabs.filter((tab) => !HIDDEN_MEMBER_SECTIONS.includes(tab));
  const stored = await call('set_team_member_visible_tabs', { p_team_member_id: rowId, p_tabs: shown });
  return Array.isArray(stored) ? stored.map(String) : shown;
}

async function call(procedure: string, values: Record<string, unknown>) {
  const { data, error } = await supabase.rpc(procedure, values);
  if (error) throw error;
  return data;
}

/** The backend answers a change that nobody may make with success and no row. */
function requireRow(rows: unknown[]): void {
  if (rows.length === 0) throw new Error(tx('Изменение не сохранилось: запись уже удалена или вам недоступна.'));
}
