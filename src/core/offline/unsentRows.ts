import { roundQuantity } from '../text/formatQuantity.ts';
import { isBrowserOffline } from './connectivity.ts';
import { flushOfflineQueue, withFlushLock } from './flushQueue.ts';
import { cancelQueuedRow } from './heldEdits.ts';
import { orderQueuedMutations, rowKeyOf } from './queueOrder.ts';
import { getQueuedMutation, type OfflineMutation, readLiveMutations, updateQueuedMutation } from './queueStore.ts';
import { rowExists } from './replayInsert.ts';

// A row that the server does not have, perhaps because it refuses it. Only this device can mend it or take it back.

/** Takes the row back. False when it may be on the server: then it has to be deleted like any other. */
export const withdrawQueuedRow = (rowId: string): Promise<boolean> =>
  withFlushLock(async () => {
    const entries = await readLiveMutations();
    if (!(await findUnsentInsert(entries, rowId))) return false;
    // As on the server, the movements of an item outlive it, and so do the items of a section.
    for (const column of ['asset_id', 'section_id']) {
      for (const { id, payload } of entries.filter((entry) => entry.payload[column] === rowId)) {
        await updateQueuedMutation(id, { payload: { ...payload, [column]: null }, dependsOnRowId: undefined });
      }
    }
    await cancelQueuedRow(rowId);
    return true;
  });

/** Sends the row with these changes. False when the server has it; throws what the server has against it. */
export async function resendQueuedRow(rowId: string, patch: object): Promise<boolean> {
  const insertion = await withFlushLock(async () => {
    const entries = orderQueuedMutations(await readLiveMutations());
    const found = await findUnsentInsert(entries, rowId);
    if (!found) return null;
    // Edits that wait behind it would undo this one.
    const edits = entries.filter((entry) => entry.op === 'update' && entry.rowId === rowId);
    await updateQueuedMutation(found.id, { payload: { ...edits.reduce(withEdit, found.payload), ...patch } });
    for (const { id } of edits) await updateQueuedMutation(id, { status: 'done' });
    return found;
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

async function findUnsentInsert(
  entries: readonly OfflineMutation[],
  rowId: string,
): Promise<OfflineMutation | undefined> {
  const insertion = entries.find((entry) => entry.op === 'insert' && rowKeyOf(entry) === rowId);
  const mayHaveArrived = insertion && insertion.status !== 'pending';
  return mayHaveArrived && (isBrowserOffline() || (await rowExists(insertion))) ? undefined : insertion;
}
