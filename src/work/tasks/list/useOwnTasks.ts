import { useCallback, useState } from 'react';
import { useWindowEvents } from '../../../core/events/useWindowEvents.ts';
import { dedupeById } from '../../../core/records/dedupeById.ts';
import { isHeldTask } from '../../../core/tasks/heldTask.ts';
import type { Task } from '../../../core/tasks/taskTypes.ts';
import { mergeWithWorkOverlay, WORK_OVERLAY_EVENT } from '../../../core/tasks/workItems/overlay.ts';
import { useWorkspace } from '../../../core/workspace/workspaceContext.ts';

/** The tasks written on this device that the server has not confirmed yet. */
export function useOwnTasks(workspaceId: string | null) {
  const { personalWorkspaceId } = useWorkspace();
  const [ownTasks, setOwnTasks] = useState<readonly Task[]>([]);

  const readOwnTasks = useCallback(async () => {
    const rows = await mergeWithWorkOverlay<Task>('tasks', workspaceId, []);
    setOwnTasks((shown) => (shown.length === 0 && rows.length === 0 ? shown : rows));
  }, [workspaceId]);

  useWindowEvents({
    [WORK_OVERLAY_EVENT]({ kind, workspaceId: changed, ...change }) {
      if (kind !== 'tasks') return;
      const row = change.row as Task | undefined;
      // An edit held back for its team stands in the personal space until it is confirmed.
      const isHeldHere = row && isHeldTask(row) && changed === personalWorkspaceId;
      if (row && (changed === workspaceId || isHeldHere)) setOwnTasks((shown) => dedupeById([row, ...shown]));
      else if (changed === workspaceId) void readOwnTasks();
    },
  });

  return { ownTasks, readOwnTasks };
}
