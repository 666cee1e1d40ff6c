import { supabase } from '../backend/client.ts';
import type { Workspace } from './workspaceContext.ts';

const COLUMNS =
  'id, owner_id, type, purpose, name, avatar_url, description, ai_private, currency, join_code, created_at, updated_at';

/** Columns that older backends lack: each read leaves out what the latest error complains of. */
const OLDER_COLUMNS: readonly [RegExp, string][] = [
  [/purpose/i, COLUMNS.replace('purpose, ', '')],
  [/join_code/i, COLUMNS.replace('purpose, ', '').replace('join_code, ', '')],
  [/currency/i, COLUMNS.replace('purpose, ', '').replace('currency, join_code, ', '')],
  [/description|avatar_url/i, 'id, owner_id, type, name, ai_private, created_at, updated_at'],
];

/**
 * The spaces that a person owns or belongs to, the personal one first. Fails as a whole: a list without the shared
 * spaces would pass for the true one and replace the copy on the device.
 */
export async function loadWorkspaces(userId: string): Promise<Workspace[]> {
  const [memberships, rows] = await Promise.all([
    supabase.from('team_members').select('workspace_id, status').eq('member_id', userId),
    readWorkspaces(),
  ]);
  if (memberships.error) throw memberships.error;
  const joined = new Set(
    memberships.data.filter((member) => member.status === 'active').map((member) => member.workspace_id),
  );
  const own = rows.filter((workspace) => workspace.owner_id === userId || joined.has(workspace.id));
  return [...new Map(own.map((workspace) => [workspace.id, workspace])).values()];
}

async function readWorkspaces(): Promise<Workspace[]> {
  const read = (columns: string) =>
    supabase
      .from('workspaces')
      .select(columns)
      .order('type', { ascending: true })
      .overrideTypes<Workspace[], { merge: false }>();
  let answer = await read(COLUMNS);
  for (const [complaint, columns] of OLDER_COLUMNS) {
    if (complaint.test(answer.error?.message ?? '')) answer = await read(columns);
  }
  if (answer.error) throw answer.error;
  return answer.data;
}
