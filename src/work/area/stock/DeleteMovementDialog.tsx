/*
 * Asks about one movement and removes it when the answer is yes. The question, the busy state and
 * the failure message belong to DeleteQuestion, which receives the removal as a promise and closes
 * once it resolves. A removal takes one of two ways: the movement is withdrawn, or its row is
 * deleted on the backend.
 */
import { logActivity } from '../../../core/activity/logActivity.ts';
import { supabase } from '../../../core/backend/client.ts';
import { tx } from '../../../core/i18n/translate.ts';
import { guardedCardDelete } from '../../../core/records/guardedCard.ts';
import { withdrawMovement } from '../../../core/warehouse/movements.ts';
import { eventTypeLabel } from '../../../core/warehouse/stockVocabulary.ts';
import { patchWarehouseCache } from '../../../core/warehouse/warehouseCache.ts';
import type { InventoryEvent } from '../../../core/warehouse/warehouseTypes.ts';
import { useToast } from '../../../ui/toast/useToast.ts';
import { DeleteQuestion } from './DeleteQuestion.tsx';

interface DeleteMovementDialogProps {
  open: boolean;
  onClose: () => void;
  event: InventoryEvent;
  /** What the list calls the operation, when not by the type of its movement. */
  type?: string;
}

/** Deletes a movement; the backend takes its change of the balance back. */
export function DeleteMovementDialog({
  event,
  type = eventTypeLabel(event.event_type),
  ...dialog
}: DeleteMovementDialogProps) {
  const toast = useToast();
  const { id, workspace_id: workspaceId, asset_name: name } = event;

  // Errors are not caught here: a rejection has to reach DeleteQuestion, which would otherwise
  // close as if the movement were gone.
  const remove = async () => {
    // Tried first. When it succeeds, the backend delete, the cache change and the log entry are
    // all skipped.
    if (!(await withdrawMovement(workspaceId, id))) {
      await guardedCardDelete(supabase, 'inventory_events', id, workspaceId);
      // Comes after the delete, so a refused delete leaves the cached movement as it was.
      await patchWarehouseCache(workspaceId, (cache) => cache.change('events', () => null, id));
      // Not awaited, so a slow log does not hold back the message.
      void logActivity('inventory_event', 'deleted', id, name || 'Операция');
    }
    toast.success(tx('Операция удалена'), undefined, undefined, 'delete');
  };

  return (
    <DeleteQuestion
      {...dialog}
      title={tx('Удалить операцию?')}
      description={
        name
          ? tx('Операция «{type}» для актива «{name}» будет удалена безвозвратно.', { type, name })
          : tx('Операция «{type}» будет удалена безвозвратно.', { type })
      }
      onDelete={remove}
    />
  );
}
