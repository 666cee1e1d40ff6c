import { useEffect, useState } from 'react';
import { describeError } from '../../../core/errors/describeError.ts';
import { tx } from '../../../core/i18n/translate.ts';
import type { Task } from '../../../core/tasks/taskTypes.ts';
import { useReentryLock } from '../../../ui/controls/useReentryLock.ts';
import { useToast } from '../../../ui/toast/useToast.ts';
import { hasCompletedWorkAct, saveCompletedWorkAct } from './saveCompletedWorkAct.ts';

type ActState = 'loading' | 'ready' | 'missing' | 'error';

/** Whether a task's act is in the documents, and the way to put it there. */
export function useCompletedWorkAct(task: Pick<Task, 'id' | 'workspace_id'>) {
  const { id, workspace_id: workspaceId } = task;
  const [state, setState] = useState<ActState>('loading');
  const [isCreating, setIsCreating] = useState(false);
  const lock = useReentryLock();
  const toast = useToast();

  useEffect(() => {
    let isCurrent = true;
    const show = (next: ActState) => isCurrent && setState(next);
    setState('loading');
    hasCompletedWorkAct(workspaceId, id).then(
      (exists) => show(exists ? 'ready' : 'missing'),
      () => show('error'),
    );
    return () => {
      isCurrent = false;
    };
  }, [id, workspaceId]);

  const create = async () => {
    if (!lock.tryLock()) return;
    setIsCreating(true);
    try {
      await saveCompletedWorkAct({ workspaceId, task });
      setState('ready');
      toast.success(tx('Акт в Документах.'));
    } catch (error) {
      toast.error(tx('Акт не создан'), describeError(error));
    } finally {
      setIsCreating(false);
      lock.unlock();
    }
  };
  return { state, isCreating, create };
}
