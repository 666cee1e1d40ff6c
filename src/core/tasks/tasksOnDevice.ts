/*
 * Keeps the server's last answer about a workspace's tasks on the device, each task stored
 * together with its assignees. Reading splits the pairs back into a list and a map; looking up
 * tasks by id also adds rows and invitations that are still queued here.
 */
import { portionedCopy } from '../offline/portionedCopy.ts';
import { snapshotKey } from '../offline/snapshots.ts';
import { type AssigneeState, type AssignmentMap, withQueuedInvitations } from './assignees/assigneeStates.ts';
import type { Task } from './taskTypes.ts';
import { mergeWithWorkOverlay } from './workItems/overlay.ts';

/** What the server said last. */
export interface ReadTasks {
  tasks: readonly Task[];
  assignments: AssignmentMap;
}

/**
 * The second item is undefined when the assignment map has no entry for the task.
 */
type StoredTask = readonly [Task, readonly AssigneeState[] | undefined];

/**
 * Live and trashed tasks have separate keys. Pairs are built anew on each write, so their two
 * items are compared, by reference: an equal but newly created task counts as different.
 */
const copyOf = (workspaceId: string, isTrash: boolean) =>
  portionedCopy<StoredTask>(
    snapshotKey(['tasks', workspaceId, isTrash ? 'trash' : 'live']),
    500,
    (a, b) => a[0] === b[0] && a[1] === b[1],
  );

const withPeople = ({ tasks, assignments }: ReadTasks) =>
  tasks.map((task): StoredTask => [task, assignments.get(task.id)]);

/**
 * Null means that no copy could be read, which differs from a stored empty list. Tasks without
 * people get no map entry, as before they were stored.
 */
export async function readStoredTasks(workspaceId: string, isTrash: boolean): Promise<ReadTasks | null> {
  const rows = await copyOf(workspaceId, isTrash).read();
  if (!rows) return null;
  return {
    tasks: rows.map(([task]) => task),
    assignments: new Map(rows.flatMap(([task, people]) => (people ? [[task.id, people]] : []))),
  };
}

export const writeStoredTasks = (workspaceId: string, isTrash: boolean, read: ReadTasks, stored: ReadTasks | null) =>
  copyOf(workspaceId, isTrash).write(withPeople(read), stored ? withPeople(stored) : undefined);

/** Those of the tasks that this device knows, also when only it has them. */
export async function findTasksOnDevice(workspaceId: string, ids: readonly string[]): Promise<ReadTasks> {
  const stored = await readStoredTasks(workspaceId, false);
  // Runs even without a stored copy, so a task created offline is found before the first download.
  const known = await mergeWithWorkOverlay<Task>('tasks', workspaceId, stored?.tasks ?? []);
  const tasks = known.filter(({ id }) => ids.includes(id));
  return { tasks, assignments: withQueuedInvitations(stored?.assignments ?? new Map(), tasks) };
}
