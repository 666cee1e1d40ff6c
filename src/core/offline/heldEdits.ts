import { emit } from '../events/windowEvents.ts';
import { isBrowserOffline } from './connectivity.ts';
import { flushOfflineQueue } from './flushQueue.ts';
import { rowKeyOf } from './queueOrder.ts';
import { getQueuedMutation, readLiveMutations, updateQueuedMutation } from './queueStore.ts';

/** In the description of a task that stands for an offline edit waiting for confirmation. */
const HOLD_MARKER = /doroz-hold:([0-9a-f-]{36})/i;

/** The queue entry that a held task stands for. */
export const findHoldMarker = (description: string | null | undefined): string | undefined =>
  description?.match(HOLD_MARKER)?.[1];

export const stripHoldMarker = (description: string): string =>
  description.replace(new RegExp(HOLD_MARKER, 'gi'), '').trim();

/** Sends a held edit after its confirmation. */
export async function sendQueuedToTeam(entryId: string): Promise<void> {
  if (isBrowserOffline()) throw new Error('Нужна сеть, чтобы отправить в команду.');
  const entry = await getQueuedMutation(entryId);
  if (!entry) throw new Error('Очередь не на этом устройстве — подтвердите там, где правили офлайн.');

  await updateQueuedMutation(entryId, { status: 'pending' });
  await flushOfflineQueue(entry.workspaceId);
  const sent = await getQueuedMutation(entryId);
  if (sent?.status === 'error' || sent?.status === 'conflict') {
    throw new Error('Не удалось отправить в команду. Попробуйте ещё раз.');
  }
}

/** Takes a waiting write back: it will not be sent. */
export async function cancelQueuedMutation(entryId: string): Promise<void> {
  await updateQueuedMutation(entryId, { status: 'done', error: 'cancelled' });
  emit('doroz-offline-queue', { cancelled: entryId });
}

/** Takes back everything that waits for a row, for one that never reached the server. */
export async function cancelQueuedRow(rowId: string): Promise<void> {
  const entries = await readLiveMutations();
  for (const { id } of entries.filter((entry) => rowKeyOf(entry) === rowId)) await cancelQueuedMutation(id);
}
