/*
 * Translates between a task row and the draft that an editor changes, and works out which columns
 * have to be written. Place, client and materials have no columns here: they are unpacked from the
 * description when a form opens and packed into it again on a change. The patch is found by
 * building the opening form anew from the baseline and comparing, so both must come from the same
 * row. Assignees are part of the form but never of the patch, so a caller has to store them
 * separately.
 */
import { isSameValue } from '../../../core/records/sameValue.ts';
import { stripTaskMarkers } from '../../../core/tasks/description/markers.ts';
import {
  readResourceFailure,
  readTaskResourceLines,
  withLineKeys,
  writeResourceFailure,
  writeTaskResourceLines,
} from '../../../core/tasks/description/resourceLines.ts';
import { readTaskContext, writeTaskContext } from '../../../core/tasks/description/taskContext.ts';
import type { ResourceLine } from '../../../core/tasks/materials/resourceLine.ts';
import type { ChecklistItem, RepeatRule, Task } from '../../../core/tasks/taskTypes.ts';
import type { TaskStatus } from '../../../core/tasks/taskVocabulary.ts';
import { parseQuantityText, quantityText } from '../../../core/text/quantityText.ts';
import { sameDueMinute } from '../../../core/time/dueDates.ts';
import { adjustRepeat } from './repeatAdjust.ts';

/** A task as the editor holds it. */
export interface TaskForm {
  title: string;
  /** Without the hidden marks. */
  description: string;
  objectContext: string;
  clientContext: string;
  status: TaskStatus;
  /** Empty without a due date. */
  dueDate: string;
  assigneeIds: readonly string[];
  /**
   * Read from the title and the description together, so a line may exist that no mark has stored
   * yet.
   */
  resLines: readonly ResourceLine[];
  checklist: ChecklistItem[];
  repeat: RepeatRule | null;
  dependencies: string[];
  /** As typed. */
  hours: string;
  /** A new due date moves this repeat alone, not its series. */
  moveOnly: boolean;
}

/**
 * Absent columns become empty values, so the fields never hold undefined. `moveOnly` starts out
 * true for a repeat that was moved alone before, which keeps a second move from shifting the
 * series.
 */
export function formOfTask(task: Task, assigneeIds: readonly string[]): TaskForm {
  const { object, client } = readTaskContext(task.description);
  return {
    title: task.title,
    description: stripTaskMarkers(task.description),
    objectContext: object,
    clientContext: client,
    status: task.status,
    dueDate: task.due_date ?? '',
    assigneeIds,
    resLines: withLineKeys(readTaskResourceLines(task.title, task.description)),
    checklist: task.checklist ?? [],
    repeat: task.repeat_rule ?? null,
    dependencies: task.depends_on ?? [],
    hours: typeof task.estimated_hours === 'number' ? quantityText(task.estimated_hours) : '',
    moveOnly: Boolean(task.repeat_rule?.scheduled_due),
  };
}

/** The hours of a field; an unreadable text gives NaN. */
export const typedHours = (text: string): number | null => (text.trim() ? parseQuantityText(text) : null);

/** The columns in which the form differs from the row that it was opened with. */
export function taskPatch(form: TaskForm, baseline: Task): Partial<Task> {
  // The empty assignee list is harmless, because no comparison below reads it.
  const before = formOfTask(baseline, []);
  const patch: Partial<Task> = {};
  if (form.title.trim() !== baseline.title) patch.title = form.title.trim();

  // An untouched description is passed on as stored and not written anew, so a mere difference in
  // how its marks are spelled cannot become a change.
  const description = isDescriptionChanged(form, before) ? writeDescription(form, baseline) : baseline.description;
  if (description !== baseline.description) patch.description = description;

  // With assignees the status follows their answers; closing a task is more than a status.
  const isOwnStatus = form.assigneeIds.length === 0 && form.status !== 'done';
  if (isOwnStatus && form.status !== baseline.status) patch.status = form.status;

  const due = form.dueDate || null;
  // Compared by the minute, since a picker and the database may spell one moment differently, such
  // as `.000Z` and `+00:00`.
  if (!sameDueMinute(due, baseline.due_date)) patch.due_date = due;
  if (!isSameValue(form.checklist, before.checklist)) patch.checklist = form.checklist;
  if (!isSameValue(form.dependencies, before.dependencies)) patch.depends_on = form.dependencies;
  // Check the form first: NaN differs from every value, itself included, so unreadable hours would
  // land in the patch.
  const hours = typedHours(form.hours);
  if (hours !== typedHours(before.hours)) patch.estimated_hours = hours;

  const repeat = adjustRepeat(
    { rule: before.repeat, due: baseline.due_date },
    { rule: form.repeat, due },
    form.moveOnly,
  );
  // Compared after the adjustment, because a new due date alone can change the rule: moved from
  // the 31st to the 5th, a monthly series gets `month_day` 5.
  if (!isSameValue(repeat, before.repeat)) patch.repeat_rule = repeat;
  return patch;
}

const isDescriptionChanged = (form: TaskForm, before: TaskForm): boolean =>
  form.description !== before.description ||
  form.objectContext !== before.objectContext ||
  form.clientContext !== before.clientContext ||
  !isSameValue(form.resLines, before.resLines);

function writeDescription(form: TaskForm, baseline: Task): string {
  const context = { object: form.objectContext, client: form.clientContext };
  const text = writeTaskContext(stripTaskMarkers(form.description), context);
  // The form does not hold the failure note, so it is fetched from the baseline; otherwise any
  // edit of the text would drop it.
  const failure = readResourceFailure(baseline.description);
  return writeTaskResourceLines(failure ? writeResourceFailure(text, failure) : text, form.resLines, form.title);
}
