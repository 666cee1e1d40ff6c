/*
 * Arranges the list in two remembered steps: filtering with sorting first, the search after it. A
 * typed letter therefore repeats only the search, over rows already in order.
 */
import { useDeferredValue, useMemo } from 'react';
import { useAuth } from '../../../core/auth/authContext.ts';
import { useDay } from '../../../core/live/useDay.ts';
import type { Task } from '../../../core/tasks/taskTypes.ts';
import { filterTasks, searchTasks, sortTasks } from './taskFilters.ts';
import type { TaskList } from './useTaskList.ts';
import type { TaskView } from './useTaskView.ts';

/** The tasks that the view asks for. A long list follows the typing; it never holds it up. */
export function useShownTasks({ tasks, assigneeIds }: TaskList, view: TaskView): readonly Task[] {
  const userId = useAuth().user?.id;
  const { filter, sort } = view;
  const period = view.period.range;
  const day = useDay();
  const search = useDeferredValue(view.search);
  const arranged = useMemo(() => {
    // Without a zone the text is read as local midnight. `now` thus stays the same all day, and
    // overdue tasks are worked out anew when `day` changes.
    const now = new Date(`${day}T00:00`);
    return sortTasks(filterTasks(tasks, filter, { assigneeIds, userId, period, now }), filter.preset, sort);
  }, [tasks, filter, assigneeIds, userId, period, sort, day]);
  return useMemo(() => searchTasks(arranged, search), [arranged, search]);
}
