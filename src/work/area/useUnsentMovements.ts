import { rowKeyOf } from '../../core/offline/queueOrder.ts';
import type { OfflineMutation } from '../../core/offline/queueStore.ts';
import { refusalOf } from '../../core/offline/refusals.ts';
import { useQueuedWrites } from '../../core/offline/useQueuedWrites.ts';

/** The movements that wait on this device, and what the server has against them. */
export const useUnsentMovements = (workspaceId: string) => useQueuedWrites(workspaceId, 'movements', newMovements);

const newMovements = (waiting: OfflineMutation[]) =>
  new Map(
    waiting
      .filter(({ table, op }) => table === 'inventory_events' && op === 'insert')
      .map((entry) => [rowKeyOf(entry), refusalOf(entry)]),
  );
