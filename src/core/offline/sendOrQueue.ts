import { isNetworkFailure } from '../errors/networkFailure.ts';
import { isBrowserOffline } from './connectivity.ts';
import { enqueueMutation, type NewMutation } from './enqueueMutation.ts';
import { itemsMovedBy, rowKeyOf } from './queueOrder.ts';
import { queueOwner, readLiveMutations } from './queueStore.ts';

/**
 * Sends a write at once and gives its answer, or keeps it on the device and gives null: without a network, behind
 * earlier writes of the same rows, and when the connection breaks before the answer came. The server may have taken
 * the write then; the replay finds out.
 */
export async function sendOrQueue<Answer>(
  mutation: NewMutation,
  send: () => Promise<Answer>,
  neededRowIds: readonly unknown[] = [],
): Promise<Answer | null> {
  if (isBrowserOffline() || (await isHeldUp(mutation, neededRowIds))) {
    await enqueueMutation(mutation);
    return null;
  }
  // The write may be what finds out that its person's session has ended.
  const owner = await queueOwner();
  try {
    return await send();
  } catch (error) {
    if (!isNetworkFailure(error)) throw error;
    await enqueueMutation(mutation, { wasSent: true, owner });
    return null;
  }
}

/**
 * An edit that the server has refused holds no later one up, an insert does: the row is not there yet. An item waits for
 * the corrections of its movements: whoever counts it has seen them. It is deleted behind its movements, which would find
 * no item any more.
 */
async function isHeldUp({ workspaceId, rowId, op }: NewMutation, neededRowIds: readonly unknown[]): Promise<boolean> {
  const rows = [rowId, ...neededRowIds].filter(Boolean);
  const waiting = await readLiveMutations(workspaceId).catch(() => []);
  return waiting.some((entry) => {
    const writesRow = rows.includes(rowKeyOf(entry));
    if (entry.status === 'error') return writesRow && entry.op === 'insert';
    const movesItem = itemsMovedBy(entry).some((item) => rows.includes(item));
    return writesRow || (movesItem && (entry.op === 'update' || op === 'delete'));
  });
}
