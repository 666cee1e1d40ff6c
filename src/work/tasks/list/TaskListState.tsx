/*
 * Gives the shared ListState its wording for tasks. Emptiness is judged by the whole list and not
 * by the filtered rows, so a filter that matches nothing doesn't pass for a list without tasks.
 */
import type { ReactNode } from 'react';
import { tx } from '../../../core/i18n/translate.ts';
import { ListState } from '../../../ui/layout/ListState.tsx';
import type { TaskList } from './useTaskList.ts';

interface TaskListStateProps {
  list: TaskList;
  isBegun?: boolean;
  children: ReactNode;
}

export function TaskListState({ list, isBegun, children }: TaskListStateProps) {
  return (
    <ListState
      list={list}
      isBegun={isBegun}
      isEmpty={list.tasks.length === 0}
      failureText={tx('Не удалось обновить задачи. Проверьте подключение и повторите загрузку.')}
    >
      {children}
    </ListState>
  );
}
