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
let latest = 0;

/** Rises strictly, also between tabs, within one millisecond and after the device's clock was set back. */
function nextCreatedAt(): string {
  latest = Math.max(Date.now(), latest + 1);
  try {
    latest = Math.max(latest, Number(localStorage.getItem(CLOCK_KEY)) + 1);
    localStorage.setItem(CLOCK_KEY, String(latest));
  } catch {
    // A full or forbidden storage costs no write; the times then rise within this tab.
  }
  return new Date(latest).toISOString();
}
