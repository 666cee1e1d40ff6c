import { distinctIds } from '../records/ids.ts';
import { isLiveMutation, type OfflineMutation } from './queueStore.ts';

/** The id of the row that an entry writes; empty when it names none. */
export const rowKeyOf = ({ rowId, payload }: OfflineMutation): string => String(rowId ?? payload.id ?? '').trim();

/** The items whose balance the entry of a movement changes. */
export const itemsMovedBy = ({ payload, itemId, itemIds = [], movedItems = [] }: OfflineMutation): string[] =>
  distinctIds([payload.asset_id as string, itemId, ...itemIds, ...movedItems.map(({ rowId }) => rowId)]);

/** Earlier versions did not keep which items a correction moves. */
export const movesUnknownItems = ({ table, op, itemIds, movedItems }: OfflineMutation): boolean =>
  table === 'inventory_events' && op === 'update' && !itemIds && !movedItems;

/** The live entries, oldest first, each after the entry that it depends on. A circle is cut where it closes. */
export function orderQueuedMutations(entries: readonly OfflineMutation[]): OfflineMutation[] {
  const byTime = entries.filter(isLiveMutation).sort((a, b) => (a.createdAt < b.createdAt ? -1 : 1));
  const inserts = mapInserts(byTime);
  const ordered = new Set<OfflineMutation>();
  const open = new Set<OfflineMutation>();

  for (const entry of byTime) {
    // Chains of dependencies are walked with a stack of their own: thousands of links must not overflow the engine's.
    const chain = [entry];
    while (chain.length > 0) {
      const last = chain[chain.length - 1];
      const needed = last.dependsOnRowId ? inserts.get(last.dependsOnRowId.trim()) : undefined;
      open.add(last);
      if (needed && !open.has(needed)) {
        chain.push(needed);
        continue;
      }
      if (needed) ordered.add(needed);
      ordered.add(last);
      chain.pop();
    }
  }
  return [...ordered];
}

/** What waits for a row waits for its insert. An edit made later goes later, also when only that one is left. */
function mapInserts(byTime: OfflineMutation[]): Map<string, OfflineMutation> {
  const rows = new Map<string, OfflineMutation>();
  for (const entry of byTime) {
    const key = rowKeyOf(entry);
    if (key && entry.op === 'insert' && !rows.has(key)) rows.set(key, entry);
  }
  return rows;
}
