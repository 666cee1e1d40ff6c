/*
 * Draws the filters and the switches for the trash and for selecting. It holds no state: values
 * come from the view, and choices go back through its setters. Status and assignee are spread over
 * the present filter, so choosing one leaves the other criteria alone. Which controls appear
 * depends on the viewer's rights, the trash and the display mode.
 */
import ListChecks from 'lucide-react/icons/list-checks';
import Trash2 from 'lucide-react/icons/trash-2';
import type { ReactNode } from 'react';
import { translateLabels, tx } from '../../../core/i18n/translate.ts';
import { TASK_STATUS_LABELS } from '../../../core/tasks/taskVocabulary.ts';
import { DropdownSelect } from '../../../ui/controls/DropdownSelect.tsx';
import { PeriodFilterButton } from '../../../ui/controls/PeriodFilterButton.tsx';
import { FilterPanel } from '../../../ui/layout/FilterToggle.tsx';
import { CHIP_ACTIVE_CLASS, CHIP_CLASS } from '../../../ui/layout/surfaceClasses.ts';
import { TASK_SORT_OPTIONS, TASK_STATUS_OPTIONS } from '../taskOptions.ts';
import type { TaskToolbarProps } from './TaskToolbar.tsx';
import type { TaskFilter } from './taskFilters.ts';

/**
 * Surrounds the shared status options with further choices. The cast is looser than a type
 * annotation, so whoever adds an entry has to make sure that the filter knows its value.
 */
const STATUS_FILTERS = [
  { value: 'all', label: 'Все статусы' },
  ...TASK_STATUS_OPTIONS,
  { value: 'awaiting_confirm', label: TASK_STATUS_LABELS.awaiting_confirm },
  { value: 'overdue', label: 'Просроченные' },
] as readonly { value: TaskFilter['status']; label: string }[];

/** Keeps the longest status and most names on one line. */
const FILTER_MENU_WIDTH = 260;

export function TaskFilterPanel({ view, people }: TaskToolbarProps) {
  const { filter, setFilter, isTrash } = view;
  // Two fixed choices stand ahead of the people, whose ids serve as values: one person u1 gives
  // all, unassigned, u1. The fixed labels are translated here, so this list isn't passed through
  // translateLabels as the others are.
  const assignees = [
    { value: 'all', label: tx('Все исполнители') },
    { value: 'unassigned', label: tx('Без исполнителя') },
    ...people.options.map(({ id, label }) => ({ value: id, label })),
  ];
  // Selecting is offered to editors in the list mode outside the trash, because the week board and
  // the trash are given no selection to show. The filter by assignee needs the right to assign.
  return (
    <FilterPanel tour="tasks-filters">
      <Toggle isOn={isTrash} onClick={view.toggleTrash}>
        <Trash2 size={14} aria-hidden />
        {tx(isTrash ? 'Закрыть корзину' : 'Корзина')}
      </Toggle>
      {people.viewer.canEdit && !isTrash && view.mode === 'list' && (
        <Toggle isOn={view.isSelecting} onClick={view.toggleSelecting}>
          <ListChecks size={14} aria-hidden />
          {tx(view.isSelecting ? 'Отменить выбор' : 'Выбрать задачи')}
        </Toggle>
      )}
      <DropdownSelect
        label={tx('Статус')}
        value={filter.status}
        options={translateLabels(STATUS_FILTERS)}
        menuMinWidth={FILTER_MENU_WIDTH}
        onChange={(status) => setFilter({ ...filter, status })}
      />
      <DropdownSelect
        label={tx('Сортировка')}
        value={view.sort}
        options={translateLabels(TASK_SORT_OPTIONS)}
        onChange={view.setSort}
        triggerClassName={CHIP_CLASS}
      />
      {people.canAssign && (
        <DropdownSelect
          label={tx('Исполнитель')}
          value={filter.assignee}
          options={assignees}
          menuMinWidth={FILTER_MENU_WIDTH}
          onChange={(assignee) => setFilter({ ...filter, assignee })}
        />
      )}
      <PeriodFilterButton filter={view.period} />
    </FilterPanel>
  );
}

interface ToggleProps {
  isOn: boolean;
  onClick: () => void;
  children: ReactNode;
}

/**
 * The state is told twice, by the class for the eye and by aria-pressed for a screen reader. The
 * explicit type keeps the button from submitting a form around it.
 */
function Toggle({ isOn, onClick, children }: ToggleProps) {
  return (
    <button
      type="button"
      aria-pressed={isOn}
      onClick={onClick}
      className={`${CHIP_CLASS} ${isOn ? CHIP_ACTIVE_CLASS : ''}`}
    >
      {children}
    </button>
  );
}
