import { useWindowEvents } from '../../core/events/useWindowEvents.ts';
import { useLoader } from '../../core/live/useLoader.ts';
import { rowKeyOf } from '../../core/offline/queueOrder.ts';
import { type OfflineMutation, readLiveMutations } from '../../core/offline/queueStore.ts';
import { refusalOf } from '../../core/offline/refusals.ts';

/**
 * The movements that wait on this device, by their ids, and what the server has against them. Their author may take
 * them back, whatever rights are left: the server may refuse them for good.
 */
export function useUnsentMovements(workspaceId: string): ReadonlyMap<string, string> | undefined {
  const { data, reload } = useLoader({
    key: `unsent-movements-${workspaceId}`,
    read: async () => new Map((await readLiveMutations(workspaceId)).filter(isNewMovement).map(withRefusal)),
    worksOffline: true,
  });
  useWindowEvents({ 'doroz-offline-queue': () => void reload() });
  return data;
}

const isNewMovement = ({ table, op }: OfflineMutation) => table === 'inventory_events' && op === 'insert';
const withRefusal = (entry: OfflineMutation): [string, string] => [rowKeyOf(entry), refusalOf(entry)];
