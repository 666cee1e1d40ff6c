import { useCallback, useEffect, useMemo, useRef, useState } from 'react';
import { useLiveRefresh } from '../../../core/live/useLiveRefresh.ts';
import { isBrowserOffline, onConnectivityChange } from '../../../core/offline/connectivity.ts';
import { dedupeById } from '../../../core/records/dedupeById.ts';
import type { AssigneeIdMap, AssignmentMap } from '../../../core/tasks/assignees/assigneeStates.ts';
import { loadAssignmentMap } from '../../../core/tasks/assignees/assignmentMap.ts';
import type { Task } from '../../../core/tasks/taskTypes.ts';
import { removeOverlayRows } from '../../../core/tasks/workItems/overlay.ts';
import { readTasks } from './readTasks.ts';
import { keepKnownAssignments, type ReadTasks, readStoredTasks, storeTasks } from './storedTasks.ts';
import { prepareSearch } from './taskSearchText.ts';
import { useOwnTasks } from './useOwnTasks.ts';

interface TaskListOptions {
  workspaceId: string | null;
  /** Its rows are on the screen: changes of others show at once. */
  active: boolean;
  /** The trash in place of the live tasks. */
  isTrash?: boolean;
}

export interface TaskList {
  tasks: readonly Task[];
  assignments: AssignmentMap;
  assigneeIds: AssigneeIdMap;
  isLoading: boolean;
  /** Why the rows may be old, Russian. */
  notice: string | null;
  reload: () => Promise<void>;
}

const OFFLINE_NOTICE = 'Нет интернета. Показаны сохранённые задачи и ваши локальные изменения.';
const FAILURE_NOTICE = 'Не удалось обновить задачи. Проверьте подключение и повторите загрузку.';
const NOTHING: ReadTasks = { tasks: [], assignments: new Map() };
/** Changes are announced; this is for an announcement that got lost. */
const POLL_MS = 60_000;

/** The tasks of a space: from the device at once, then from the server, with what is not sent yet in front. */
export function useTaskList({ workspaceId, active, isTrash = false }: TaskListOptions): TaskList {
  const [list, setList] = useState<ReadTasks | null>(null);
  const [notice, setNotice] = useState<string | null>(null);
  const [isLoading, setIsLoading] = useState(true);
  const { ownTasks, readOwnTasks } = useOwnTasks(workspaceId);
  const shown = useRef<ReadTasks | null>(null);
  const newestLoad = useRef(0);

  const load = useCallback(async () => {
    if (!workspaceId) return;
    const mine = ++newestLoad.current;
    const isOvertaken = () => mine !== newestLoad.current;
    const show = (read: ReadTasks) => {
      shown.current = read;
      setList(read);
      setIsLoading(false);
      void prepareSearch(read.tasks);
    };

    if (!shown.current) {
      const stored = await readStoredTasks(workspaceId, isTrash);
      if (isOvertaken()) return;
      if (stored) show(stored);
    }
    if (isBrowserOffline()) {
      await readOwnTasks();
      if (isOvertaken()) return;
      setNotice(OFFLINE_NOTICE);
      setIsLoading(false);
      return;
    }
    try {
      const known = shown.current;
      const [tasks, answers] = await Promise.all([
        readTasks(workspaceId, isTrash, known?.tasks ?? []),
        loadAssignmentMap(workspaceId, 'task'),
      ]);
      const assignments = keepKnownAssignments(known?.assignments, answers);
      if (isOvertaken()) return;
      await removeOverlayRows(
        'tasks',
        workspaceId,
        tasks.map(({ id }) => id),
      );
      await readOwnTasks();
      if (isOvertaken()) return;
      setNotice(null);
      if (tasks === known?.tasks && assignments === known.assignments) return;
      show({ tasks, assignments });
      void storeTasks(workspaceId, isTrash, { tasks, assignments }, known);
    } catch (failure) {
      if (isOvertaken()) return;
      console.error('Load tasks error:', failure);
      setNotice(isBrowserOffline() ? OFFLINE_NOTICE : FAILURE_NOTICE);
      setIsLoading(false);
    }
  }, [workspaceId, isTrash, readOwnTasks]);

  useEffect(() => {
    void load();
    const stop = onConnectivityChange(() => void load());
    return () => {
      stop();
      newestLoad.current += 1;
    };
  }, [load]);

  const filter = `workspace_id=eq.${workspaceId}`;
  useLiveRefresh({
    enabled: active && workspaceId !== null,
    channelName: `tasks-live-${workspaceId ?? 'none'}`,
    tables: [
      { table: 'tasks', filter },
      { table: 'entity_assignees', filter },
    ],
    intervalMs: POLL_MS,
    onRefresh: load,
  });

  const { tasks: readRows, assignments } = list ?? NOTHING;
  const tasks = useMemo(
    () => (isTrash || ownTasks.length === 0 ? readRows : dedupeById([...ownTasks, ...readRows])),
    [isTrash, ownTasks, readRows],
  );
  const assigneeIds = useMemo(
    () => new Map([...assignments].map(([id, states]) => [id, states.map(({ userId }) => userId)])),
    [assignments],
  );
  return { tasks, assignments, assigneeIds, isLoading, notice, reload: load };
}
