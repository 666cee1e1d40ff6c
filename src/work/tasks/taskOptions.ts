import { TASK_STATUS_LABELS, TASK_STATUSES } from '../../core/tasks/taskVocabulary.ts';
import { toSelectOptions } from '../../core/text/selectOptions.ts';

/** What the selects of the task screens offer; labels are Russian and translated where they are shown. */
export const TASK_SORT_OPTIONS = [
  { value: 'created_desc', label: 'Сначала новые' },
  { value: 'created_asc', label: 'Сначала старые' },
  { value: 'due_asc', label: 'По сроку' },
] as const;

export type TaskSort = (typeof TASK_SORT_OPTIONS)[number]['value'];

export const TASK_STATUS_OPTIONS = toSelectOptions(TASK_STATUSES, TASK_STATUS_LABELS);

export const TASK_PRIORITY_OPTIONS = [
  { value: 'low', label: 'Низкий' },
  { value: 'normal', label: 'Обычный' },
  { value: 'high', label: 'Высокий' },
  { value: 'critical', label: 'Срочный' },
] as const;

/** The look of a closed task's outcome. */
export const OUTCOME_TONE_CLASSES = {
  solution: 'bg-success/8 text-success',
  unresolved: 'bg-sunken text-muted',
  blocked: 'bg-warning/12 text-warning',
} as const;
