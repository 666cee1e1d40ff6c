import { useState } from 'react';
import { supabase } from '../../../core/backend/client.ts';
import { tx } from '../../../core/i18n/translate.ts';
import { answerAssignment } from '../../../core/tasks/assignees/answerAssignment.ts';
import type { ChecklistItem, Task } from '../../../core/tasks/taskTypes.ts';
import { advanceCardStatus, retryTaskAssignee } from '../../../core/tasks/workItems/workflow.ts';
import { useAction } from '../../../ui/controls/useAction.ts';
import { hapticSuccess, hapticUndo } from '../../../ui/motion/haptics.ts';
import { useToast } from '../../../ui/toast/useToast.ts';
import type { TaskDrawerProps } from './taskDrawerProps.ts';

/** What people do on a task beside editing it: one thing at a time, but any number of ticks. */
export function useTaskAnswers(props: TaskDrawerProps, vudoAccepted: () => void) {
  const { task, onClose, onChanged, onUpdate, onHandshakeDone } = props;
  const toast = useToast();
  const { isBusy, busyKeys, run } = useAction();
  // Kept beside the task: until the server has the tick, every row that the list hands over is without it.
  const [sentTicks, setSentTicks] = useState<readonly ChecklistItem[]>([]);

  return {
    isBusy,
    /** Something else than a tick is being done. */
    isActing: busyKeys.has(''),
    run,
    /** A tick shows under the finger; a refused one goes again. */
    checklist: (task.checklist ?? []).map((item) => sentTicks.find(({ id }) => id === item.id) ?? item),

    accept: () =>
      run(tx('Не удалось принять'), async () => {
        await answerAssignment(task.id, true);
        hapticSuccess();
        toast.success(tx('Принято'));
        vudoAccepted();
        onHandshakeDone();
        onChanged();
      }),

    decline: () =>
      run(tx('Не удалось отказаться'), async () => {
        await answerAssignment(task.id, false);
        hapticUndo();
        toast.success(tx('Отказались'));
        onClose();
        onChanged();
      }),

    sendAgain: (userId: string) =>
      run(tx('Не удалось повторить запрос'), async () => {
        await retryTaskAssignee(task.id, userId);
        toast.success(tx('Запрос отправлен снова'));
        onChanged();
      }),

    /** A task that was put off, or that nobody managed, goes on. */
    reopen: () =>
      run(tx('Не удалось вернуть задачу в работу'), async () => {
        const status = await advanceCardStatus('task', task.id, 'host_reopen');
        if (status) onUpdate({ ...task, status: status as typeof task.status });
        onChanged();
      }),

    tick: (item: ChecklistItem, done: boolean) =>
      run(
        tx('Не удалось сохранить пункт'),
        async () => {
          const tick = { ...item, done };
          setSentTicks((sent) => [...sent, tick]);
          try {
            onUpdate(await setChecklistItem(task.id, item, done));
            onChanged();
          } finally {
            setSentTicks((sent) => sent.filter((one) => one !== tick));
          }
        },
        item.id,
      ),
  };
}

async function setChecklistItem(taskId: string, item: ChecklistItem, done: boolean): Promise<Task> {
  const step = { p_task_id: taskId, p_item_id: item.id, p_expected: item.done, p_done: done };
  const { data, error } = await supabase.rpc('set_task_checklist_item', step);
  if (error) throw error;
  if (!data?.id) throw new Error('Сервер не подтвердил пункт');
  return data as unknown as Task;
}
