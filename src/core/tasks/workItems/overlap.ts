/*
 * Finds tasks that claim the same person at the same time. Tasks become intervals sorted by start,
 * and each is compared with those that begin before it ends.
 */
import type { Task } from '../taskTypes.ts';

const HOUR_MS = 3_600_000;
const CLOSED = ['done', 'failed', 'cancelled'];

export type ScheduledTask = Pick<
  Task,
  'id' | 'status' | 'due_date' | 'estimated_hours' | 'assignee_id' | 'is_archived'
>;

/** The tasks whose working time meets another task of the same person. A task occupies its hours from its due time. */
export function findOverlappingTasks(
  tasks: readonly ScheduledTask[],
  assignees: ReadonlyMap<string, readonly string[]>,
): Set<string> {
  // A missing estimate becomes 0 and drops out here, as a task without length cannot overlap.
  const planned = tasks
    .filter(
      (task) => task.due_date && Number(task.estimated_hours) > 0 && !task.is_archived && !CLOSED.includes(task.status),
    )
    .map((task) => {
      const start = new Date(task.due_date as string).getTime();
      const assigned = assignees.get(task.id);
      // The assignee list, when not empty, replaces `assignee_id`; with neither, the task meets
      // nobody.
      const people = assigned?.length ? assigned : task.assignee_id ? [task.assignee_id] : [];
      return { id: task.id, start, end: start + Number(task.estimated_hours) * HOUR_MS, people };
    })
    .sort((a, b) => a.start - b.start);

  const overlapping = new Set<string>();
  planned.forEach((task, index) => {
    // The sort lets the scan stop at the first start that is not before the end. A two-hour task
    // from 10:00 meets one at 11:00 but not one at 12:00. Past the last task the comparison with
    // undefined is false and ends the loop.
    for (let next = index + 1; planned[next]?.start < task.end; next++) {
      const later = planned[next];
      if (later.people.some((person) => task.people.includes(person))) overlapping.add(task.id).add(later.id);
    }
  });
  return overlapping;
}
