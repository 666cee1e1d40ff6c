/*
 * Compares two task forms and gives the changed fields as readable text. `FIELDS` ties each part
 * of the form to its name in the history and to a function that words it, and `taskChanges` runs
 * both forms through that table. The results are used for the activity log and for showing a draft
 * that was not saved. Assignees and `moveOnly` are left out.
 */
import type { ChangeableField } from '../../../core/activity/activityLabels.ts';
import { tx } from '../../../core/i18n/translate.ts';
import { isSameValue } from '../../../core/records/sameValue.ts';
import { checklistText } from '../../../core/tasks/checklistText.ts';
import { formatResourceLines } from '../../../core/tasks/description/resourceLines.ts';
import { movedLines, type ResourceLine } from '../../../core/tasks/materials/resourceLine.ts';
import { repeatText } from '../../../core/tasks/repeatText.ts';
import type { Task } from '../../../core/tasks/taskTypes.ts';
import { formatDueDate } from '../../../core/time/dueDates.ts';
import type { TaskForm } from './taskForm.ts';

/** A field that an edit has changed, as people read it before and after. */
export interface TaskChange {
  /** As the history calls it. */
  field: string;
  /**
   * Both texts are already worded for reading, so they cannot be turned back into form values.
   */
  old_value: string;
  value: string;
}

/** All that stands in the task's own row. */
type LoggedPart = Exclude<keyof TaskForm, 'assigneeIds' | 'moveOnly'>;
/**
 * The list of tasks is there for the linked tasks, whose ids are shown as titles; an id not found
 * in it adds no text.
 */
type FieldText = (form: TaskForm, tasks: readonly Task[]) => string;

/** What people see as one field each: the description's column holds four of them. */
const FIELDS: Record<LoggedPart, readonly [field: ChangeableField, text: FieldText]> = {
  title: ['title', ({ title }) => title],
  description: ['description', ({ description }) => description.trim()],
  objectContext: ['object', ({ objectContext }) => objectContext],
  clientContext: ['client', ({ clientContext }) => clientContext],
  resLines: ['materials', ({ resLines }) => movedLines(resLines).map(materialText).join('; ')],
  status: ['status', ({ status }) => status],
  dueDate: ['due_date', ({ dueDate }) => formatDueDate(dueDate) || tx('Без срока')],
  checklist: ['checklist', ({ checklist }) => checklistText(checklist)],
  dependencies: [
    'depends_on',
    ({ dependencies }, tasks) =>
      dependencies.flatMap((id) => tasks.find((task) => task.id === id)?.title ?? []).join('; '),
  ],
  hours: ['estimated_hours', ({ hours }) => hours],
  repeat: ['repeat_rule', ({ repeat }) => repeatText(repeat)],
};

/**
 * Adds the route in brackets if either end is known: «Склад» and «Лесная 12» give « (Склад →
 * Лесная 12)», a target alone gives « (Лесная 12)». With neither, `route` is an empty string and
 * nothing is added.
 */
const materialText = (line: ResourceLine): string => {
  const route = [line.source, line.target].filter(Boolean).join(' → ');
  return formatResourceLines([line]) + (route && ` (${route})`);
};

/**
 * Filters twice. The first pass skips parts whose values are the same, and the second drops those
 * that differ only in ways people would not see: a description changed from «Щит» to «Щит » with a
 * space at the end is trimmed to the same text and gives no entry. The results follow the order of
 * `FIELDS`, title first.
 */
export const taskChanges = (before: TaskForm, after: TaskForm, tasks: readonly Task[]): TaskChange[] =>
  (Object.keys(FIELDS) as LoggedPart[])
    .filter((part) => !isSameValue(before[part], after[part]))
    .map((part) => FIELDS[part])
    .map(([field, text]) => ({
      field,
      old_value: text(before, tasks),
      value: text(after, tasks),
    }))
    .filter(({ old_value, value }) => old_value !== value);
