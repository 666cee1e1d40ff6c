/*
 * Offers to take back the stock movements that a batch of carried-out actions has just created.
 * The ids drawn from the outcomes decide whether a toast appears, what it counts and which
 * movements it lists. Pressing its button removes them one after another and reports success or
 * the error in a further toast.
 */
import { describeError } from '../../../core/errors/describeError.ts';
import { tx } from '../../../core/i18n/translate.ts';
import { otherHalfId } from '../../../core/records/ids.ts';
import { trimText } from '../../../core/text/normalizeText.ts';
import { removeMovement } from '../../../core/warehouse/movements.ts';
import { eventTypeLabel } from '../../../core/warehouse/stockVocabulary.ts';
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
      // Both halves of an operation go at once.
      const operations = ids.filter((id) => !ids.slice(0, ids.indexOf(id)).includes(otherHalfId(id)));
      // Each removal is awaited before the next, which keeps the order. With ids a, b and c, where
      // b is the other half of a, operations is a, c, and c goes first. A failure ends the loop:
      // what is removed by then stays removed.
      for (const id of operations.toReversed()) await removeMovement(workspaceId, id);
      hapticUndo();
      toast.success(count === 1 ? tx('Операция отменена') : tx('Отменено операций: {count}', { count }));
    } catch (failure) {
      toast.error(describeError(failure));
    }
  };
  const title = count === 1 ? tx('Операция проведена') : tx('Проведено операций: {count}', { count });
  toast.action(title, tx('Отменить'), undo, describeMovements(outcomes, ids));
}

/** What «Отменить» takes back. */
const describeMovements = (outcomes: readonly ExecutedAction[], ids: readonly string[]): string =>
  outcomes
    .filter(({ action }) => ids.includes(String(action.result?.id)))
    .map(
      ({ action: { payload } }) =>
        `${eventTypeLabel(trimText(payload?.event_type))} · ${trimText(payload?.asset_name)}`,
    )
    .join('\n');
