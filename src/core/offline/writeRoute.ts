import { isBrowserOffline } from './connectivity.ts';
import { rowKeyOf } from './queueOrder.ts';
import { readLiveMutations } from './queueStore.ts';

/**
 * Whether a write has to wait in the queue: without a network, or behind earlier writes of the same rows, which must
 * not arrive after it. An edit that the server has refused holds nothing up.
 */
export async function goesThroughQueue(workspaceId: string, ...rowIds: unknown[]): Promise<boolean> {
  if (isBrowserOffline()) return true;
  const waiting = await readLiveMutations(workspaceId).catch(() => []);
  return waiting.some(
    (entry) => rowIds.includes(rowKeyOf(entry)) && (entry.op === 'insert' || entry.status !== 'error'),
  );
}
