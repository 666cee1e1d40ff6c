import { supabase } from '../../../core/backend/client.ts';
import { withTabLock } from '../../../core/offline/tabLock.ts';

/** Makes up for acts that no device has made yet: the one that closed the task was put away too early. */
export const saveAwaitedActs = (): Promise<void> =>
  withTabLock('doroz-acts', async () => {
    const { data: tasks, error } = await supabase.rpc('tasks_awaiting_acts');
    if (error) throw error;
    if (tasks.length === 0) return;

    // Mostly there is none, and the start of the application does without their writer.
    const { saveCompletedWorkAct } = await import('./saveCompletedWorkAct.ts');
    for (const { id, workspace_id: workspaceId } of tasks) {
      // One that can't be made must not hold up the others.
      await saveCompletedWorkAct({ workspaceId, task: { id } }).catch((failure) => console.error('[act]', failure));
    }
  });
