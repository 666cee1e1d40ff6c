import { type CardTable, readCardRows } from '../../../core/records/readCardRows.ts';
import type { Task } from '../../../core/tasks/taskTypes.ts';

const TASKS: CardTable<Task> = {
  table: 'tasks',
  // An answer of a task's people moves only the last two.
  version: ['updated_at', 'status', 'assignee_id'],
  order: ['id'],
  pageSize: 500,
};

export const readTasks = (workspaceId: string, isArchived: boolean, known: readonly Task[]) =>
  readCardRows(TASKS, workspaceId, isArchived, known);
