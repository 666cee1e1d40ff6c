import { useAuth } from '../../../core/auth/authContext.ts';
import { useInvitedTasks } from './useInvitedTasks.ts';

/** The next task that waits for the signed-in person's answer. */
export function usePendingTaskInvite(workspaceId: string | null, active: boolean) {
  const { profile } = useAuth();
  const { tasks, reload, respond } = useInvitedTasks(workspaceId, active, 1);
  const task = tasks.at(0) ?? null;
  return { task, profile, reload, respond: async (accept: boolean) => task && respond(task, accept) };
}
