import type { RepeatRule } from '../../../core/tasks/taskTypes.ts';
import { dueDateParts, sameDueMinute } from '../../../core/time/dueDates.ts';

interface Repetition {
  rule: RepeatRule | null;
  due: string | null;
}

/**
 * The rule of a repeating task whose due date may have moved: alone, while the series goes on from its own date, or
 * with the whole series.
 */
export function adjustRepeat(before: Repetition, after: Repetition, moveOnly: boolean): RepeatRule | null {
  if (!after.rule) return null;
  const hasMoved = !sameDueMinute(before.due, after.due);
  if (moveOnly) {
    const scheduled = before.rule?.scheduled_due ?? before.due;
    return hasMoved && scheduled ? { ...after.rule, scheduled_due: scheduled } : after.rule;
  }
  const { scheduled_due: _, ...rule } = after.rule;
  const day = dueDateParts(after.due)?.ymd.slice(8);
  return hasMoved && day && rule.frequency === 'monthly' ? { ...rule, month_day: Number(day) } : rule;
}
