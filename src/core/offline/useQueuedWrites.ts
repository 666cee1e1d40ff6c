import { useWindowEvents } from '../events/useWindowEvents.ts';
import { useLoader } from '../live/useLoader.ts';
import { type OfflineMutation, readLiveMutations } from './queueStore.ts';

/**
 * Something of what waits on this device for a space, by the ids of its rows. Their author may take it back, whatever
 * rights are left: the server may refuse it for good.
 */
export function useQueuedWrites(
  workspaceId: string | null,
  name: string,
  gather: (waiting: OfflineMutation[]) => ReadonlyMap<string, string>,
): ReadonlyMap<string, string> | undefined {
  const { data, reload } = useLoader({
    key: workspaceId && `queued-${name}-${workspaceId}`,
    read: async () => gather(await readLiveMutations(workspaceId ?? '')),
    worksOffline: true,
  });
  useWindowEvents({ 'doroz-offline-queue': () => void reload() });
  return data;
}
