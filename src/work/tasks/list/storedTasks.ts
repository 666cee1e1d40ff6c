import { getSnapshot, putSnapshot, snapshotKey } from '../../../core/offline/snapshots.ts';
import type { AssigneeState, AssignmentMap } from '../../../core/tasks/assignees/assigneeStates.ts';
import type { Task } from '../../../core/tasks/taskTypes.ts';

/** What the server said last. */
export interface ReadTasks {
  tasks: readonly Task[];
  assignments: AssignmentMap;
}

interface Portion {
  tasks: readonly Task[];
  assignees: (readonly AssigneeState[] | undefined)[];
}

/**
 * The device's copy of a list lies in portions, of which the last one is not full: to copy ten thousand tasks in or out
 * at once would hold up whoever is typing. Only portions in which something has changed are written.
 */
const PORTION = 500;

const portionKey = (workspaceId: string, isTrash: boolean, first: number): string =>
  snapshotKey(['tasks', workspaceId, isTrash ? 'trash' : 'live', String(first)]);

export async function readStoredTasks(workspaceId: string, isTrash: boolean): Promise<ReadTasks | null> {
  const tasks: Task[] = [];
  const assignments = new Map<string, readonly AssigneeState[]>();
  for (let first = 0; ; first += PORTION) {
    const portion = (await getSnapshot<Portion>(portionKey(workspaceId, isTrash, first)))?.data;
    if (!portion) return first === 0 ? null : { tasks, assignments };
    portion.tasks.forEach((task, index) => {
      tasks.push(task);
      const assignees = portion.assignees[index];
      if (assignees) assignments.set(task.id, assignees);
    });
    if (portion.tasks.length < PORTION) return { tasks, assignments };
  }
}

export async function storeTasks(
  workspaceId: string,
  isTrash: boolean,
  { tasks, assignments }: ReadTasks,
  stored: ReadTasks | null,
): Promise<void> {
  for (let first = 0; first <= tasks.length; first += PORTION) {
    const portion = tasks.slice(first, first + PORTION);
    const isStored =
      stored !== null &&
      stored.tasks.slice(first, first + PORTION).length === portion.length &&
      portion.every(
        (task, index) =>
          task === stored.tasks[first + index] && assignments.get(task.id) === stored.assignments.get(task.id),
      );
    if (isStored) continue;
    const assignees = portion.map(({ id }) => assignments.get(id));
    await putSnapshot(portionKey(workspaceId, isTrash, first), { tasks: portion, assignees } satisfies Portion);
  }
}

/** The assignments with the known lists wherever nothing has changed; the known map when nothing has changed at all. */
export function keepKnownAssignments(known: AssignmentMap | undefined, read: AssignmentMap): AssignmentMap {
  if (!known) return read;
  let isSame = known.size === read.size;
  const kept = new Map<string, readonly AssigneeState[]>();
  for (const [taskId, states] of read) {
    const before = known.get(taskId);
    const isKnown = before !== undefined && isSameAnswers(before, states);
    isSame &&= isKnown;
    kept.set(taskId, isKnown ? before : states);
  }
  return isSame ? known : kept;
}

const isSameAnswers = (a: readonly AssigneeState[], b: readonly AssigneeState[]): boolean =>
  a.length === b.length &&
  a.every(({ userId, status, outcome, outcomeNote }, index) => {
    const other = b[index]!;
    return (
      userId === other.userId &&
      status === other.status &&
      outcome === other.outcome &&
      outcomeNote === other.outcomeNote
    );
  });
