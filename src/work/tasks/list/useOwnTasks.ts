import { useCallback, useEffect, useState } from 'react';
import { dedupeById } from '../../../core/records/dedupeById.ts';
import { isHeldTask } from '../../../core/tasks/heldTask.ts';
import type { Task } from '../../../core/tasks/taskTypes.ts';
import { mergeWithWorkOverlay, WORK_OVERLAY_EVENT } from '../../../core/tasks/workItems/overlay.ts';
import { useWorkspace } from '../../../core/workspace/workspaceContext.ts';

interface OverlayChange {
  kind: string;
  workspaceId: string;
  row?: Task;
}

/** The tasks written on this device that the server has not confirmed yet. */
export function useOwnTasks(workspaceId: string | null) {
  const { personalWorkspaceId } = useWorkspace();
  const [ownTasks, setOwnTasks] = useState<readonly Task[]>([]);

  const readOwnTasks = useCallback(async () => {
    const rows = await mergeWithWorkOverlay<Task>('tasks', workspaceId, []);
    setOwnTasks((shown) => (shown.length === 0 && rows.length === 0 ? shown : rows));
  }, [workspaceId]);

  useEffect(() => {
    const follow = (event: Event) => {
      const { kind, workspaceId: changed, row } = (event as CustomEvent<OverlayChange>).detail;
      if (kind !== 'tasks') return;
      // An edit held back for its team stands in the personal space until it is confirmed.
      const isHeldHere = row && isHeldTask(row) && changed === personalWorkspaceId;
      if (row && (changed === workspaceId || isHeldHere)) setOwnTasks((shown) => dedupeById([row, ...shown]));
      else if (changed === workspaceId) void readOwnTasks();
    };
    window.addEventListener(WORK_OVERLAY_EVENT, follow);
    return () => window.removeEventListener(WORK_OVERLAY_EVENT, follow);
  }, [workspaceId, personalWorkspaceId, readOwnTasks]);

  return { ownTasks, readOwnTasks };
}
