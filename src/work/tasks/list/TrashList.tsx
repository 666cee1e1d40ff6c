/*
 * Loads the trashed tasks as a list of their own and narrows them with the same view as the main
 * list. With no rows, a pristine view gets the text for an empty trash, and a narrowed one gets a
 * way to reset it.
 */
import Trash2 from 'lucide-react/icons/trash-2';
import { tx } from '../../../core/i18n/translate.ts';
import type { Task } from '../../../core/tasks/taskTypes.ts';
import { TrashedRows } from '../../../ui/layout/TrashedRows.tsx';
import { EmptyState } from '../../../ui/text/EmptyState.tsx';
import { NothingFound } from '../../../ui/text/NothingFound.tsx';
import { TaskListState } from './TaskListState.tsx';
import { useShownTasks } from './useShownTasks.ts';
import { useTaskList } from './useTaskList.ts';
import type { TaskView } from './useTaskView.ts';

interface TrashListProps {
  workspaceId: string | null;
  active: boolean;
  view: TaskView;
  canEdit: boolean;
  isBusy: boolean;
  onRestore: (task: Task) => Promise<unknown>;
}

export function TrashList({ workspaceId, active, view, canEdit, isBusy, onRestore }: TrashListProps) {
  const list = useTaskList({ workspaceId, active, isTrash: true });
  const shown = useShownTasks(list, view);
  const restore = async (task: Task) => {
    // The order matters: a reload begun before the restore is through could still bring the task
    // back into the trash. If onRestore rejects, the reload is skipped. What is read again here is
    // the trash, not the main list of the tab.
    await onRestore(task);
    await list.reload();
  };
  // Without canEdit the rows get no restore function. The busy flag is one for the whole trash,
  // not one per row.
  return (
    <TaskListState list={list}>
      {shown.length === 0 && !view.isPristine && <NothingFound isFiltered={view.isFiltered} onReset={view.resetAll} />}
      {shown.length === 0 && view.isPristine && (
        <EmptyState
          icon={<Trash2 size={28} />}
          title={tx('Корзина пуста')}
          subtitle={tx('Удалённые задачи можно будет восстановить здесь.')}
        />
      )}
      <TrashedRows rows={shown} onRestore={canEdit ? restore : undefined} busy={isBusy} />
    </TaskListState>
  );
}
