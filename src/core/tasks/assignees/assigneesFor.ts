/*
 * Adapts the loaded people of a space to the rows that the candidate builder expects.
 */
import type { WorkspacePeople } from '../../workspace/useWorkspacePeople.ts';
import type { Workspace } from '../../workspace/workspaceContext.ts';
import { type AssigneeCandidate, buildAssigneeCandidates } from './assigneeMatching.ts';

/** To whom tasks of a space can be given. */
export function assigneesFor(
  workspace: Partial<Pick<Workspace, 'owner_id' | 'type'>> | null,
  { members, names }: Pick<WorkspacePeople, 'members' | 'names'>,
): AssigneeCandidate[] {
  const rows = members.map((member) => ({ ...member, user_id: member.member_id }));
  // Without a workspace there is no type either, so the list of candidates is empty.
  return buildAssigneeCandidates(workspace?.owner_id, rows, names, workspace?.type);
}
