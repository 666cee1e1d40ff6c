/*
 * Collects the names a new debt may be opened for, from workspace members, task assignees and
 * existing debts, and passes the tasks on as well. Members and tasks load separately, so names
 * from the debts are there at once and the list grows as each answer comes.
 */
import { useMemo } from 'react';
import { supabase } from '../../../core/backend/client.ts';
import { useLoader } from '../../../core/live/useLoader.ts';
import { personDisplayName } from '../../../core/people/names.ts';
import { fetchProfileNameRows } from '../../../core/people/profileRows.ts';
import { compareItemNames } from '../../../core/warehouse/stockItems.ts';
import type { Asset } from '../../../core/warehouse/warehouseTypes.ts';
import { loadActiveMembers } from '../../../core/workspace/members.ts';

/** The people and tasks that a new debt may name. Whatever can't be read is simply not offered. */
export function useDebtChoices(workspaceId: string, debts: readonly Asset[]) {
  const { data: members } = useLoader({ key: workspaceId, read: () => readMemberNames(workspaceId) });
  const { data: tasks } = useLoader({ key: workspaceId, read: () => readTasks(workspaceId) });
  const recipients = useMemo(() => {
    const assignees = (tasks ?? []).map((task) => task.assignee_name ?? '');
    const names = [...(members ?? []), ...assignees, ...debts.map((debt) => debt.name)];
    // Blank names are dropped and the rest trimmed before the set removes repeats. Spellings that
    // differ in case remain separate entries.
    return [...new Set(names.flatMap((name) => name.trim() || []))].sort(compareItemNames);
  }, [members, tasks, debts]);
  return { recipients, tasks: tasks ?? [] };
}

async function readMemberNames(workspaceId: string): Promise<string[]> {
  const members = await loadActiveMembers(workspaceId);
  const profiles = await fetchProfileNameRows(members.map(({ member_id }) => member_id));
  // A profile that yields an empty name is harmless, since recipients leaves out blanks.
  return profiles.map((profile) => personDisplayName(profile, ''));
}

/** The newest, as many as one answer holds. */
async function readTasks(workspaceId: string): Promise<{ id: string; title: string; assignee_name: string | null }[]> {
  const { data, error } = await supabase
    .from('tasks')
    .select('id,title,assignee_name')
    .match({ workspace_id: workspaceId, is_archived: false })
    .order('created_at', { ascending: false });
  // Supabase returns a failed query as a value, so it is thrown here for the loader to notice.
  if (error) throw new Error(error.message);
  return data;
}
