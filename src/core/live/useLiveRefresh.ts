/*
 * Joins several reasons to refresh a view into one runner: row changes, a timer, the return of the
 * application and being enabled again. The runner keeps refreshes from overlapping and skips them
 * while the view is disabled, the browser offline or the page hidden. Each source has its own
 * effect, so a change to one leaves the others running.
 */
import { useEffect, useLayoutEffect, useRef, useState } from 'react';
import { supabase } from '../backend/client.ts';
import { isBrowserOffline } from '../offline/connectivity.ts';
import { onAppResume } from './appResume.ts';
import { openRowChannel } from './openRowChannel.ts';
import {
  type ConnectionHint,
  createRefreshRunner,
  type LiveTable,
  pollingPeriod,
  tableSignature,
} from './refreshRunner.ts';

export interface LiveRefreshOptions {
  enabled?: boolean;
  /** Polling is a safety net; 0 switches it off. */
  intervalMs?: number;
  /**
   * Without it, or without tables, there is no subscription; polling and resumes still work.
   */
  channelName?: string;
  tables?: readonly LiveTable[];
  onRefresh: () => unknown;
  /** Refresh when the application comes back to the front. */
  resume?: boolean;
}

/** Keeps a view's rows fresh by row changes, polling and resumes. The view loads its first data itself. */
export function useLiveRefresh({
  enabled = true,
  intervalMs = 15_000,
  channelName,
  tables = [],
  onRefresh,
  resume = true,
}: LiveRefreshOptions): void {
  const latest = useRef({ enabled, tables, onRefresh });
  // Runs after every render and before the effects below, so they and the runner see the newest
  // values, and callers may pass a new `onRefresh` each time.
  useLayoutEffect(() => {
    latest.current = { enabled, tables, onRefresh };
  });
  // Made once per mounted view: a second runner would not know that the first is busy.
  const [run] = useState(() =>
    createRefreshRunner(
      () => latest.current.onRefresh(),
      () => latest.current.enabled && !isBrowserOffline() && document.visibilityState !== 'hidden',
    ),
  );

  // A string compares by content, so a new but equal array of tables does not subscribe again.
  const signature = tableSignature(tables);
  useEffect(() => {
    if (enabled && channelName && signature) return listen(channelName, latest.current.tables, run);
  }, [enabled, channelName, signature, run]);

  useEffect(() => {
    // The connection is looked at only when this effect runs, not at each tick.
    const period = enabled ? pollingPeriod(intervalMs, connectionHint()) : null;
    if (period === null) return;
    const timer = setInterval(run, period);
    return () => clearInterval(timer);
  }, [enabled, intervalMs, run]);

  useEffect(() => {
    if (enabled && resume) return onAppResume(run);
  }, [enabled, resume, run]);

  // Starts as the first value, so mounting refreshes nothing here; only a turn from disabled to
  // enabled does.
  const wasEnabled = useRef(enabled);
  useEffect(() => {
    if (enabled && !wasEnabled.current) void run();
    wasEnabled.current = enabled;
  }, [enabled, run]);
}

function listen(name: string, tables: readonly LiveTable[], onChange: () => void): () => void {
  const channel = openRowChannel(name);
  for (const { table, filter, event = '*' } of tables) {
    channel.on('postgres_changes', { event: event as '*', schema: 'public', table, filter }, onChange);
  }
  channel.subscribe((status) => {
    // Catches up on what changed before the subscription was in force.
    if (status === 'SUBSCRIBED') onChange();
  });
  return () => void supabase.removeChannel(channel);
}

/**
 * Undefined in browsers without this interface, which then poll at the ordinary floor.
 */
function connectionHint(): ConnectionHint | undefined {
  return (navigator as { connection?: ConnectionHint }).connection;
}
