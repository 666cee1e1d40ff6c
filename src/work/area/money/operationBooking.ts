import { logActivity } from '../../../core/activity/logActivity.ts';
import { supabase } from '../../../core/backend/client.ts';
import { moneyUnitFor } from '../../../core/money/currencies.ts';
import { isBrowserOffline } from '../../../core/offline/connectivity.ts';
import { newUuid } from '../../../core/records/ids.ts';
import { createInventoryBatch } from '../../../core/warehouse/movements.ts';
import { readWarehouse } from '../../../core/warehouse/readWarehouse.ts';
import type { PlannedOperation } from './operationForm.ts';

/**
 * Books the operations of one form. Every try gives its movements the same ids until the server is known to have them,
 * so that money never moves twice for an answer that was lost.
 */
export function createOperationBooking(workspaceId: string) {
  let ids = [newUuid(), newUuid()];
  let unconfirmed: PlannedOperation | null = null;

  function confirm(operation: PlannedOperation): PlannedOperation {
    logOperation(operation, ids);
    ids = [newUuid(), newUuid()];
    unconfirmed = null;
    return operation;
  }

  return {
    async book(operation: PlannedOperation): Promise<PlannedOperation> {
      // Without a network nothing leaves the device, and an earlier try is still the one in doubt.
      if (!isBrowserOffline()) unconfirmed = operation;
      const movements = operation.movements.map((movement, index) => ({ ...movement, id: ids[index] }));
      await createInventoryBatch(workspaceId, movements);
      return confirm(operation);
    },

    /** The try that seemed to fail and was booked after all. */
    async findBooked(): Promise<PlannedOperation | null> {
      if (!unconfirmed || isBrowserOffline()) return null;
      const { data, error } = await supabase.from('inventory_events').select('id').eq('id', ids[0]);
      if (error) throw new Error(error.message);
      if (data.length === 0) return null;
      await readWarehouse(workspaceId, { movements: true });
      return confirm(unconfirmed);
    },
  };
}

/** The history prints amount and unit side by side, so both are those of the books. */
function logOperation({ form, amount, currency, movements }: PlannedOperation, ids: readonly string[]): void {
  const money = { quantity_change: amount, unit: moneyUnitFor(currency), kind: 'finance', finance_kind: form.type };
  const logged = form.debtId ? movements.slice(0, 1) : movements;
  for (const [index, movement] of logged.entries()) {
    void logActivity('inventory_event', 'created', ids[index], movement.asset_name ?? '', { ...movement, ...money });
  }
}
