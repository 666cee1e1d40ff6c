import { useDeferredValue, useMemo } from 'react';
import { useAuth } from '../../../core/auth/authContext.ts';
import type { Task } from '../../../core/tasks/taskTypes.ts';
import { filterTasks, searchTasks, sortTasks } from './taskFilters.ts';
import type { TaskList } from './useTaskList.ts';
import type { TaskView } from './useTaskView.ts';

/** The tasks that the view asks for. A long list follows the typing; it never holds it up. */
export function useShownTasks({ tasks, assigneeIds }: TaskList, view: TaskView): readonly Task[] {
  const userId = useAuth().user?.id;
  const { filter, sort } = view;
  const period = view.period.range;
  const search = useDeferredValue(view.search);
  const arranged = useMemo(
    () => sortTasks(filterTasks(tasks, filter, { assigneeIds, userId, period }), filter.preset, sort),
    [tasks, filter, assigneeIds, userId, period, sort],
  );
  return useMemo(() => searchTasks(arranged, search), [arranged, search]);
}
