import { useWindowEvents } from '../../core/events/useWindowEvents.ts';
import { useLoader } from '../../core/live/useLoader.ts';
import { rowKeyOf } from '../../core/offline/queueOrder.ts';
import { type OfflineMutation, readLiveMutations } from '../../core/offline/queueStore.ts';

/**
 * The ids of the movements that wait on this device. They are their author's to take back, whatever his rights: the
 * server may refuse them for good.
 */
export function useUnsentMovements(workspaceId: string): ReadonlySet<string> | undefined {
  const { data, reload } = useLoader({
    key: `unsent-movements-${workspaceId}`,
    read: async () => new Set((await readLiveMutations(workspaceId)).filter(isNewMovement).map(rowKeyOf)),
    worksOffline: true,
  });
  useWindowEvents({ 'doroz-offline-queue': () => void reload() });
  return data;
}

const isNewMovement = ({ table, op }: OfflineMutation) => table === 'inventory_events' && op === 'insert';
