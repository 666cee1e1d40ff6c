import { useCallback, useEffect, useRef, useState } from 'react';
import { describeError } from '../../../core/errors/describeError.ts';
import { tx } from '../../../core/i18n/translate.ts';
import { useLiveRefresh } from '../../../core/live/useLiveRefresh.ts';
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

  const newestCheck = useRef(0);
  const check = useCallback(async () => {
    const number = ++newestCheck.current;
    const found = await hasCompletedWorkAct(workspaceId, id).catch(() => null);
    if (number !== newestCheck.current) return;
    setState(found === null ? 'error' : found ? 'ready' : 'missing');
  }, [id, workspaceId]);
  useEffect(() => {
    setState('loading');
    void check();
    return () => {
      newestCheck.current++;
    };
  }, [check]);
  // A card that is open while its task is closed is a moment ahead of the act.
  useLiveRefresh({
    enabled: state !== 'ready',
    channelName: `task-act-${id}`,
    tables: [{ table: 'documents', filter: `workspace_id=eq.${workspaceId}` }],
    onRefresh: check,
  });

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
