import { nameStems } from '../../../../core/text/matchNames.ts';
import type { InventoryEvent } from '../../../../core/warehouse/warehouseTypes.ts';
import { isTaskCreationRequest } from '../../../../reports/requests/taskRequest.ts';
import { draftEventActionsFromText, type InventoryEventDraft } from '../../drafts/eventDraft.ts';
import { isEventEditRequest } from '../../drafts/eventEdit.ts';
import { hasQuestionForm } from '../../requests/questions.ts';
import { extractQuotedNote } from '../../requests/textExtractors.ts';
import { amountIn } from '../answers.ts';
import { act, answerOrAsk, isReply, PASS, type ParserStep, STOP } from '../intentTypes.ts';
import { placeName } from './places.ts';

const WHICH_MOVEMENT = 'Не вижу, какую операцию править. Назови позицию или скажи «последнюю».';
const WHAT_TO_CORRECT =
  'Что исправить в операции? Например: «количество 5», «со склада в цех» или «примечание: без упаковки».';

/** «исправь последнюю выдачу, количество 5» */
export const correctMovement: ParserStep = ({ text }, context) => {
  if (!isEventEditRequest(text) || isTaskCreationRequest(text)) return PASS;
  const { events } = context;
  if (events.length === 0) return STOP;

  const order = correctionIn(text, events)
    ? text
    : answerOrAsk(
        WHICH_MOVEMENT,
        (words) => (hasQuestionForm(words) ? null : ifCorrects(`${text} ${words}`, events)),
        context,
      );
  if (isReply(order)) return order;
  const told = saysWhat(order, events)
    ? order
    : answerOrAsk(
        WHAT_TO_CORRECT,
        (words, isExact) => {
          if (hasQuestionForm(words) || (isExact && !amountIn(words))) return null;
          const completed = `${order}, ${amountIn(words) ? `количество ${words}` : words}`;
          return saysWhat(completed, events) ? completed : null;
        },
        context,
      );
  if (isReply(told)) return told;
  const { source_location: source, target_location: target, ...changes } = correctionIn(told, events) ?? {};
  return act('Правлю операцию.', text, context, [
    'UPDATE_INVENTORY_EVENT_DRAFT',
    {
      ...changes,
      ...(source && { source_location: placeName(source, context.sections) }),
      ...(target && { target_location: placeName(target, context.sections) }),
    },
  ]);
};

function correctionIn(order: string, events: readonly InventoryEvent[]): InventoryEventDraft | null {
  const [draft] = draftEventActionsFromText(order, events);
  return draft?.type === 'UPDATE_INVENTORY_EVENT_DRAFT' ? draft.payload : null;
}

const ifCorrects = (order: string, events: readonly InventoryEvent[]) => (correctionIn(order, events) ? order : null);

function saysWhat(order: string, events: readonly InventoryEvent[]): boolean {
  const { id, ...changes } = correctionIn(order, events) ?? {};
  const changed = Object.keys(changes);
  if (changed.join() !== 'note' || extractQuotedNote(order)) return changed.length > 0;
  // What is left of the order may be no note: «исправь выдачу акб: 5» holds a number that was not understood, and
  // «исправь выдачу акб» only says which one.
  const note = String(changes.note);
  const goods = nameStems(events.find((event) => event.id === id)?.asset_name ?? '').split(' ');
  const isGoods = nameStems(note)
    .split(' ')
    .every((word) => goods.includes(word));
  return !/\d/.test(note) && !isGoods;
}
