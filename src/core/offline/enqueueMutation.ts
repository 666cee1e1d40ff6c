import { newUuid } from '../records/ids.ts';
import { isBrowserOffline } from './connectivity.ts';
import { addMutation, type OfflineMutation, queueOwner } from './queueStore.ts';
import { assertOnlineForTeamWrite } from './teamGuard.ts';

export type NewMutation = Omit<OfflineMutation, 'id' | 'createdAt' | 'status' | 'userId'>;

/** Keeps a write on the device until the network takes it. One that `wasSent` may have reached the server already. */
export async function enqueueMutation(
  input: NewMutation,
  { wasSent = false }: { wasSent?: boolean } = {},
): Promise<OfflineMutation> {
  if (input.table === 'problems') throw new Error('Действия с проблемами отключены.');
  assertOnlineForTeamWrite(input.workspaceId, input.table);
  const userId = await queueOwner();
  if (!userId) throw new Error('Войдите, чтобы сохранить изменения.');

  const entry: OfflineMutation = {
    ...input,
    payload: input.op === 'insert' ? withRowId(input) : input.payload,
    id: newUuid(),
    createdAt: nextCreatedAt(),
    status: wasSent ? 'syncing' : 'pending',
    // Only a write that was sent can be known by the stamp it left.
    stampAfter: wasSent ? input.stampAfter : undefined,
    userId,
  };
  await addMutation(entry);
  announceQueue({ workspaceId: entry.workspaceId, draft: isBrowserOffline() });
  return entry;
}

export const announceQueue = (detail: Record<string, unknown>): boolean =>
  window.dispatchEvent(new CustomEvent('doroz-offline-queue', { detail }));

/** By its id an insert is recognised when it is sent a second time. */
const withRowId = ({ payload, rowId }: NewMutation) => ({ ...payload, id: payload.id ?? rowId ?? newUuid() });

const CLOCK_KEY = 'doroz_queue_clock';

/** Rises strictly, also between tabs, within one millisecond and after the device's clock was set back. */
function nextCreatedAt(): string {
  const next = Math.max(Date.now(), Number(localStorage.getItem(CLOCK_KEY)) + 1);
  localStorage.setItem(CLOCK_KEY, String(next));
  return new Date(next).toISOString();
}
