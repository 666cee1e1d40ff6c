import type { ReactNode } from 'react';
import { tx } from '../../../core/i18n/translate.ts';
import { Loader } from '../../../ui/controls/Loader.tsx';
import type { TaskList } from './useTaskList.ts';

interface TaskListStateProps {
  list: TaskList;
  children: ReactNode;
}

/** Says when the rows are old or missing. Nobody is told that he has no tasks before they were read. */
export function TaskListState({ list, children }: TaskListStateProps) {
  const { notice, isLoading, tasks, reload } = list;
  return (
    <>
      {notice && (
        <div
          role="status"
          className="mb-3 flex flex-wrap items-center justify-between gap-x-4 rounded-card bg-warning/12 px-4 py-2 text-small text-warning"
        >
          <p className="min-w-0 flex-1 basis-60 py-1">{tx(notice)}</p>
          <button type="button" onClick={() => void reload()} className="min-h-11 font-semibold">
            {tx('Повторить загрузку')}
          </button>
        </div>
      )}
      {isLoading && (
        <div className="py-12">
          <Loader compact />
        </div>
      )}
      {!isLoading && !(notice && tasks.length === 0) && children}
    </>
  );
}
