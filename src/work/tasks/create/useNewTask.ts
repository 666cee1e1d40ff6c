/*
 * Keeps the form of a new task as a draft and carries it through checking, sending and reporting.
 * Each draft belongs to one user and one workspace. The id given to a send is stored in the draft,
 * so repeating an unchanged form asks for the same task again, while an edit drops the id. The
 * draft is cleared only after createTask has succeeded or when the user discards it.
 */
import { useAuth } from '../../../core/auth/authContext.ts';
import { describeError } from '../../../core/errors/describeError.ts';
import { tx } from '../../../core/i18n/translate.ts';
import { cardDraftKey } from '../../../core/records/cardDraft.ts';
import { newUuid } from '../../../core/records/ids.ts';
import { useCardForm } from '../../../core/records/useCardForm.ts';
import { firstRouteError } from '../../../core/tasks/materials/materialRows.ts';
import type { CreatedRecord } from '../../../core/tasks/workItems/workRecords.ts';
import { useAction } from '../../../ui/controls/useAction.ts';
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
  const { isBusy: isCreating, run } = useAction();
  const {
    form,
    change: changeForm,
    wasRestored,
    discard,
  } = useCardForm<NewTaskForm, NewTaskForm>({
    card: EMPTY_TASK,
    draftKey: cardDraftKey(userId, workspaceId ?? '', 'task', 'new'),
    formOf: (empty) => empty,
    isChanged: isWorthKeeping,
  });

  // Any edit forgets the id, since changed content is no longer the task that was sent. Callers
  // must use this and not changeForm, which leaves the id in place.
  const change = (fields: Partial<NewTaskForm>) => changeForm({ ...fields, id: undefined });

  const finish = () => {
    discard();
    onClose();
  };
  // Keeps the draft, unlike finish, and does nothing while a task is being created.
  const close = () => {
    if (!isCreating) onClose();
  };

  const create = async () => {
    if (!form.title.trim()) return;
    if (!workspaceId) {
      return toast.error(tx('Нет пространства'), tx('Откройте личное пространство и повторите.'));
    }
    // These checks come before run and before an id is given, so a refused form stays just as it
    // was typed.
    const fault = checkTaskForm('new', form, { workspaceId, tasks, assets, peopleOptions, canAssign });
    if (fault) return toast.error(tx('Не удалось создать задачу'), tx(fault));
    const question = firstRouteError(form.resLines);
    if (question) return toast.error(tx('Уточните маршрут ресурса'), question);

    await run(tx('Не удалось создать задачу'), async () => {
      // First send: no id, so A is made and stored. If the answer is lost, the next create finds A
      // and reuses it; after a title edit the id is undefined and B is made.
      const id = form.id ?? newUuid();
      // Stored before the request, or a page closed during it would lose the id. The form in this
      // closure is still the old one, which is why the id is also passed to createTask explicitly.
      changeForm({ id });
      const created = await createTask(workspaceId, { ...form, id });
      hapticSuccess();
      tellCreated(created);
      finish();
      onCreated();
    });
  };

  const tellCreated = ({ offline, queued, syncError }: CreatedRecord) => {
    // Tested before offline, so a queued task gets the warning even if both flags are set.
    if (queued) {
      const saved = tx('Карточка и исполнители сохранены на устройстве. Отправим при восстановлении связи.');
      return toast.warning(tx('Задача в очереди отправки'), syncError ? describeError(syncError) : saved);
    }
    toast.success(tx(offline ? 'Нет сети — в черновик' : 'Задача создана'), form.title.trim(), undefined, 'create');
  };

  return {
    form,
    change,
    restored: wasRestored ? form : undefined,
    isCreating,
    create,
    close,
    discard: finish,
  };
}
