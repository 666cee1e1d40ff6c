import { useAuth } from '../../../core/auth/authContext.ts';
import { useLoader } from '../../../core/live/useLoader.ts';
import { answerAssignment } from '../../../core/tasks/assignees/answerAssignment.ts';
import { loadInvitedTasks } from '../../../core/tasks/assignees/invitations.ts';
import type { Task } from '../../../core/tasks/taskTypes.ts';

/** The tasks that wait for the person's answer. They stand among the notices too, so a failed read says nothing. */
export function useInvitedTasks(workspaceId: string | null, active: boolean, most: number) {
  const userId = useAuth().user?.id;
  const {
    data: tasks = [],
    reload,
    change,
  } = useLoader({
    key: workspaceId && userId ? `invited-${workspaceId}-${userId}` : null,
    read: () => loadInvitedTasks(String(workspaceId), String(userId), most),
    active,
  });

  /** Gives the server's refusal, if any. */
  const respond = async (task: Task, accept: boolean) => {
    try {
      await answerAssignment(task.id, accept);
      change((shown = []) => shown.filter(({ id }) => id !== task.id));
      // More may wait than are shown.
      void reload();
      return null;
    } catch (refusal) {
      return refusal;
    }
  };
  return { tasks, reload, respond };
}
