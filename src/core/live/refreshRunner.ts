/**
 * Runs a view's refresh, never twice at a time: whatever asks during a run leads to exactly one more run after it.
 * `mayRun` is asked before each.
 */
export function createRefreshRunner(refresh: () => unknown, mayRun: () => boolean): () => Promise<void> {
  let running = false;
  let wanted = false;

  return async function run(): Promise<void> {
    if (!mayRun()) return;
    if (running) {
      wanted = true;
      return;
    }
    running = true;
    do {
      wanted = false;
      try {
        await refresh();
      } catch {
        // The view reports its own failures; the next change or poll tries again.
      }
    } while (wanted && mayRun());
    running = false;
  };
}

export interface LiveTable {
  table: string;
  /** Such as `workspace_id=eq.<id>`. */
  filter?: string;
  event?: '*' | 'INSERT' | 'UPDATE' | 'DELETE';
}

/** Tells whether two lists ask for the same changes, whatever their order. */
export function tableSignature(tables: readonly LiveTable[]): string {
  return tables
    .map(({ table, filter = '', event = '*' }) => `${table}|${filter}|${event}`)
    .sort()
    .join(';');
}

const POLL_FLOOR_MS = 15_000;
const SLOW_POLL_FLOOR_MS = 30_000;

export interface ConnectionHint {
  saveData?: boolean;
  effectiveType?: string;
}

/** How often to poll: never more often than the connection bears, null for not at all. */
export function pollingPeriod(asked: number, connection?: ConnectionHint): number | null {
  if (!(asked >= 250)) return null;
  const isSlow = connection?.saveData || /^(slow-2g|2g|3g)$/.test(connection?.effectiveType ?? '');
  return Math.max(asked, isSlow ? SLOW_POLL_FLOOR_MS : POLL_FLOOR_MS);
}
