import { useMemo, useSyncExternalStore } from 'react';
import { useWindowEvents } from '../events/useWindowEvents.ts';
import { type Loaded, useLoader } from '../live/useLoader.ts';
import { type HeldWarehouse, NOTHING_HELD } from './heldWarehouse.ts';
import type { WarehouseScope } from './refreshWarehouse.ts';
import { warehouseOf } from './warehouseOwner.ts';

export interface ShownWarehouse extends HeldWarehouse, Omit<Loaded<unknown>, 'data' | 'change'> {}

interface WarehouseOptions extends WarehouseScope {
  /** Follows what colleagues do. What is written on this device shows in any case. */
  live?: boolean;
}

const NO_OWNER = {
  subscribe: () => () => {},
  current: () => NOTHING_HELD,
};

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
  const { isLoading, trouble, failure, reload } = useLoader({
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

  return useMemo(
    () => ({ ...rows, isLoading: isLoading && !rows.hasStock, trouble, failure, reload, isKnown: rows.hasStock }),
    [rows, isLoading, trouble, failure, reload],
  );
}
