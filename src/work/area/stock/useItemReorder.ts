/*
 * Keeps the state of one drag and derives the blocks to show from it. Hold events set the item and
 * its target, the preview is computed from both, and a drop saves the order and reloads the stock
 * before the state is cleared.
 */
import { useMemo, useState } from 'react';
import { tx } from '../../../core/i18n/translate.ts';
import { useAction } from '../../../ui/controls/useAction.ts';
import type { ItemDropTarget } from './itemDropTarget.ts';
import { saveItemOrder } from './stockActions.ts';
import { type StockGroup, withItemAt } from './stockGroups.ts';
import { type DragHandlers, useLongPressDrag } from './useLongPressDrag.ts';
import type { StockData } from './useStockData.ts';

interface Drag {
  itemId: string;
  target: ItemDropTarget | null;
}

/** Dragging an item to another place. It stands there from the first hint until the server's order has come back. */
export function useItemReorder(stock: StockData, groups: readonly StockGroup[], canEdit: boolean) {
  const [drag, setDrag] = useState<Drag | null>(null);
  const { isBusy: isSaving, run } = useAction();

  const handlers: DragHandlers = {
    onHoldStart: (itemId) => setDrag({ itemId, target: null }),
    // A hint that comes without a drag leaves the state at null.
    onHoldHint: (target) => setDrag((held) => held && { ...held, target }),
    async onHoldEnd(itemId, target) {
      if (target) {
        await run(tx('Не удалось переместить'), async () => {
          await saveItemOrder(stock.assets, itemId, target);
          await stock.reload();
        });
      }
      setDrag(null);
    },
  };
  // No handlers are passed while an order is being saved.
  const listProps = useLongPressDrag(canEdit && !isSaving ? handlers : null);

  const shown = useMemo(() => {
    // If the item is no longer in the blocks, they are shown unchanged.
    const held = drag?.target && groups.flatMap(({ items }) => items.find(({ id }) => id === drag.itemId) ?? []).at(0);
    return held && drag.target ? withItemAt(groups, held, drag.target) : groups;
  }, [groups, drag]);
  // `drag` is hidden during saving, but the list stays busy until the state is cleared.
  return { groups: shown, drag: isSaving ? null : drag, listProps: { ...listProps, 'aria-busy': drag !== null } };
}
