/*
 * Gathers the signed-in person, the rights in the current space and its people into the values
 * that task views need. The inner objects are remembered, so they stay the same between renders
 * until their sources change.
 */
import { useMemo } from 'react';
import { useAuth } from '../../../core/auth/authContext.ts';
import { canAssignInWorkspace } from '../../../core/tasks/assignees/assigneeMatching.ts';
import { assigneesFor } from '../../../core/tasks/assignees/assigneesFor.ts';
import { useTeamEditPermission } from '../../../core/workspace/useTeamEditPermission.ts';
import { useWorkspacePeople } from '../../../core/workspace/useWorkspacePeople.ts';
import { useWorkspace } from '../../../core/workspace/workspaceContext.ts';

export type TaskPeople = ReturnType<typeof useTaskPeople>;

/** Who looks at the tasks, what they may do, and to whom tasks can be given. */
export function useTaskPeople() {
  // With nobody signed in the id is an empty string, so `viewer.userId` is always a string.
  const userId = useAuth().user?.id ?? '';
  const { currentWorkspace: workspace } = useWorkspace();
  const canEdit = useTeamEditPermission();
  const { members, names, faces } = useWorkspacePeople(workspace);
  const options = useMemo(
    () => assigneesFor(workspace, { members, names }).map((person) => ({ ...person, face: faces.get(person.id) })),
    [workspace, members, names, faces],
  );
  const viewer = useMemo(() => ({ userId, canEdit, names }), [userId, canEdit, names]);
  // This outer object is new on each render: effects and memos should depend on its fields, such
  // as `viewer` or `options`.
  return { viewer, avatars: faces, options, canAssign: canAssignInWorkspace(canEdit, workspace?.type) };
}
