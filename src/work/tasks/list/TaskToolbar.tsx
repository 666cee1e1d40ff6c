/*
 * Fills the slots of the frame around the task list: the filter toggle in icons, the two dropdowns
 * in chips, and the bars that come and go in pinned. Apart from whether the filter panel is open,
 * the state belongs to the view and is changed through it. The filter panel, the selection bar and
 * the trash bar have separate conditions, so they can stand together.
 */
import { useState } from 'react';
import { translateLabels, tx } from '../../../core/i18n/translate.ts';
import type { Task } from '../../../core/tasks/taskTypes.ts';
import { Button } from '../../../ui/controls/Button.tsx';
import { mergeClassNames } from '../../../ui/controls/classNames.ts';
import { DropdownSelect } from '../../../ui/controls/DropdownSelect.tsx';
import { FilterToggle } from '../../../ui/layout/FilterToggle.tsx';
import { FrameSlot } from '../../../ui/layout/FrameSlot.tsx';
import { CHIP_CLASS } from '../../../ui/layout/surfaceClasses.ts';
import { TrashBar } from '../../../ui/layout/TrashBar.tsx';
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

/**
 * Their order is that of the dropdown. The labels stay untranslated here, because this runs once
 * on loading, and are translated when the toolbar is drawn.
 */
const PRESETS: readonly { value: TaskFilter['preset']; label: string }[] = [
  { value: 'all', label: 'Все дела' },
  { value: 'today', label: 'Сегодня' },
  { value: 'attention', label: 'Требуют внимания' },
  { value: 'mine', label: 'Назначено мне' },
];
/**
 * The const assertion keeps the values as the literals list, week and board; as plain strings they
 * would no longer tell setMode which modes exist.
 */
const MODES = [
  { value: 'list', label: 'Список' },
  { value: 'week', label: 'Неделя' },
  { value: 'board', label: 'Доска' },
] as const;

/** On a phone the search beside them keeps a third of the row, and all of it while it holds a text. */
const CHIPS_CLASS =
  'flex items-center gap-2 max-sm:max-w-3/4 max-[20rem]:max-w-full max-sm:*:first:min-w-0 max-sm:*:first:shrink';

export function TaskToolbar(props: TaskToolbarProps) {
  const { view, isTeam } = props;
  // Kept apart from the filters themselves: closing the panel leaves them in force, and the toggle
  // still shows that through isOn.
  const [hasFilters, setHasFilters] = useState(false);
  // Outside a team the preset mine is taken out of the choices. While there is a search text, the
  // chips are hidden on small screens by a class, so they stay mounted. The line for resetting
  // appears as soon as the view is no longer pristine.
  return (
    <>
      <FrameSlot name="icons">
        <FilterToggle
          label={tx('Фильтры и действия')}
          open={hasFilters}
          isOn={view.isFiltered}
          onToggle={() => setHasFilters(!hasFilters)}
        />
      </FrameSlot>
      <FrameSlot name="chips">
        {/* biome-ignore lint/a11y/useSemanticElements: a fieldset is for forms */}
        <div
          role="group"
          aria-label={tx('Вид задач')}
          className={mergeClassNames(CHIPS_CLASS, view.search && 'max-sm:hidden')}
        >
          <DropdownSelect
            label={tx('Список задач')}
            value={view.filter.preset}
            options={translateLabels(isTeam ? PRESETS : PRESETS.filter(({ value }) => value !== 'mine'))}
            onChange={view.choosePreset}
          />
          <DropdownSelect
            label={tx('Отображение задач')}
            value={view.mode}
            options={translateLabels(MODES)}
            onChange={view.setMode}
            triggerClassName={CHIP_CLASS}
          />
        </div>
      </FrameSlot>
      <FrameSlot name="pinned">
        {hasFilters && <TaskFilterPanel {...props} />}
        {view.isSelecting && <SelectionBar {...props} />}
        {view.isTrash && <TrashBar onClose={view.toggleTrash} />}
      </FrameSlot>
      {!view.isPristine && <FilterLine view={view} />}
    </>
  );
}

/**
 * The first button passes the ids of the shown tasks in their order and doesn't cut them here; the
 * bound appears in its label. With nothing selected, the second button is disabled, so no plan is
 * opened for an empty choice.
 */
function SelectionBar({ view, shown, onPlanSelected }: TaskToolbarProps) {
  const count = view.selectedIds.length;
  return (
    <div className="flex flex-wrap gap-2 py-1">
      <Button size="sm" variant="secondary" onClick={() => view.select(shown.map(({ id }) => id))}>
        {tx('Выбрать до {n}', { n: BULK_SELECTION_MAX })}
      </Button>
      <Button size="sm" disabled={count === 0} onClick={onPlanSelected}>
        {tx('Изменить выбранные')} · {count}
      </Button>
    </div>
  );
}

/**
 * The preset today has its own wording, because its name alone wouldn't tell that overdue tasks
 * and those awaiting a check belong to it.
 */
function FilterLine({ view }: { view: TaskView }) {
  const text =
    view.filter.preset === 'today'
      ? 'Срок сегодня, просроченные и ожидающие проверки'
      : 'Показаны задачи по выбранным фильтрам';
  // At default sizes min-h-11 makes the button 44 px tall, and -my-2 takes 16 px off in the
  // layout. It counts as 28 px there, so the line can stay at its 36 px while the area to tap is
  // larger.
  return (
    <p className="flex min-h-9 items-center justify-between gap-3 text-muted text-small">
      {tx(text)}
      <button type="button" onClick={view.resetAll} className="-my-2 min-h-11 shrink-0 font-semibold text-accent-text">
        {tx('Сбросить всё')}
      </button>
    </p>
  );
}
