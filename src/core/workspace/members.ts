import { supabase } from '../backend/client.ts';
import type { WorkSection } from './visibleTabs.ts';

/** A person's place in a shared space. The owner has no row. */
export interface TeamMember {
  id: string;
  workspace_id: string;
  team_owner_id: string;
  /** Older invitations name nobody: they are shown by code or e-mail. */
  member_id: string | null;
  /** Invited, member, or asking to join. */
  status: 'pending' | 'active' | 'applied';
  can_edit: boolean;
  /** Null: every section; an empty list: none granted yet. */
  visible_tabs: string[] | null;
  /** The work area, free text. */
  uchastok: string | null;
  invite_code: string | null;
  invited_email?: string | null;
  joined_at: string;
}

/** The sections that an owner grants, in the order in which they are shown. */
export const MEMBER_SECTIONS: readonly { id: WorkSection; label: string }[] = [
  { id: 'tasks', label: 'Задачи' },
  { id: 'resources', label: 'Материалы' },
  { id: 'documents', label: 'Документы' },
  { id: 'analytics', label: 'Отчётность' },
];

/** Sections of earlier versions: never shown, and dropped from every list that is stored. */
export const HIDDEN_MEMBER_SECTIONS: readonly string[] = ['memory', 'problems'];

/** The active members of a space, the newest first. */
export async function loadActiveMembers(workspaceId: string): Promise<TeamMember[]> {
  const { data, error } = await supabase
    .from('team_members')
    .select('*')
    .eq('workspace_id', workspaceId)
    .eq('status', 'active')
    .order('joined_at', { ascending: false })
    .order('id')
    .overrideTypes<TeamMember[], { merge: false }>();
  if (error) throw error;
  return data;
}

/** Names of people who have left a space in which results of theirs stand. */
export async function loadFormerColleagues(workspaceId: string): Promise<{ id: string; full_name: string | null }[]> {
  const { data, error } = await supabase.rpc('former_colleagues', { p_workspace_id: workspaceId });
  if (error) throw error;
  return data;
}
