import { useCallback, useEffect, useState } from 'react';
import { useAuth } from '../../../core/auth/authContext.ts';
import { respondToAssignment } from '../../../core/tasks/assignees/assigneeProcedures.ts';
import { loadInvitedTasks } from '../../../core/tasks/assignees/invitations.ts';
import type { Task } from '../../../core/tasks/taskTypes.ts';

/** The next task that waits for the signed-in person's answer. */
export function usePendingTaskInvite(workspaceId: string | null, active: boolean) {
  const { user, profile } = useAuth();
  const userId = user?.id;
  const [task, setTask] = useState<Task | null>(null);

  const reload = useCallback(async () => {
    const [next] = workspaceId && userId ? await loadInvitedTasks(workspaceId, userId, 1).catch(() => []) : [];
    setTask(next ?? null);
  }, [workspaceId, userId]);

  useEffect(() => {
    if (active) void reload();
  }, [active, reload]);

  return {
    task,
    profile,
    reload,
    async respond(accept: boolean) {
      if (!task) return null;
      const { error } = await respondToAssignment('task', task.id, accept);
      if (!error) setTask(null);
      return error;
    },
  };
}
