/*
 * Gathers what a period's reports need. The warehouse and the book come from the money data, while
 * the tasks are counted here by a loader that listens to their table. The events are filtered by
 * the period only to tell whether it is empty; the warehouse itself is handed on unfiltered. The
 * states of both sources end in one set of flags and one reload.
 */
import { useMemo } from 'react';
import { supabase } from '../../../core/backend/client.ts';
import { useLoader } from '../../../core/live/useLoader.ts';
import { usePacedFilter } from '../../../core/live/usePacedFilter.ts';
import { moscowDayEnd, moscowDayStart, periodTest, type ReportPeriod } from '../../../core/time/moscowDays.ts';
import type { InventoryEvent } from '../../../core/warehouse/warehouseTypes.ts';
import { useMoneyData } from '../money/useMoneyData.ts';

export interface TaskCounts {
  created: number;
  done: number;
}

/** The figures of a period, and the whole warehouse from which its reports are built. */
export function useReportData(workspaceId: string, period: ReportPeriod, active: boolean) {
  const { warehouse, book, hasFailed } = useMoneyData(workspaceId, period, active);
  // Both ends of the period are part of the key, so another period gets a count of its own.
  // Without a workspace the key is null.
  const tasks = useLoader({
    key: workspaceId ? `analytics-live-${workspaceId}-${period.from}-${period.to}` : null,
    read: () => countTasks(workspaceId, period),
    tables: [{ table: 'tasks', filter: `workspace_id=eq.${workspaceId}` }],
    active,
  });
  // Kept until the period changes, so that the paced filter gets the same test from one render to
  // the next.
  const isInPeriod = useMemo(() => {
    const holds = periodTest(period);
    return (event: InventoryEvent) => holds(event.created_at);
  }, [period]);
  // Only a period without tasks can be empty.
  const movements = usePacedFilter(warehouse.events, tasks.data?.created ? null : isInPeriod);

  const isOffline = tasks.trouble === 'offline';
  // While the movements are undefined, isEmpty stays false, so an unfinished filter does not pass
  // for an empty period.
  return {
    warehouse,
    /** Never that of the period chosen before. */
    book: book?.period === period ? book : undefined,
    tasks: isOffline ? undefined : tasks.data,
    isEmpty: !tasks.isLoading && !tasks.data?.created && movements?.length === 0 && Boolean(book?.totals),
    isOffline,
    hasFailed: hasFailed || tasks.trouble === 'failed',
    reload: () => Promise.all([warehouse.reload(), tasks.reload()]),
  };
}

/**
 * Asks for the exact number without fetching rows. A missing end leaves that side of the period
 * open. Done tasks are picked by the moment they were created, not by when they were finished.
 */
async function countTasks(workspaceId: string, { from, to }: ReportPeriod): Promise<TaskCounts> {
  const count = async (columns: { status?: string }) => {
    let query = supabase
      .from('tasks')
      .select('id', { count: 'exact', head: true })
      .match({ workspace_id: workspaceId, is_archived: false, ...columns });
    if (from) query = query.gte('created_at', moscowDayStart(from).toISOString());
    if (to) query = query.lte('created_at', moscowDayEnd(to).toISOString());
    const answer = await query;
    // Supabase returns its errors in the answer, so this one is thrown to reject the read.
    if (answer.error) throw new Error(answer.error.message);
    return answer.count ?? 0;
  };
  const [created, done] = await Promise.all([count({}), count({ status: 'done' })]);
  return { created, done };
}
