/*
 * Splits the tasks into open and closed ones and draws a section for a group that has rows. The
 * closed section starts folded; its heading unfolds it, and so does a search or a filter for a
 * closed status.
 */
import { type ReactNode, useMemo, useState } from 'react';
import { tx } from '../../../core/i18n/translate.ts';
import type { Task } from '../../../core/tasks/taskTypes.ts';
import { isClosedTaskStatus } from '../../../core/tasks/workItems/workflow.ts';
import { ListLabel } from '../../../ui/layout/ListLabel.tsx';
import { LongList } from '../../../ui/layout/LongList.tsx';
import type { TaskView } from './useTaskView.ts';

interface TaskSectionsProps {
  tasks: readonly Task[];
  /** More of them are still to come, so they can't be counted yet. */
  isBegun: boolean;
  view: TaskView;
  children: (task: Task) => ReactNode;
}

const ROW_HEIGHT = 68;

/** What is to be done, and below it what is done. */
export function TaskSections({ tasks, isBegun, view, children }: TaskSectionsProps) {
  const [isOpened, setIsOpened] = useState(false);
  // The split is redone when the tasks array is a new one, so folding and unfolding keep the same
  // two arrays.
  const { open, closed } = useMemo(() => partition(tasks), [tasks]);
  // Whoever looks for closed tasks has to see them.
  const isAsked = view.search.trim() !== '' || isClosedTaskStatus(view.filter.status);
  // Being asked for is worked out on each render and not written into isOpened. Once the search is
  // cleared, the section returns to what the user had chosen. Meanwhile the heading gets no
  // onToggle, since folding would change nothing.
  const isShown = isOpened || isAsked;

  return (
    <>
      {open.length > 0 && (
        <section>
          <ListLabel title={tx('Открытые задачи')} count={isBegun ? undefined : open.length} />
          <LongList surface rows={open} rowHeight={ROW_HEIGHT}>
            {children}
          </LongList>
        </section>
      )}
      {closed.length > 0 && (
        <section>
          <ListLabel
            title={tx('Завершённые задачи')}
            count={closed.length}
            open={isShown}
            onToggle={isAsked ? undefined : () => setIsOpened(!isOpened)}
          />
          {isShown && (
            <LongList surface rows={closed} rowHeight={ROW_HEIGHT}>
              {children}
            </LongList>
          )}
        </section>
      )}
    </>
  );
}

/**
 * One pass keeps the incoming order within both groups: A closed, B open, C closed gives open [B]
 * and closed [A, C].
 */
function partition(tasks: readonly Task[]) {
  const open: Task[] = [];
  const closed: Task[] = [];
  for (const task of tasks) (isClosedTaskStatus(task.status) ? closed : open).push(task);
  return { open, closed };
}
