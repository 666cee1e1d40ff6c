/*
 * Turns the form into a task record, hands it to createWorkRecord and logs the creation once the
 * server has it. Place, contact and material lines have no columns of their own here: they are
 * written into the description text.
 */
import { logActivity } from '../../../core/activity/logActivity.ts';
import { writeTaskResourceLines } from '../../../core/tasks/description/resourceLines.ts';
import { writeTaskContext } from '../../../core/tasks/description/taskContext.ts';
import { type CreatedRecord, createWorkRecord } from '../../../core/tasks/workItems/workRecords.ts';
import { typedHours } from '../drawer/taskForm.ts';
import type { NewTaskForm } from './newTaskForm.ts';

/** Creates the task, on the server or on the device until the network takes it. */
export async function createTask(workspaceId: string, form: NewTaskForm): Promise<CreatedRecord> {
  const title = form.title.trim();
  const context = { object: form.objectContext, client: form.clientContext };
  // Place and contact go in first, and the material lines are then added to that result, so both
  // end up in the one description.
  const description = writeTaskContext(form.description, context);
  const hours = typedHours(form.hours);
  // Spreading false or null adds no key, so unset options are absent from the record, whereas an
  // empty due date is sent as null. Hours are compared with null, so a typed 0 would still be
  // sent.
  const record = {
    id: form.id,
    title,
    description: form.resLines.length > 0 ? writeTaskResourceLines(description, form.resLines) : description,
    priority: form.priority,
    due_date: form.dueDate || null,
    ...(form.checklist.length > 0 && { checklist: form.checklist }),
    ...(form.repeat && { repeat_rule: form.repeat }),
    ...(form.dependencies.length > 0 && { depends_on: form.dependencies }),
    ...(hours !== null && { estimated_hours: hours }),
  };
  const created = await createWorkRecord('tasks', workspaceId, record, { assigneeIds: form.assigneeIds });
  const isWritten = !created.offline && !created.queued;
  // Not awaited, so the caller gets its answer without waiting for the log.
  if (isWritten) void logActivity('task', 'created', created.id, title, { priority: form.priority });
  return created;
}
