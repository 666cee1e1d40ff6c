import { useState } from 'react';
import { useAuth } from '../../../core/auth/authContext.ts';
import { describeError } from '../../../core/errors/describeError.ts';
import { tx } from '../../../core/i18n/translate.ts';
import { cardDraftKey, readCardDraft, useCardDraft } from '../../../core/records/cardDraft.ts';
import { firstRouteError } from '../../../core/tasks/materials/materialRows.ts';
import type { CreatedRecord } from '../../../core/tasks/workItems/workRecords.ts';
import { useReentryLock } from '../../../ui/controls/useReentryLock.ts';
import { hapticSuccess } from '../../../ui/motion/haptics.ts';
import { useToast } from '../../../ui/toast/useToast.ts';
import { checkTaskForm } from '../drawer/checkTaskForm.ts';
import { createTask } from './createTask.ts';
import type { NewTaskDialogProps } from './newTaskDialogProps.ts';
import { EMPTY_TASK, isWorthKeeping, type NewTaskForm } from './newTaskForm.ts';

/** The form of a new task. What is typed survives a reload, and whatever keeps it from being created. */
export function useNewTask(props: NewTaskDialogProps, assets: readonly { id: string }[]) {
  const { workspaceId, tasks, peopleOptions, canAssign, onCreated, onClose } = props;
  const userId = useAuth().user?.id ?? '';
  const toast = useToast();
  const lock = useReentryLock();
  const [isCreating, setIsCreating] = useState(false);
  const draftKey = cardDraftKey(userId, workspaceId ?? '', 'task', 'new');
  const [restored, setRestored] = useState(() => readCardDraft<NewTaskForm>(draftKey));
  const [form, setForm] = useState<NewTaskForm>({ ...EMPTY_TASK, ...restored });
  const discardDraft = useCardDraft(draftKey, form, isWorthKeeping(form));

  const finish = () => {
    discardDraft();
    setForm(EMPTY_TASK);
    setRestored(undefined);
    onClose();
  };
  const close = () => {
    if (!isCreating) onClose();
  };

  const create = async () => {
    if (!form.title.trim()) return;
    if (!workspaceId) {
      return toast.error(tx('Нет пространства'), tx('Откройте личное пространство и повторите.'));
    }
    const fault = checkTaskForm('new', form, { workspaceId, tasks, assets, peopleOptions, canAssign });
    if (fault) return toast.error(tx('Не удалось создать задачу'), tx(fault));
    const question = firstRouteError(form.resLines);
    if (question) return toast.error(tx('Уточните маршрут ресурса'), question);

    if (!lock.tryLock()) return;
    setIsCreating(true);
    try {
      const created = await createTask(workspaceId, form);
      hapticSuccess();
      tellCreated(created);
      finish();
      onCreated();
    } catch (failure) {
      toast.error(tx('Не удалось создать задачу'), describeError(failure));
    } finally {
      setIsCreating(false);
      lock.unlock();
    }
  };

  const tellCreated = ({ offline, queued, syncError }: CreatedRecord) => {
    if (queued) {
      const saved = tx('Карточка и исполнители сохранены на устройстве. Отправим при восстановлении связи.');
      return toast.warning(tx('Задача в очереди отправки'), syncError ? describeError(syncError) : saved);
    }
    toast.success(tx(offline ? 'Нет сети — в черновик' : 'Задача создана'), form.title.trim(), undefined, 'create');
  };

  return {
    form,
    change: (fields: Partial<NewTaskForm>) => setForm((present) => ({ ...present, ...fields })),
    restored,
    isCreating,
    create,
    close,
    discard: finish,
  };
}
