import ChevronDown from 'lucide-react/icons/chevron-down';
import { type ReactNode, useMemo, useState } from 'react';
import { tx } from '../../../core/i18n/translate.ts';
import type { Task } from '../../../core/tasks/taskTypes.ts';
import { isClosedTaskStatus } from '../../../core/tasks/workItems/workflow.ts';
import { LongList } from '../../../ui/layout/LongList.tsx';
import type { TaskView } from './useTaskView.ts';

interface TaskSectionsProps {
  tasks: readonly Task[];
  view: TaskView;
  children: (task: Task) => ReactNode;
}

const ROW_HEIGHT = 96;

/** What is to be done, and below it what is done. */
export function TaskSections({ tasks, view, children }: TaskSectionsProps) {
  const [isOpened, setIsOpened] = useState(false);
  const { open, closed } = useMemo(() => partition(tasks), [tasks]);
  // Whoever looks for closed tasks has to see them.
  const isAsked = view.search.trim() !== '' || isClosedTaskStatus(view.filter.status);
  const isShown = isOpened || isAsked;

  return (
    <div className="flex flex-col gap-4">
      {open.length > 0 && (
        <section>
          <h2 className="mb-2 flex justify-between font-semibold text-muted text-small">
            {tx('Открытые задачи')} <span>{open.length}</span>
          </h2>
          <LongList rows={open} rowHeight={ROW_HEIGHT}>
            {children}
          </LongList>
        </section>
      )}
      {closed.length > 0 && (
        <section>
          <h2 className="font-semibold text-muted text-small">
            <button
              type="button"
              aria-expanded={isShown}
              disabled={isAsked}
              onClick={() => setIsOpened(!isOpened)}
              className="flex min-h-11 w-full items-center gap-1.5"
            >
              <ChevronDown size={16} aria-hidden className={`transition-transform ${isShown ? '' : '-rotate-90'}`} />
              {tx('Завершённые задачи')} <span className="ml-auto">{closed.length}</span>
            </button>
          </h2>
          {isShown && (
            <LongList rows={closed} rowHeight={ROW_HEIGHT}>
              {children}
            </LongList>
          )}
        </section>
      )}
    </div>
  );
}

function partition(tasks: readonly Task[]) {
  const open: Task[] = [];
  const closed: Task[] = [];
  for (const task of tasks) (isClosedTaskStatus(task.status) ? closed : open).push(task);
  return { open, closed };
}
