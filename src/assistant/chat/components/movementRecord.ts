/*
 * Reads inventory movements by id, from the server or from the device's cached list, and restates
 * the one that a correction targets in the fields of a proposal. useCorrectedMovement hands
 * readMovement to useCardRecord, then pairs the row with its warehouse item to express the amount
 * in the currency of the books. It gives undefined until there is a row.
 */
import { supabase } from '../../../core/backend/client.ts';
import { stripTaskNoteVudo } from '../../../core/tasks/materials/taskNote.ts';
import { deletedItemOf } from '../../../core/warehouse/deletedItem.ts';
import { useWarehouse } from '../../../core/warehouse/useWarehouse.ts';
import { loadCachedList } from '../../../core/warehouse/warehouseCache.ts';
import type { InventoryEvent } from '../../../core/warehouse/warehouseTypes.ts';
import type { PendingAction } from '../../engine/actions/chatRecords.ts';
import type { ActionPayload } from '../../engine/orchestrator/requestTypes.ts';
import { amountInBooks } from '../executor/spokenMoney.ts';
import { readTogether } from './cardRecords.ts';
import { useCardRecord } from './useCardRecord.ts';

export const readMovement = readTogether<InventoryEvent>({
  async readRows(ids) {
    const { data, error } = await supabase
      .from('inventory_events')
      .select('*')
      .in('id', ids)
      .returns<InventoryEvent[]>();
    // Thrown, so that a failed read is not taken for an answer without rows.
    if (error) throw error;
    return data;
  },
  readOnDevice: async (workspaceId, ids) =>
    (await loadCachedList(workspaceId, 'events')).filter(({ id }) => ids.includes(id)),
});

/** The movement that a proposal corrects, as it stands, in the fields of the proposal. */
export function useCorrectedMovement({ type, payload, workspace_id }: PendingAction): ActionPayload | undefined {
  // For other action types the id is null, which leaves useCardRecord without a key, so nothing is
  // read while the hooks still run in the same order.
  const id = type === 'UPDATE_INVENTORY_EVENT_DRAFT' ? String(payload.id) : null;
  const { row } = useCardRecord(id, readMovement, String(workspace_id));
  const workspaceId = row?.workspace_id || String(workspace_id);
  const { assets } = useWarehouse(id && workspaceId);
  if (!row) return undefined;
  const { event_type, asset_name, source_location, target_location, created_at } = row;
  // An item that has left the list is rebuilt from the row, so the amount can still be expressed.
  const item = assets.find((asset) => asset.id === row.asset_id) ?? deletedItemOf(row);
  return {
    ...{ event_type, asset_name, source_location, target_location, created_at },
    note: stripTaskNoteVudo(row.note),
    ...amountInBooks(row.quantity_change, item, workspaceId),
  };
}
