import { useMemo, useSyncExternalStore } from 'react';
import { useWindowEvents } from '../events/useWindowEvents.ts';
import { type Loaded, useLoader } from '../live/useLoader.ts';
import { type WarehouseScope, warehouseOf } from './warehouseOwner.ts';
import type { WarehouseSnapshot } from './warehouseTypes.ts';

export interface ShownWarehouse extends WarehouseSnapshot, Omit<Loaded<unknown>, 'data' | 'change'> {
  /** The server has given all of it at some time. Totals of anything less would be wrong. */
  isComplete: boolean;
}

interface WarehouseOptions extends WarehouseScope {
  /** Follows what colleagues do. What is written on this device shows in any case. */
  live?: boolean;
}

const NO_OWNER = {
  subscribe: () => () => {},
  current: () => NOTHING,
};
const NOTHING: WarehouseSnapshot = { assets: [], sections: [], events: [] };

/** `readWarehouse` for a screen: the device's copy at once, then the server's. Each list stays the same until it changes. */
export function useWarehouse(
  workspaceId: string | null | undefined,
  { movements = false, live = false }: WarehouseOptions = {},
): ShownWarehouse {
  const owner = useMemo(() => (workspaceId ? warehouseOf(workspaceId) : null), [workspaceId]);
  const { subscribe, current } = owner ?? NO_OWNER;
  const rows = useSyncExternalStore(subscribe, current);

  const filter = `workspace_id=eq.${workspaceId}`;
  const tables = ['assets', 'asset_sections', ...(movements ? ['inventory_events'] : [])];
  // The rows are the owner's; the loader only knows whether they are there.
  const { data, isLoading, trouble, failure, reload } = useLoader({
    key: owner && `warehouse-${workspaceId}-${movements ? 'movements' : 'stock'}`,
    copy: { read: async () => (await owner?.open({ movements })) || null },
    read: async () => owner?.refresh({ movements }).then(() => true),
    tables: tables.map((table) => ({ table, filter })),
    active: live,
  });

  const follow = ({ workspaceId: changed }: { workspaceId?: string }) => {
    if (live && (!changed || changed === workspaceId)) void reload();
  };
  useWindowEvents({ 'doroz-warehouse-cache': follow, 'doroz-resources-cache': follow, 'doroz-offline-queue': follow });

  const isComplete = data === true;
  return useMemo(
    () => ({ ...rows, isComplete, isLoading, trouble, failure, reload }),
    [rows, isComplete, isLoading, trouble, failure, reload],
  );
}
