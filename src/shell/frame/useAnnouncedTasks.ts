import { useEffect } from 'react';
import { onWindowEvent } from '../../core/events/windowEvents.ts';
import { debounce } from '../../core/live/debounce.ts';
import { loadVisibleTabs } from '../../core/workspace/visibleTabs.ts';

/** Somebody who hands out the day's work makes one task after another. */
const PAUSE_MS = 1000;

/**
 * What the bell or the assistant tells of is on the device, with the screen that shows it, before anybody opens the list
 * of tasks: by then the network may be gone.
 */
export function useAnnouncedTasks(userId: string): void {
  useEffect(() => {
    /** By space, the time of its newest notice. */
    const announced = new Map<string, string>();
    const takenIn = new Map<string, string>();

    const takeIn = debounce(async () => {
      for (const [workspaceId, createdAt] of announced) {
        if (createdAt <= (takenIn.get(workspaceId) ?? '')) continue;
        try {
          const [{ takeInTasks }] = await Promise.all([
            import('../../work/tasks/list/takeInTasks.ts'),
            import('../../work/area/WorkView.tsx'),
            import('../../work/tasks/list/TasksTab.tsx'),
          ]);
          // Without the member's rights a space that was not opened yet would show nothing.
          await Promise.all([takeInTasks(workspaceId), loadVisibleTabs(userId, workspaceId)]);
          takenIn.set(workspaceId, createdAt);
        } catch {
          // The next reading of the inbox tells of it again.
        }
      }
    }, PAUSE_MS);

    const stop = onWindowEvent('doroz-task-notice', ({ workspaceId, createdAt }) => {
      if (createdAt <= (takenIn.get(workspaceId) ?? '')) return;
      if (createdAt > (announced.get(workspaceId) ?? '')) announced.set(workspaceId, createdAt);
      takeIn();
    });
    return () => {
      stop();
      takeIn.cancel();
    };
  }, [userId]);
}
