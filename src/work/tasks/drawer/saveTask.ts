import { logActivity } from '../../../core/activity/logActivity.ts';
import { supabase } from '../../../core/backend/client.ts';
import { tx } from '../../../core/i18n/translate.ts';
import { guardedCardUpdate } from '../../../core/records/guardedCard.ts';
import { stripTaskMarkers } from '../../../core/tasks/description/markers.ts';
import type { Task } from '../../../core/tasks/taskTypes.ts';
import { formatDueDate } from '../../../core/time/dueDates.ts';
import { REPEAT_OPTIONS } from '../plan/RepeatFields.tsx';

/** Stores what an edit has changed, if the task is still as it was when the edit began. */
export async function saveTaskPatch(baseline: Task, patch: Partial<Task>, tasks: readonly Task[]): Promise<Task> {
  const now = new Date().toISOString();
  const row = await guardedCardUpdate(supabase, 'tasks', baseline, { ...patch, updated_at: now });
  void logChanges(baseline, patch, tasks);
  return row;
}

async function logChanges(baseline: Task, patch: Partial<Task>, tasks: readonly Task[]): Promise<void> {
  for (const field of Object.keys(patch) as (keyof Task)[]) {
    const value = changedValueText(field, patch, tasks);
    await logActivity('task', 'updated', baseline.id, baseline.title, { field, value });
  }
}

/** What the history says that a field was set to. */
function changedValueText(field: keyof Task, patch: Partial<Task>, tasks: readonly Task[]): string {
  switch (field) {
    case 'description':
      return stripTaskMarkers(patch.description).trim();
    case 'due_date':
      return formatDueDate(patch.due_date) || tx('Без срока');
    case 'checklist':
      return (patch.checklist ?? []).map(({ text, done }) => `${done ? '✓ ' : ''}${text}`).join('; ');
    case 'depends_on':
      return (patch.depends_on ?? []).flatMap((id) => tasks.find((task) => task.id === id)?.title ?? []).join('; ');
    case 'repeat_rule':
      return tx(REPEAT_OPTIONS.find(({ value }) => value === (patch.repeat_rule?.frequency ?? 'none'))?.label);
    default:
      return String(patch[field] ?? '');
  }
}
