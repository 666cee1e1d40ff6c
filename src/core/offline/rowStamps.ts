import { rowKeyOf } from './queueOrder.ts';
import { type OfflineMutation, type RowStamps, readMutations } from './queueStore.ts';

/** Whether two texts name the same instant; the server writes "+00:00" where the device writes "Z". */
export const isSameInstant = (a: string | null | undefined, b: string | null | undefined): boolean =>
  Boolean(a && b) && Date.parse(String(a)) === Date.parse(String(b)) && microsecondsOf(a) === microsecondsOf(b);

/** Those within the millisecond, which dates leave out. The server leaves out the zeros at their end. */
const microsecondsOf = (time: unknown): number => Number(`0.${/\.\d{3}(\d+)/.exec(String(time))?.[1] ?? 0}`);

/** The row whose `updated_at` an entry moves: its own, or for a movement its item's. */
export const stampedRowOf = (entry: OfflineMutation): string =>
  entry.table === 'inventory_events' ? String(entry.itemId ?? entry.payload.asset_id ?? '') : rowKeyOf(entry);

/**
 * The `updated_at` that the server's row has if only this device changed it since the given one. Each write of the
 * queue moved the row's stamp; following them tells the device's own changes from those of others.
 */
function followOwnWrites(stamp: string, writes: readonly RowStamps[]): string {
  let reached = stamp;
  const ahead = new Set(writes);
  for (;;) {
    const next = [...ahead].find((write) => write.stampAfter && isSameInstant(write.stampBefore, reached));
    if (!next?.stampAfter) return reached;
    ahead.delete(next);
    reached = next.stampAfter;
  }
}

/** The version that this device's own writes have made of the one that it had seen. */
export const versionAfterOwnWrites = async (rowId: string, seen: string, userId: string): Promise<string> =>
  followOwnWrites(seen, await ownWritesOf(rowId, userId));

/** The writes of this device that have reached the row. */
async function ownWritesOf(rowId: string, userId: string): Promise<RowStamps[]> {
  const done = await readMutations(['done']);
  return done
    .filter((entry) => entry.userId === userId)
    .flatMap((entry) => entry.movedItems ?? [{ ...entry, rowId: stampedRowOf(entry) }])
    .filter((write) => write.stampAfter && write.rowId === rowId);
}
