import { roundQuantity } from '../text/formatQuantity.ts';
import { isBrowserOffline } from './connectivity.ts';
import { flushOfflineQueue, withFlushLock } from './flushQueue.ts';
import { cancelQueuedMutation, cancelQueuedRow } from './heldEdits.ts';
import { orderQueuedMutations, rowKeyOf } from './queueOrder.ts';
import { getQueuedMutation, type OfflineMutation, readLiveMutations, updateQueuedMutation } from './queueStore.ts';
import { rowExists } from './replayInsert.ts';

// A row that the server does not have, perhaps because it refuses it. Only this device can mend it or take it back.

/** Takes the row back. False when it may be on the server: then it has to be deleted like any other. */
export async function withdrawQueuedRow(rowId: string): Promise<boolean> {
  const withdrawn = await holdUnsentRow(rowId, async (_, entries) => {
    // As on the server, the movements of an item outlive it, and so do the items of a section.
    for (const column of ['asset_id', 'section_id']) {
      for (const { id, payload } of entries.filter((entry) => entry.payload[column] === rowId)) {
        await updateQueuedMutation(id, { payload: { ...payload, [column]: null }, dependsOnRowId: undefined });
      }
    }
    await cancelQueuedRow(rowId);
  });
  return withdrawn !== null;
}

/** Sends the row with these changes. False when the server has it; throws what the server has against it. */
export async function resendQueuedRow(rowId: string, patch: object): Promise<boolean> {
  const insertion = await holdUnsentRow(rowId, async ({ id, payload }, entries) => {
    // Edits that wait behind it would undo this one.
    const edits = entries.filter((entry) => entry.op === 'update' && entry.rowId === rowId);
    await updateQueuedMutation(id, { status: 'pending', payload: { ...edits.reduce(withEdit, payload), ...patch } });
    for (const edit of edits) await updateQueuedMutation(edit.id, { status: 'done' });
  });
  if (!insertion) return false;

  await flushOfflineQueue(insertion.workspaceId);
  const sent = await getQueuedMutation(insertion.id);
  if (sent?.status === 'error' || sent?.status === 'conflict') throw new Error(sent.error);
  return true;
}

const withEdit = (row: OfflineMutation['payload'], { payload, addedQuantity = 0 }: OfflineMutation) => ({
  ...row,
  ...payload,
  ...(addedQuantity && { quantity: roundQuantity(Number(row.quantity) + addedQuantity) }),
});

/** Works on a row while nothing is being sent, and gives its insert; null, without any work, when it may have arrived. */
async function holdUnsentRow(
  rowId: string,
  work: (insertion: OfflineMutation, entries: readonly OfflineMutation[]) => Promise<void>,
): Promise<OfflineMutation | null> {
  const isInsert = (entry: OfflineMutation) => entry.op === 'insert' && rowKeyOf(entry) === rowId;
  // Most rows are on the server, and whoever changes them waits for nobody.
  const waiting = await readLiveMutations().catch(() => []);
  if (!waiting.some(isInsert)) return null;

  return withFlushLock(async () => {
    const entries = orderQueuedMutations(await readLiveMutations());
    const insertion = entries.find(isInsert);
    if (!insertion || (await hasArrived(insertion))) return null;
    await work(insertion, entries);
    return insertion;
  });
}

async function hasArrived(insertion: OfflineMutation): Promise<boolean> {
  if (insertion.status === 'pending') return false;
  if (isBrowserOffline()) return true;
  const isThere = await rowExists(insertion);
  // Sent once more after the row was deleted, it would bring it back.
  if (isThere) await cancelQueuedMutation(insertion.id);
  return isThere;
}
