/*
 * Puts a checkbox above a task while the view is selecting, and otherwise returns the children as
 * they are. The tick is read from the view's selectedIds, so the row holds no state.
 */
import type { ReactNode } from 'react';
import { tx } from '../../../core/i18n/translate.ts';
import type { Task } from '../../../core/tasks/taskTypes.ts';
import type { TaskView } from './useTaskView.ts';

interface SelectableRowProps {
  task: Task;
  view: TaskView;
  children: ReactNode;
}

export function SelectableRow({ task, view, children }: SelectableRowProps) {
  if (!view.isSelecting) return children;
  // The label wraps the checkbox, so its text can be tapped too; the aria-label adds the title,
  // which tells the rows apart when read aloud.
  return (
    <>
      <label className="flex min-h-11 items-center gap-2.5 px-3.5 font-medium text-small">
        <input
          type="checkbox"
          aria-label={`${tx('Выбрать')}: ${task.title}`}
          checked={view.selectedIds.includes(task.id)}
          onChange={() => view.toggleSelected(task.id)}
          className="size-5 accent-accent"
        />
        {tx('Выбрать')}
      </label>
      {children}
    </>
  );
}
