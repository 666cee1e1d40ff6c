import { useState } from 'react';
import { tx } from '../../../core/i18n/translate.ts';
import { findShortage } from '../../../core/warehouse/findShortage.ts';
import type { Asset, InventoryEvent } from '../../../core/warehouse/warehouseTypes.ts';
import { useAnsweredByTyping } from '../../../ui/controls/useAnsweredByTyping.ts';
import { useToast } from '../../../ui/toast/useToast.ts';
import { type Movement, routeQuestion } from './movementForm.ts';

/** Says why a movement can't be written: in a toast, or as the question that stands under its places. */
export function useMovementCheck(failureTitle: string) {
  const toast = useToast();
  const [question, setQuestion] = useState<string | null>(null);
  const forgetQuestion = () => setQuestion(null);
  useAnsweredByTyping(question !== null, forgetQuestion);

  const passes = (movement: Movement, item: Asset, stored?: InventoryEvent): boolean => {
    // It may have been answered, though something else is wrong now.
    setQuestion(null);
    if (!(movement.quantity_change > 0)) {
      toast.error(failureTitle, tx('Уточни количество для операции.'));
      return false;
    }
    const shortage = findShortage(movement, item, stored);
    if (shortage) {
      toast.error(tx('Не хватает по позиции'), shortage);
      return false;
    }
    const asked = routeQuestion(movement);
    setQuestion(asked);
    return asked === null;
  };
  return { question, passes, forgetQuestion };
}
