/*
 * Turns a request to edit a recorded stock movement into one UPDATE_INVENTORY_EVENT_DRAFT action.
 * The order has to pass two gates in turn: it must point to an event, then it must say what
 * changes. An answer given at either gate is appended to the order, and the longer sentence is
 * parsed again from scratch by correctionIn, so nothing but the text is carried from gate to gate.
 * The quantity and the place names are settled only after both gates.
 */
import { isMoneyAccount } from '../../../../core/money/ledger.ts';
import { nameStems } from '../../../../core/text/matchNames.ts';
import { isTaskCreationRequest } from '../../../../reports/requests/taskRequest.ts';
import { onNamedAccount } from '../../drafts/correctedAccount.ts';
import type { InventoryEventDraft } from '../../drafts/eventDraft.ts';
import {
  eventEditFromText,
  isEventEditRequest,
  meansLastEvent,
  newAmountIn,
  pickEventToEdit,
} from '../../drafts/eventEdit.ts';
import { hasQuestionForm } from '../../requests/questions.ts';
import { isStockInfoRequest } from '../../requests/stockMove.ts';
import { extractQuotedNote } from '../../requests/textExtractors.ts';
import { amountIn } from '../answers.ts';
import { act, answerOrAsk, ask, type IntentContext, PASS, type ParserStep, STOP } from '../intentTypes.ts';
import { isOrder } from '../severalOrders.ts';
import { placeName } from './places.ts';
import { amountOf, spokenWord } from './units.ts';

const WHICH_MOVEMENT = 'Не вижу, какую операцию править. Назови позицию или скажи «последнюю».';
const NONE_OF_OWN = 'Среди ваших операций такой нет. Назовите позицию: её операции я тоже вижу.';
const WHAT_TO_CORRECT =
  'Что исправить в операции? Например: «количество 5», «со склада в цех» или «примечание: без упаковки».';

/** «исправь последнюю выдачу, количество 5» */
export const correctMovement: ParserStep = ({ text }, context) => {
  if (!isEventEditRequest(text) || isTaskCreationRequest(text)) return PASS;
  // With no events there is nothing to choose from, so neither question below is put. The empty
  // payload serves only to get the refusal's wording.
  if (context.events.length === 0) {
    const refusal = context.refusalOf?.({ type: 'UPDATE_INVENTORY_EVENT_DRAFT', payload: {} });
    return refusal ? ask(refusal) : STOP;
  }

  // Any picked event will do here, even with no change beside its id; the next gate asks for the
  // change.
  const order = correctionIn(text, context)
    ? text
    : answerOrAsk(
        meansLastEvent(text) ? NONE_OF_OWN : WHICH_MOVEMENT,
        (words) => {
          const completed = `${text} ${words}`;
          // Only the answer is tested for being another request: the completed order begins with
          // text that already passed isEventEditRequest, so testing it whole would reject every
          // answer.
          return !isAnotherText(words) && correctionIn(completed, context) ? completed : null;
        },
        context,
      );
  const told = saysWhat(order, context)
    ? order
    : answerOrAsk(
        WHAT_TO_CORRECT,
        (words, isExact) => {
          if (isAnotherText(words) || (isExact && !amountIn(words))) return null;
          // A bare «5» becomes «исправь последнюю выдачу, количество 5», which the same parser
          // then reads as a quantity.
          const completed = `${order}, ${amountIn(words) ? `количество ${words}` : words}`;
          return saysWhat(completed, context) ? completed : null;
        },
        context,
      );
  const { source_location: source, target_location: target, ...changes } = correctionIn(told, context) ?? {};
  // Null leaves the quantity from correctionIn in place; a number overrides it, because it is
  // spread after the changes.
  const quantity = changes.quantity_change && correctedQuantity(told, changes.id, context);
  return act('Правлю операцию.', text, context, [
    'UPDATE_INVENTORY_EVENT_DRAFT',
    {
      ...changes,
      ...(quantity && { quantity_change: quantity }),
      ...(source && { source_location: placeName(source, context.sections) }),
      ...(target && { target_location: placeName(target, context.sections) }),
    },
  ]);
};

/** «Последний приход на 700 грамм», where the goods are kept in kilograms, is asked about like any other order. */
function correctedQuantity(order: string, id: unknown, context: IntentContext): number | null {
  const item = context.assets.find((asset) => asset.id === context.events.find((event) => event.id === id)?.asset_id);
  const amount = newAmountIn(order);
  if (!amount || !item || isMoneyAccount(item)) return null;
  return amountOf(item, context, amount.written, spokenWord(amount.counted, item));
}

/** Whoever goes on with a question or an order has not answered. */
const isAnotherText = (words: string): boolean => hasQuestionForm(words) || isOrder(words) || isEventEditRequest(words);

function correctionIn(order: string, context: IntentContext): InventoryEventDraft | null {
  const event = isStockInfoRequest(order) ? null : pickEventToEdit(context.events, order, context);
  return event && { id: event.id, ...onNamedAccount(eventEditFromText(order), event, context.assets) };
}

/**
 * True when the order holds a change beyond the event's id. A correction made of a note alone is
 * doubtful unless the note is quoted, since leftover words end up there too.
 */
function saysWhat(order: string, context: IntentContext): boolean {
  const { id, ...changes } = correctionIn(order, context) ?? {};
  const changed = Object.keys(changes);
  if (changed.join() !== 'note' || extractQuotedNote(order)) return changed.length > 0;
  // What is left of the order may be no note: «исправь выдачу акб: 5» holds a number that was not understood, and
  // «исправь выдачу акб» only says which one.
  const note = String(changes.note);
  // With goods called «Дрель ударная», the leftover «дрель» has all its stems in the name, so it
  // counts as naming the item and the user is asked what to correct.
  const goods = nameStems(context.events.find((event) => event.id === id)?.asset_name ?? '').split(' ');
  const isGoods = nameStems(note)
    .split(' ')
    .every((word) => goods.includes(word));
  return !/\d/.test(note) && !isGoods;
}
