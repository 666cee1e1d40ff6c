/*
 * Reads a space's warehouse and shapes it for the stock section: the goods to list, a lookup over
 * all items, the sections, and one loading state each for balances and movements. The assets feed
 * the filter, the map and the sections, which are kept between renders as long as their inputs are
 * the same. The movements' state builds on that of the balances, never the other way round.
 */
import { useMemo } from 'react';
import { supabase } from '../../../core/backend/client.ts';
import { useLoader } from '../../../core/live/useLoader.ts';
import { usePacedFilter } from '../../../core/live/usePacedFilter.ts';
import { isStockItem } from '../../../core/warehouse/stockItems.ts';
import { stockSections } from '../../../core/warehouse/stockSections.ts';
import { useWarehouse } from '../../../core/warehouse/useWarehouse.ts';
import type { Asset } from '../../../core/warehouse/warehouseTypes.ts';

export type StockData = ReturnType<typeof useStockData>;

/**
 * One shared array, so that consumers get the same reference on each render while the goods are
 * still being prepared.
 */
const NO_ITEMS: readonly Asset[] = [];

const isListed = (item: Asset): boolean => !item.is_archived && isStockItem(item);

/** The goods of a space and their movements. The balances never wait for the movements, which may be very many. */
export function useStockData(workspaceId: string, active: boolean) {
  const stock = useWarehouse(workspaceId, { movements: true, live: active });
  // The result is not used here; the call is made for its effect on the server. An empty workspace
  // id gives a null key.
  useLoader({
    key: workspaceId || null,
    read: async () => supabase.rpc('ensure_asset_sections', { p_workspace_id: workspaceId }),
  });

  const { assets, events, deletedItems, missingDay, trouble, reload } = stock;
  const sections = useMemo(() => stockSections(stock.sections, assets), [stock.sections, assets]);
  const goods = usePacedFilter(assets, isListed);
  const itemsById = useMemo(() => {
    const items = new Map<string, Asset>();
    for (const item of assets) items.set(item.id, item);
    return items;
  }, [assets]);

  // `goods` has no value until the filter has delivered its first result, and that wait counts as
  // loading too, or an empty list would pass for an empty stock.
  const isLoading = stock.isLoading || !goods;
  return {
    workspaceId,
    /** Accounts, debts and archived items too. */
    assets,
    itemsById,
    goods: goods ?? NO_ITEMS,
    /** Those for goods. */
    sections,
    events,
    deletedItems,
    missingDay,
    reload,
    balancesState: { isLoading, isKnown: stock.isKnown, trouble, reload },
    movementsState: {
      isLoading: isLoading || (events.length === 0 && missingDay !== '' && !trouble),
      isKnown: events.length > 0 || missingDay === '',
      trouble,
      reload,
    },
  };
}
