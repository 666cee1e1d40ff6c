/*
 * Lays tasks out in columns, either the days of one week or the stages of work, and draws a card
 * for each task in them. The day to show comes from the user's choice or from today; the column
 * builders sort the tasks, and overlaps are worked out once for the whole list and looked up per
 * card. The week switch only changes the chosen day, from which the columns are then rebuilt.
 */
import ChevronLeft from 'lucide-react/icons/chevron-left';
import ChevronRight from 'lucide-react/icons/chevron-right';
import { useMemo, useState } from 'react';
import { tx } from '../../../core/i18n/translate.ts';
import { useLanguage } from '../../../core/i18n/useLanguage.ts';
import { useDay } from '../../../core/live/useDay.ts';
import { formatDisplayName } from '../../../core/people/names.ts';
import { type AssigneeIdMap, legacyAssigneeIds } from '../../../core/tasks/assignees/assigneeStates.ts';
import type { Task } from '../../../core/tasks/taskTypes.ts';
import { findOverlappingTasks } from '../../../core/tasks/workItems/overlap.ts';
import { addMoscowDays, toMoscowDate } from '../../../core/time/moscowDays.ts';
import { Button } from '../../../ui/controls/Button.tsx';
import { IconButton } from '../../../ui/controls/IconButton.tsx';
import { ListLabel } from '../../../ui/layout/ListLabel.tsx';
import { LongList } from '../../../ui/layout/LongList.tsx';
import { BoardCard } from './BoardCard.tsx';
import { type BoardColumn, stageColumns, weekColumns } from './boardColumns.ts';

interface TaskWeekBoardProps {
  tasks: readonly Task[];
  assignees: AssigneeIdMap;
  names: ReadonlyMap<string, string>;
  mode: 'week' | 'board';
  /** The task whose card is open. */
  openId?: string;
  onOpen: (task: Task) => void;
}

/**
 * Given to the long list as the height of a row. Real cards vary, since people, an overlap warning
 * and checklist progress each add a line.
 */
const CARD_HEIGHT = 84;

/** The tasks by their days or by their stages, open and closed alike. */
export function TaskWeekBoard({ tasks, assignees, names, mode, openId, onOpen }: TaskWeekBoardProps) {
  /** A day of the week that the user has turned to; null for the current one, which moves on. */
  const [chosenDay, setChosenDay] = useState<string | null>(null);
  const today = useDay(toMoscowDate);
  // Today is not copied into the state: as long as nothing is chosen, a new day moves the board by
  // itself. Turning back and then forward again leaves a date chosen, so the board stays on that
  // week until the middle button sets null.
  const day = chosenDay ?? today;
  const { dateLocale } = useLanguage();
  // In week mode a task due in another week gets no card, while the stages show every task.
  const columns = useMemo(
    () => (mode === 'week' ? weekColumns(tasks, day, dateLocale) : stageColumns(tasks)),
    [mode, tasks, day, dateLocale],
  );
  // Looks at all the tasks passed in, so a card can carry the warning even when the task it
  // clashes with is outside the week on show.
  const overlapping = useMemo(() => findOverlappingTasks(tasks, assignees), [tasks, assignees]);
  // An id whose name comes out empty still counts as a participant. With no ids the result is an
  // empty string, and the card then drops the line.
  const peopleOf = (task: Task) =>
    legacyAssigneeIds(task.id, assignees, task.assignee_id)
      .map((id) => formatDisplayName(names.get(id)) || tx('Участник'))
      .join(', ');

  return (
    <>
      {mode === 'week' && <WeekSwitch day={day} onDay={setChosenDay} />}
      <div className="@container">
        <div className={`grid gap-4 @md:grid-cols-2 ${mode === 'week' ? '@3xl:grid-cols-3' : '@3xl:grid-cols-4'}`}>
          {columns.map((column) => (
            <Column key={column.key} column={column}>
              {(task) => (
                <BoardCard
                  task={task}
                  people={peopleOf(task)}
                  isOverlapping={overlapping.has(task.id)}
                  isOpen={task.id === openId}
                  onOpen={onOpen}
                />
              )}
            </Column>
          ))}
        </div>
      </div>
    </>
  );
}

/**
 * Steps by seven days from the day shown, not from a Monday: Wednesday 4 March 2026 goes back to
 * 25 February, and the column builder finds the Monday of that week.
 */
function WeekSwitch({ day, onDay }: { day: string; onDay: (day: string | null) => void }) {
  return (
    <div className="flex items-center justify-center">
      <IconButton hint label={tx('Предыдущая неделя')} onClick={() => onDay(addMoscowDays(day, -7))}>
        <ChevronLeft size={20} aria-hidden />
      </IconButton>
      <Button variant="ghost" size="sm" onClick={() => onDay(null)}>
        {tx('Текущая неделя')}
      </Button>
      <IconButton hint label={tx('Следующая неделя')} onClick={() => onDay(addMoscowDays(day, 7))}>
        <ChevronRight size={20} aria-hidden />
      </IconButton>
    </div>
  );
}

/**
 * The caller passes a function that draws one task, which goes on to the long list as it is; the
 * column itself knows nothing of cards.
 */
function Column({ column, children }: { column: BoardColumn; children: (task: Task) => React.ReactNode }) {
  const { label, tasks } = column;
  return (
    <section aria-label={tx(label)} className="min-w-0">
      <ListLabel title={tx(label)} count={tasks.length} />
      {tasks.length === 0 ? (
        <p className="rounded-card border border-border border-dashed py-4 text-center text-faint text-small">
          {tx('Свободно')}
        </p>
      ) : (
        <LongList rows={tasks} rowHeight={CARD_HEIGHT}>
          {children}
        </LongList>
      )}
    </section>
  );
}
