import { draftEventActionsFromText } from '../../drafts/eventDraft.ts';
import { isEventEditRequest } from '../../drafts/eventEdit.ts';
import { act, ask, PASS, type ParserStep, STOP } from '../intentTypes.ts';

/** «исправь последнюю выдачу, количество 5» */
export const correctMovement: ParserStep = ({ text }, context) => {
  if (!isEventEditRequest(text)) return PASS;
  if (context.events.length === 0) return STOP;
  const [draft] = draftEventActionsFromText(text, context.events);
  if (draft?.type !== 'UPDATE_INVENTORY_EVENT_DRAFT') {
    return ask('Не вижу, какую операцию править. Назови позицию или скажи «последнюю».');
  }
  return act('Правлю операцию.', text, context, [draft.type, draft.payload]);
};
