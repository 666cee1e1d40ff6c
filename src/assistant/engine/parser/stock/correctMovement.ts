import { isTaskCreationRequest } from '../../../../reports/requests/taskRequest.ts';
import { draftEventActionsFromText } from '../../drafts/eventDraft.ts';
import { isEventEditRequest } from '../../drafts/eventEdit.ts';
import { extractQuotedNote } from '../../requests/textExtractors.ts';
import { act, ask, PASS, type ParserStep, STOP } from '../intentTypes.ts';

const WHICH_MOVEMENT = 'Не вижу, какую операцию править. Назови позицию или скажи «последнюю».';

/** «исправь последнюю выдачу, количество 5» */
export const correctMovement: ParserStep = ({ text }, context) => {
  if (!isEventEditRequest(text) || isTaskCreationRequest(text)) return PASS;
  if (context.events.length === 0) return STOP;

  const [draft] = draftEventActionsFromText(text, context.events);
  if (draft?.type !== 'UPDATE_INVENTORY_EVENT_DRAFT') return ask(WHICH_MOVEMENT);
  const changes = Object.keys(draft.payload).filter((key) => key !== 'id');
  // «исправь выдачу акб: 5»: what is left of the order is no note, but a number that was not understood.
  const isUnread = changes.join() === 'note' && /\d/.test(String(draft.payload.note)) && !extractQuotedNote(text);
  if (changes.length === 0 || isUnread) return ask('Что исправить в операции: количество, место или примечание?');
  return act('Правлю операцию.', text, context, [draft.type, draft.payload]);
};
