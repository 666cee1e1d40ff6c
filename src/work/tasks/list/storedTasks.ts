/*
 * Stores what was read on the device twice: in full, and for live tasks also as a small snapshot
 * of the newest open ones, which `readStoredNewest` can give back without loading the rest. The
 * other half compares new assignments with known ones and hands back the old objects where the
 * answers are equal, so a caller can tell by `===` that nothing has changed.
 */
import { pacedMap } from '../../../core/live/pacedMap.ts';
import { getSnapshot, putSnapshot, snapshotKey } from '../../../core/offline/snapshots.ts';
import type { AssigneeState, AssignmentMap } from '../../../core/tasks/assignees/assigneeStates.ts';
import { type ReadTasks, writeStoredTasks } from '../../../core/tasks/tasksOnDevice.ts';
import { isClosedTaskStatus } from '../../../core/tasks/workItems/workflow.ts';
import { NEWEST_TASKS } from './readTasks.ts';
import { sortTasks } from './taskFilters.ts';

export async function storeTasks(workspaceId: string, isTrash: boolean, read: ReadTasks, stored: ReadTasks | null) {
  await writeStoredTasks(workspaceId, isTrash, read, stored);
  // The key holds only the space, so a snapshot of the trash would take the place of the live one.
  if (!isTrash) await putSnapshot(newestKey(workspaceId), newestOf(read));
}

const newestKey = (workspaceId: string): string => snapshotKey(['tasks-newest', workspaceId]);

/** What `readNewestTasks` would give, from the device: a phone takes a second to take in thousands of them. */
export const readStoredNewest = async (workspaceId: string): Promise<ReadTasks | undefined> =>
  (await getSnapshot<ReadTasks>(newestKey(workspaceId)))?.data;

function newestOf({ tasks, assignments }: ReadTasks): ReadTasks {
  const open = tasks.filter(({ status }) => !isClosedTaskStatus(status));
  const newest = sortTasks(open, 'all', 'created_desc').slice(0, NEWEST_TASKS);
  // A task without an entry gets an empty list, so each id in the snapshot has its key in the map.
  return { tasks: newest, assignments: new Map(newest.map(({ id }) => [id, assignments.get(id) ?? []])) };
}

/** The assignments with the known lists wherever nothing has changed; the known map when nothing has changed at all. */
export async function keepKnownAssignments(
  known: AssignmentMap | undefined,
  read: AssignmentMap,
): Promise<AssignmentMap> {
  if (!known) return read;
  const kept = await pacedMap([...read], ([taskId, states]) => {
    const before = known.get(taskId);
    return [taskId, before && isSameAnswers(before, states) ? before : states] as const;
  });
  // The sizes catch a task that has gone: with three known and two read, both unchanged, `every`
  // alone would pass.
  const isSame = known.size === read.size && kept.every(([taskId, states]) => states === known.get(taskId));
  return isSame ? known : new Map(kept);
}

/**
 * Compares by position, so the same people in another order count as a change.
 */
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
