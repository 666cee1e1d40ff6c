import { russian, textAfter } from '../../../../core/text/russianPattern.ts';
import { findAssets } from '../../../../core/warehouse/findAssets.ts';
import { draftEventActionsFromText } from '../../drafts/eventDraft.ts';
import { isEventEditRequest, pickEventToEdit } from '../../drafts/eventEdit.ts';
import { act, ask, PASS, type ParserStep, STOP } from '../intentTypes.ts';

const CANCEL = russian`^(?:отмени|удали) .{0,40}(?:операци|выдач|приход|списани|перемещени)[а-яё]{0,3}`;
const WHICH_MOVEMENT = 'Не вижу, какую операцию править. Назови позицию или скажи «последнюю».';

/** «исправь последнюю выдачу, количество 5», «отмени последнюю операцию» */
export const correctMovement: ParserStep = ({ text, order }, context) => {
  const cancels = order.match(CANCEL);
  if (!cancels && !isEventEditRequest(text)) return PASS;
  if (context.events.length === 0) return STOP;
  if (cancels) {
    const event = pickEventToEdit(context.events, text);
    const named = findAssets(context.assets, textAfter(cancels));
    const isOther = named.length > 0 && !named.some(({ name }) => name === event?.asset_name);
    if (!event || isOther) return ask(WHICH_MOVEMENT);
    return act('Отменяю операцию.', text, context, ['DELETE_INVENTORY_EVENT_DRAFT', { id: event.id }]);
  }

  const [draft] = draftEventActionsFromText(text, context.events);
  if (draft?.type !== 'UPDATE_INVENTORY_EVENT_DRAFT') return ask(WHICH_MOVEMENT);
  const changes = Object.keys(draft.payload).filter((key) => key !== 'id');
  if (changes.length === 0) return ask('Что исправить в операции: количество, место или примечание?');
  return act('Правлю операцию.', text, context, [draft.type, draft.payload]);
};
