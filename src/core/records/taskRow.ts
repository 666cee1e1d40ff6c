import type { Task } from '../tasks/taskTypes.ts';
import { normalizePriority } from '../tasks/taskVocabulary.ts';
import { normalizeDueDate } from '../time/dueDates.ts';
import { pickTaskFields } from './fieldLists.ts';
import { UUID_PATTERN } from './ids.ts';

/** A whole task, ready to insert. Never for a patch: due date and priority are always set here. */
export function normalizeTaskRow(row: object): Partial<Task> {
  const task = pickTaskFields(row);
  task.due_date = normalizeDueDate(task.due_date);
  task.priority = normalizePriority(task.priority);
  if (task.assignee_id && !UUID_PATTERN.test(task.assignee_id)) task.assignee_id = null;
  if (task.estimated_hours !== undefined) task.estimated_hours = finiteNumber(task.estimated_hours);
  return task;
}

function finiteNumber(value: unknown): number | null {
  const number = value === null || value === '' ? Number.NaN : Number(value);
  return Number.isFinite(number) ? number : null;
}
