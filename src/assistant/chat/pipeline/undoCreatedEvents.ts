import { describeError } from '../../../core/errors/describeError.ts';
import { tx } from '../../../core/i18n/translate.ts';
import { removeMovement } from '../../../core/warehouse/movements.ts';
import { hapticUndo } from '../../../ui/motion/haptics.ts';
import type { ToastApi } from '../../../ui/toast/useToast.ts';
import { type ExecutedAction, onlineCreatedEventIds } from '../../engine/actions/operationResult.ts';

export function offerUndoForCreatedEvents(
  toast: ToastApi,
  workspaceId: string,
  outcomes: readonly ExecutedAction[],
): void {
  const ids = onlineCreatedEventIds(outcomes);
  const count = ids.length;
  if (count === 0) return;

  const undo = async () => {
    try {
      // The last one first: it may have drawn on what an earlier one brought in.
      for (const id of ids.toReversed()) await removeMovement(workspaceId, id);
      hapticUndo();
      toast.success(count === 1 ? tx('Операция отменена') : tx('Отменено операций: {count}', { count }));
    } catch (failure) {
      toast.error(describeError(failure));
    }
  };
  const title = count === 1 ? tx('Операция проведена') : tx('Проведено операций: {count}', { count });
  toast.action(title, tx('Отменить'), undo);
}
