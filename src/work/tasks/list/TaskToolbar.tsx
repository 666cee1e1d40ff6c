import SlidersHorizontal from 'lucide-react/icons/sliders-horizontal';
import { useState } from 'react';
import { tx } from '../../../core/i18n/translate.ts';
import type { Task } from '../../../core/tasks/taskTypes.ts';
import { Button } from '../../../ui/controls/Button.tsx';
import { mergeClassNames } from '../../../ui/controls/classNames.ts';
import { DropdownSelect } from '../../../ui/controls/DropdownSelect.tsx';
import { CHIP_ACTIVE_CLASS, CHIP_CLASS } from '../../../ui/layout/surfaceClasses.ts';
import { BULK_SELECTION_MAX } from '../actions/bulkPlan.ts';
import { TaskFilterPanel } from './TaskFilterPanel.tsx';
import type { TaskFilter } from './taskFilters.ts';
import type { TaskPeople } from './useTaskPeople.ts';
import type { TaskView } from './useTaskView.ts';

export interface TaskToolbarProps {
  view: TaskView;
  people: TaskPeople;
  isTeam: boolean;
  /** The tasks in view, in their order. */
  shown: readonly Task[];
  onPlanSelected: () => void;
}

const PRESETS: readonly { value: TaskFilter['preset']; label: string }[] = [
  { value: 'all', label: 'Все дела' },
  { value: 'today', label: 'Сегодня' },
  { value: 'attention', label: 'Требуют внимания' },
  { value: 'mine', label: 'Назначено мне' },
];
const MODES = [
  { value: 'list', label: 'Список' },
  { value: 'week', label: 'Неделя' },
  { value: 'board', label: 'Доска' },
] as const;

export function TaskToolbar(props: TaskToolbarProps) {
  const { view, isTeam } = props;
  const [hasFilters, setHasFilters] = useState(false);
  return (
    <div className="flex flex-col gap-3 pb-4">
      {/* biome-ignore lint/a11y/useSemanticElements: a fieldset is for forms */}
      <div role="group" aria-label={tx('Вид задач')} className="@container flex min-h-11 items-center gap-2">
        <DropdownSelect
          label="Список задач"
          value={view.filter.preset}
          options={isTeam ? PRESETS : PRESETS.filter(({ value }) => value !== 'mine')}
          onChange={view.choosePreset}
        />
        <DropdownSelect
          label="Отображение задач"
          value={view.mode}
          options={MODES}
          onChange={view.setMode}
          triggerClassName={CHIP_CLASS}
        />
        <button
          type="button"
          aria-label={tx('Фильтры и действия')}
          aria-expanded={hasFilters}
          onClick={() => setHasFilters(!hasFilters)}
          className={mergeClassNames(CHIP_CLASS, 'ml-auto min-w-11 justify-center', hasFilters && CHIP_ACTIVE_CLASS)}
        >
          <SlidersHorizontal size={14} aria-hidden />
          <span className="@max-md:hidden">{tx('Фильтры и действия')}</span>
        </button>
      </div>
      {hasFilters && <TaskFilterPanel {...props} />}
      {view.isSelecting && <SelectionBar {...props} />}
      {!view.isPristine && <FilterLine view={view} />}
    </div>
  );
}

function SelectionBar({ view, shown, onPlanSelected }: TaskToolbarProps) {
  const count = view.selectedIds.length;
  return (
    <div className="flex flex-wrap gap-2">
      <Button size="sm" variant="secondary" onClick={() => view.select(shown.map(({ id }) => id))}>
        {tx('Выбрать до {n}', { n: BULK_SELECTION_MAX })}
      </Button>
      <Button size="sm" disabled={count === 0} onClick={onPlanSelected}>
        {tx('Изменить выбранные')} · {count}
      </Button>
    </div>
  );
}

function FilterLine({ view }: { view: TaskView }) {
  const text =
    view.filter.preset === 'today'
      ? 'Срок сегодня, просроченные и ожидающие проверки'
      : 'Показаны задачи по выбранным фильтрам';
  return (
    <p className="flex items-center justify-between gap-3 text-muted text-small">
      {tx(text)}
      <button type="button" onClick={view.resetAll} className="-my-2 min-h-11 shrink-0 font-semibold text-accent-text">
        {tx('Сбросить всё')}
      </button>
    </p>
  );
}
