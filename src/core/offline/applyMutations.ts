/*
 * Lays the queued writes of a workspace over a loaded snapshot, changing it in place. The entries
 * are replayed in queue order, and an inserted row joins the index at once, so that a later edit
 * in the queue finds it. The indexes hold the same row objects as the lists, which is why a change
 * made through an index shows in the document. Movements also shift the quantity of their asset,
 * while queued deletions leave the snapshot as it is.
 */
import { roundQuantity } from '../text/formatQuantity.ts';
import { correctedMovements } from '../warehouse/correctedMovements.ts';
import { withChosenKind, withKinds } from '../warehouse/kindsOfOldCopies.ts';
import { stockChange } from '../warehouse/stockVocabulary.ts';
import type { Asset, AssetSection, InventoryEvent, WarehouseSnapshot } from '../warehouse/warehouseTypes.ts';
import { orderQueuedMutations } from './queueOrder.ts';
import { type OfflineMutation, readLiveMutations } from './queueStore.ts';
import { isSameInstant } from './rowStamps.ts';

/**
 * Table names of the queue on the left, lists of the snapshot on the right; entries of other
 * tables are skipped.
 */
const LISTS = { assets: 'assets', asset_sections: 'sections', inventory_events: 'events' } as const;

type WarehouseRow = Asset | AssetSection | InventoryEvent;

/** Shows in a freshly loaded warehouse what this device has written and not yet sent. */
export async function applyPendingMutations(workspaceId: string, document: WarehouseSnapshot): Promise<void> {
  const entries = await readLiveMutations(workspaceId);
  if (entries.length > 0) applyMutations(document, orderQueuedMutations(entries));
}

function applyMutations(document: WarehouseSnapshot, entries: readonly OfflineMutation[]): void {
  const known = {
    assets: rowsById<WarehouseRow>(document.assets),
    sections: rowsById<WarehouseRow>(document.sections),
    events: rowsById<WarehouseRow>(document.events),
  };

  for (const { table, op, rowId, payload, addedQuantity, stampAfter } of entries) {
    const list = Object.hasOwn(LISTS, table) ? LISTS[table as keyof typeof LISTS] : undefined;
    if (!list) continue;
    const row = known[list].get(String(rowId ?? payload.id));
    // The row keeps the `updated_at` that the server gave it: the next edit is compared with that.
    const { updated_at: _, ...changes } = list === 'assets' ? withChosenKind(payload) : payload;

    if (op === 'insert' && !row) {
      // Copied, so that later edits of the row don't write into the queue entry's payload.
      const [added] = withKinds([{ ...payload } as unknown as WarehouseRow], document.sections);
      (document[list] as WarehouseRow[]).unshift(added);
      known[list].set(added.id, added);
      // Only a movement that the snapshot lacked moves stock here; one that was loaded already
      // takes the last branch.
      if (list === 'events') moveStock(known.assets as Map<string, Asset>, added as InventoryEvent);
    } else if (op === 'update' && row && list === 'events') {
      const events = known.events as Map<string, InventoryEvent>;
      // Each corrected movement is undone and then counted anew: if its stock change goes from 5
      // to 3, a stock of 20 becomes 15, then 18.
      for (const { before, after } of correctedMovements(row as InventoryEvent, changes, events.values())) {
        moveStock(known.assets as Map<string, Asset>, before, -1);
        moveStock(known.assets as Map<string, Asset>, after);
        Object.assign(events.get(before.id)!, after);
      }
    } else if (op !== 'delete' && row) {
      // Its answer may have been lost after it had arrived.
      const isCounted = isSameInstant((row as Asset).updated_at, stampAfter);
      // The amount goes on top of the loaded quantity: 10 with 4 added becomes 14. When the stamps
      // match, the loaded figure already contains it.
      if (addedQuantity && !isCounted) addQuantity(row as Asset, addedQuantity);
      Object.assign(row, op === 'insert' ? payload : changes);
    }
  }
}

function moveStock(assets: Map<string, Asset>, movement: InventoryEvent, sign: 1 | -1 = 1): void {
  const asset = assets.get(movement.asset_id ?? '');
  // A movement whose asset is not in the snapshot changes no stock.
  if (asset) addQuantity(asset, sign * stockChange(movement.event_type, movement.quantity_change));
}

function addQuantity(asset: Asset, amount: number): void {
  // A missing quantity counts as 0, and `Number` makes a text add up: "5" and 2 give 7, not "52".
  asset.quantity = roundQuantity(Number(asset.quantity ?? 0) + amount);
}

const rowsById = <Row extends { id: string }>(rows: Row[]): Map<string, Row> =>
  new Map(rows.map((row) => [row.id, row]));
