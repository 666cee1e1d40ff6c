import { useCallback, useEffect, useRef, useState } from 'react';
import type { ActivityLogEntry } from '../../../core/activity/describeActivity.ts';
import { supabase } from '../../../core/backend/client.ts';
import { useLiveRefresh } from '../../../core/live/useLiveRefresh.ts';

const ENTRIES_MAX = 50;

/** What was done to a task, the newest first; null until it was read once. */
export function useTaskHistory(taskId: string): readonly ActivityLogEntry[] | null {
  const [entries, setEntries] = useState<readonly ActivityLogEntry[] | null>(null);
  const newestLoad = useRef(0);

  const load = useCallback(async () => {
    const number = ++newestLoad.current;
    const { data } = await supabase
      .from('activity_log')
      .select('*')
      .eq('entity_type', 'task')
      .eq('entity_id', taskId)
      .order('created_at', { ascending: false })
      .limit(ENTRIES_MAX)
      .returns<ActivityLogEntry[]>();
    if (number === newestLoad.current) setEntries((present) => data ?? present ?? []);
  }, [taskId]);

  useEffect(() => {
    void load();
    return () => {
      newestLoad.current++;
    };
  }, [load]);
  useLiveRefresh({
    channelName: `task-card-${taskId}`,
    tables: [
      { table: 'activity_log', filter: `entity_id=eq.${taskId}` },
      { table: 'tasks', filter: `id=eq.${taskId}` },
      { table: 'entity_assignees', filter: `entity_id=eq.${taskId}` },
    ],
    onRefresh: load,
  });
  return entries;
}
