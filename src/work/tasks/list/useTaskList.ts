import { useEffect, useMemo, useState } from 'react';
import { useWindowEvents } from '../../../core/events/useWindowEvents.ts';
import { type Loaded, useLoader } from '../../../core/live/useLoader.ts';
import { dedupeById } from '../../../core/records/dedupeById.ts';
import {
  type AssigneeIdMap,
  type AssignmentMap,
  withQueuedInvitations,
} from '../../../core/tasks/assignees/assigneeStates.ts';
import { assigneeIdsOf } from '../../../core/tasks/assignees/assignmentMap.ts';
import { type ReadTasks, readStoredTasks } from '../../../core/tasks/tasksOnDevice.ts';
import type { Task } from '../../../core/tasks/taskTypes.ts';
import { isClosedTaskStatus } from '../../../core/tasks/workItems/workflow.ts';
import { readNewestTasks } from './readTasks.ts';
import { readStoredNewest, storeTasks } from './storedTasks.ts';
import { readTaskList } from './takeInTasks.ts';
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
  const { data, isLoading, isKnown, trouble, reload, change } = useLoader<ReadTasks>({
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
      return readTaskList(space, isTrash, known).finally(readOwnTasks);
    },
    tables: [
      { table: 'tasks', filter },
      { table: 'entity_assignees', filter },
    ],
    active,
  });

  useWindowEvents({
    async 'doroz-tasks-taken-in'({ workspaceId: changed }) {
      if (active || isTrash || changed !== workspaceId) return;
      const stored = await readStoredTasks(space, isTrash);
      if (stored) change(() => stored);
    },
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
