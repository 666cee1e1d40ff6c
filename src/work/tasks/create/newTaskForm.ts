import type { TaskPriority } from '../../../core/tasks/taskVocabulary.ts';
import type { TaskForm } from '../drawer/taskForm.ts';

export type NewTaskForm = Omit<TaskForm, 'status' | 'moveOnly'> & {
  priority: TaskPriority;
  /** Under which it was sent. Sent again, because its answer or the page was lost, it is the same task. */
  id?: string;
};

export const EMPTY_TASK: NewTaskForm = {
  title: '',
  description: '',
  priority: 'normal',
  objectContext: '',
  clientContext: '',
  dueDate: '',
  assigneeIds: [],
  resLines: [],
  checklist: [],
  repeat: null,
  hours: '',
  dependencies: [],
};

/** Whether there is anything to lose; a priority alone is not. */
export const isWorthKeeping = ({ priority: _, id: __, ...fields }: NewTaskForm): boolean =>
  Object.values(fields).some((value) => (Array.isArray(value) ? value.length > 0 : Boolean(value)));
