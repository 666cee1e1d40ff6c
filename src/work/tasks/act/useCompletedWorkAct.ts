import { tx } from '../../../core/i18n/translate.ts';
import { useLoader } from '../../../core/live/useLoader.ts';
import type { Task } from '../../../core/tasks/taskTypes.ts';
import { useAction } from '../../../ui/controls/useAction.ts';
import { useToast } from '../../../ui/toast/useToast.ts';
import { hasCompletedWorkAct, saveCompletedWorkAct } from './saveCompletedWorkAct.ts';

type ActState = 'loading' | 'ready' | 'missing' | 'error';

/** Whether a task's act is in the documents, and the way to put it there. */
export function useCompletedWorkAct(task: Pick<Task, 'id' | 'workspace_id'>) {
  const { id, workspace_id: workspaceId } = task;
  const toast = useToast();
  const { isBusy: isCreating, run } = useAction();
  const act = useLoader({
    key: `task-act-${id}`,
    read: async (isThere?: boolean) => isThere || hasCompletedWorkAct(workspaceId, id),
    // A card that is open while its task is closed is a moment ahead of the act.
    tables: [{ table: 'documents', filter: `workspace_id=eq.${workspaceId}` }],
  });

  const create = () =>
    run(tx('Акт не создан'), async () => {
      await saveCompletedWorkAct({ workspaceId, task });
      act.change(() => true);
      toast.success(tx('Акт в Документах.'));
    });
  const state: ActState = act.data ? 'ready' : act.isLoading ? 'loading' : act.trouble ? 'error' : 'missing';
  return { state, isCreating, create };
}
