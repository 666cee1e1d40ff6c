import { emit } from '../../../core/events/windowEvents.ts';
import { loadAssignmentMap } from '../../../core/tasks/assignees/assignmentMap.ts';
import { type ReadTasks, readStoredTasks } from '../../../core/tasks/tasksOnDevice.ts';
import { arrivedOverlayRows, removeOverlayRows } from '../../../core/tasks/workItems/overlay.ts';
import { readTasks } from './readTasks.ts';
import { keepKnownAssignments, storeTasks } from './storedTasks.ts';

/** Brings the device's copy of a space's tasks up to date while nobody looks at their list. */
export async function takeInTasks(workspaceId: string): Promise<void> {
  const known = await readStoredTasks(workspaceId, false);
  const read = await readTaskList(workspaceId, false, known ?? undefined);
  if (read === known) return;
  await storeTasks(workspaceId, false, read, known);
  emit('doroz-tasks-taken-in', { workspaceId });
}

export async function readTaskList(
  workspaceId: string,
  isTrash: boolean,
  known: ReadTasks | undefined,
): Promise<ReadTasks> {
  // Somebody may have deleted one before this device has ever read it. The trash says nothing of the others.
  const arrived = isTrash ? [] : await arrivedOverlayRows('tasks', workspaceId);
  const [tasks, answers] = await Promise.all([
    readTasks(workspaceId, isTrash, known?.tasks ?? []),
    loadAssignmentMap(workspaceId, 'task'),
  ]);
  const assignments = await keepKnownAssignments(known?.assignments, answers);
  await removeOverlayRows('tasks', workspaceId, [...arrived, ...tasks.map(({ id }) => id)]);
  return tasks === known?.tasks && assignments === known.assignments ? known : { tasks, assignments };
}
