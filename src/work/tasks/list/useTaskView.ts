import { useState } from 'react';
import { usePeriodFilter } from '../../../ui/controls/usePeriodFilter.ts';
import { BULK_SELECTION_MAX } from '../actions/bulkPlan.ts';
import type { TaskSort } from '../taskOptions.ts';
import { isFiltering, NO_FILTER, type TaskFilter } from './taskFilters.ts';

export type TaskViewMode = 'list' | 'week' | 'board';
export type TaskView = ReturnType<typeof useTaskView>;

/** How the person looks at the tasks: which, in what order and form, and which are selected. */
export function useTaskView() {
  const [search, setSearch] = useState('');
  const [filter, setFilter] = useState<TaskFilter>(NO_FILTER);
  const [sort, setSort] = useState<TaskSort>('created_desc');
  const [mode, setMode] = useState<TaskViewMode>('list');
  const [isTrash, setIsTrash] = useState(false);
  const [isSelecting, setIsSelecting] = useState(false);
  const [selectedIds, setSelectedIds] = useState<readonly string[]>([]);
  const period = usePeriodFilter();

  const isPristine = !search.trim() && !isFiltering(filter) && !period.isActive;

  const resetAll = () => {
    setSearch('');
    setFilter(NO_FILTER);
    period.clear();
  };
  const endSelection = () => {
    setIsSelecting(false);
    setSelectedIds([]);
  };

  return {
    search,
    setSearch,
    filter,
    setFilter,
    /** A ready-made list begins without the other filters. */
    choosePreset: (preset: TaskFilter['preset']) => setFilter({ ...NO_FILTER, preset }),
    sort,
    setSort,
    mode,
    setMode,
    period,
    isPristine,
    /** By what stands in the panel of filters; the list that is chosen beside it shows itself. */
    isFiltered: isFiltering({ ...filter, preset: 'all' }) || period.isActive,
    /** All tasks as a list, the newest first. */
    isPlain: isPristine && !isTrash && !isSelecting && mode === 'list' && sort === 'created_desc',
    resetAll,

    isTrash,
    toggleTrash() {
      setIsTrash(!isTrash);
      resetAll();
      endSelection();
    },

    /** Tasks can be selected where they stand as a list. */
    isSelecting: isSelecting && !isTrash && mode === 'list',
    selectedIds,
    toggleSelecting() {
      setIsSelecting(!isSelecting);
      setSelectedIds([]);
    },
    endSelection,
    select: (ids: readonly string[]) => setSelectedIds(ids.slice(0, BULK_SELECTION_MAX)),
    toggleSelected: (id: string) =>
      setSelectedIds((ids) =>
        ids.includes(id) ? ids.filter((other) => other !== id) : [...ids, id].slice(0, BULK_SELECTION_MAX),
      ),
  };
}
