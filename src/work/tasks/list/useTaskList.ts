import { useEffect, useMemo, useState } from 'react';
import { type Loaded, useLoader } from '../../../core/live/useLoader.ts';
import { dedupeById } from '../../../core/records/dedupeById.ts';
import {
  type AssigneeIdMap,
  type AssignmentMap,
  withQueuedInvitations,
} from '../../../core/tasks/assignees/assigneeStates.ts';
import { assigneeIdsOf, loadAssignmentMap } from '../../../core/tasks/assignees/assignmentMap.ts';
import type { Task } from '../../../core/tasks/taskTypes.ts';
import { removeOverlayRows } from '../../../core/tasks/workItems/overlay.ts';
import { isClosedTaskStatus } from '../../../core/tasks/workItems/workflow.ts';
import { readNewestTasks, readTasks } from './readTasks.ts';
import { keepKnownAssignments, type ReadTasks, readStoredNewest, readStoredTasks, storeTasks } from './storedTasks.ts';
import { sortTasks } from './taskFilters.ts';
import { prepareSearch } from './taskSearchText.ts';
import { useOwnTasks } from './useOwnTasks.ts';
import { useRefusedTasks } from './useRefusedTasks.ts';

interface TaskListOptions {
  workspaceId: string | null;
  /** Its rows are on the screen: changes of others show at once. */
  active: boolean;
  /** The trash in place of the live tasks. */
  isTrash?: boolean;
}

export interface TaskList extends Pick<Loaded<unknown>, 'isLoading' | 'isKnown' | 'trouble' | 'reload'> {
  tasks: readonly Task[];
  /** Until the list has ever been read: the newest of its open tasks, to be shown and never taken for all. */
  newest: readonly Task[];
  assignments: AssignmentMap;
  assigneeIds: AssigneeIdMap;
  /** By the task: why what this device has written of it is not sent. */
  refusals?: ReadonlyMap<string, string>;
}

const NOTHING: ReadTasks = { tasks: [], assignments: new Map() };

/** The tasks of a space: from the device at once, then from the server, with what is not sent yet in front. */
export function useTaskList({ workspaceId, active, isTrash = false }: TaskListOptions): TaskList {
  const { ownTasks, readOwnTasks } = useOwnTasks(workspaceId);
  const refusals = useRefusedTasks(workspaceId);
  const space = workspaceId ?? '';
  const filter = `workspace_id=eq.${space}`;
  const [beginning, setBeginning] = useState(NOTHING);
  const { data, isLoading, isKnown, trouble, reload } = useLoader<ReadTasks>({
    key: workspaceId && `tasks-${workspaceId}-${isTrash ? 'trash' : 'live'}`,
    copy: {
      read: async () => {
        const newest = isTrash ? undefined : await readStoredNewest(space);
        if (newest) setBeginning(newest);
        return readStoredTasks(space, isTrash);
      },
      write: (read, known) => storeTasks(space, isTrash, read, known ?? null),
    },
    read: async (known) => {
      if (!known && !isTrash) setBeginning(await readNewestTasks(space));
      return readList(space, isTrash, known).finally(readOwnTasks);
    },
    tables: [
      { table: 'tasks', filter },
      { table: 'entity_assignees', filter },
    ],
    active,
  });

  const { tasks: readRows } = data ?? NOTHING;
  const { assignments: answers } = data ?? beginning;
  const assignments = useMemo(() => withQueuedInvitations(answers, ownTasks), [answers, ownTasks]);
  useEffect(() => void prepareSearch(readRows), [readRows]);
  useEffect(() => void readOwnTasks(), [readOwnTasks]);

  const tasks = useMemo(
    () => (isTrash || ownTasks.length === 0 ? readRows : dedupeById([...ownTasks, ...readRows])),
    [isTrash, ownTasks, readRows],
  );
  const newest = useMemo(() => {
    if (data || beginning.tasks.length === 0) return NOTHING.tasks;
    const open = dedupeById([...ownTasks, ...beginning.tasks]).filter(({ status }) => !isClosedTaskStatus(status));
    return sortTasks(open, 'all', 'created_desc');
  }, [data, ownTasks, beginning]);
  const assigneeIds = useMemo(() => assigneeIdsOf(assignments), [assignments]);
  return { tasks, newest, assignments, assigneeIds, refusals, isLoading, isKnown, trouble, reload };
}

async function readList(workspaceId: string, isTrash: boolean, known: ReadTasks | undefined): Promise<ReadTasks> {
  const [tasks, answers] = await Promise.all([
    readTasks(workspaceId, isTrash, known?.tasks ?? []),
    loadAssignmentMap(workspaceId, 'task'),
  ]);
  const assignments = await keepKnownAssignments(known?.assignments, answers);
  await removeOverlayRows(
    'tasks',
    workspaceId,
    tasks.map(({ id }) => id),
  );
  return tasks === known?.tasks && assignments === known.assignments ? known : { tasks, assignments };
}
