import { emit } from '../events/windowEvents.ts';
import { newUuid } from '../records/ids.ts';
import { deviceValues } from '../storage/storedValues.ts';
import { isBrowserOffline } from './connectivity.ts';
import { addMutation, type OfflineMutation, queueOwner } from './queueStore.ts';
import { assertOnlineForTeamWrite } from './teamGuard.ts';

export type NewMutation = Omit<OfflineMutation, 'id' | 'createdAt' | 'status' | 'userId'>;

/** Keeps a write on the device until the network takes it. One that `wasSent` may have reached the server already. */
export async function enqueueMutation(
  input: NewMutation,
  { wasSent = false, owner }: { wasSent?: boolean; owner?: string | null } = {},
): Promise<OfflineMutation> {
  if (input.table === 'problems') throw new Error('Действия с проблемами отключены.');
  assertOnlineForTeamWrite(input.workspaceId, input.table);
  const userId = owner ?? (await queueOwner());
  if (!userId) throw new Error('Войдите, чтобы сохранить изменения.');

  const entry: OfflineMutation = {
    ...input,
    payload: input.op === 'insert' ? withRowId(input) : input.payload,
    id: newUuid(),
    createdAt: nextCreatedAt(),
    status: wasSent ? 'syncing' : 'pending',
    // Only a write that was sent can be known by the stamp it left, and led there from the version that was seen.
    ...(wasSent ? { stampBefore: input.baseUpdatedAt ?? undefined } : { stampAfter: undefined }),
    userId,
  };
  await addMutation(entry);
  emit('doroz-offline-queue', { workspaceId: entry.workspaceId, draft: isBrowserOffline() });
  return entry;
}

/** By its id an insert is recognised when it is sent a second time. */
const withRowId = ({ payload, rowId }: NewMutation) => ({ ...payload, id: payload.id ?? rowId ?? newUuid() });

const CLOCK_KEY = 'doroz_queue_clock';
let latest = 0;

/**
 * Rises strictly, also between tabs, within one millisecond and after the device's clock was set back. A device knows its
 * own write by it: the microseconds are drawn, or that of somebody else in the same millisecond would pass for it.
 */
export function nextCreatedAt(): string {
  latest = Math.max(Date.now(), latest + 1, Number(deviceValues.read(CLOCK_KEY)) + 1);
  deviceValues.write(CLOCK_KEY, String(latest));
  const microseconds = String(1 + Math.floor(Math.random() * 999)).padStart(3, '0');
  return new Date(latest).toISOString().replace('Z', `${microseconds}Z`);
}
