import { isRecordingAction, TEXT_EDITS } from '../../../src/assistant/engine/actions/actionTypes.ts';
import { joinSteps, togetherIn, withNewItems } from '../../../src/assistant/engine/actions/prepareReply.ts';
import { tellsOwnDeed } from '../../../src/assistant/engine/actions/replyChecks.ts';
import { sanitizeAssistantReply } from '../../../src/assistant/engine/actions/sanitizeReply.ts';
import { doubtsOf } from '../../../src/assistant/engine/orchestrator/doubts.ts';
import type { ModelTool } from '../../../src/assistant/engine/orchestrator/modelTools.ts';
import { type Fault, readCalls } from '../../../src/assistant/engine/orchestrator/readCall.ts';
import type { ProposedAction } from '../../../src/assistant/engine/orchestrator/requestTypes.ts';
import { isOrderedNow } from '../../../src/assistant/engine/orchestrator/sameOrder.ts';
import { agreement } from '../../../src/assistant/engine/parser/answers.ts';
import { CARD_STILL_WAITS, cardsOf, USE_THE_CARD } from '../../../src/assistant/engine/parser/conversation.ts';
import { takesBack } from '../../../src/assistant/engine/parser/takesBack.ts';
import { findAssigneeQuestion } from '../../../src/core/tasks/assignees/resolveNames.ts';
import { booksOfRequest } from './answersToQuestions.ts';
import type { ModelAnswer } from './askModel.ts';
import { holdsList, READS_LIST } from './attachedList.ts';
import { checkActions } from './checkActions.ts';
import {
  CARD_REPLACED,
  cardsReplaced,
  correctsNote,
  inPlaceOf,
  isCorrection,
  isRepeated,
  isSameCard,
  lostWithCard,
} from './correctedCards.ts';
import { type OfferedAction, waitingCards } from './history.ts';
import { judged, saidIn } from './judged.ts';
import { meansOpenTask, ONLY_OPEN_TASK, type OpenTask } from './openTask.ts';
import { asFileAnew, type OwnDocument } from './ownDocument.ts';
import { packEdits } from './packEdits.ts';
import { asPeopleRead, withRecordIds } from './recordIds.ts';
import type { RecordNumbers } from './recordNumbers.ts';
import { assigneesOf, type WorkspaceRecords } from './records.ts';
import type { RecordText } from './recordTexts.ts';
import { type Conversation, type Reply, say } from './reply.ts';
import { readEdited, withTexts, withWholeTexts } from './textEdits.ts';
import { unfinished } from './unfinished.ts';
import { behindTransfers, countsBehind, withWhatFollows } from './withWhatFollows.ts';

export interface ReadAnswer {
  /** What can be carried out, and what may be said beside it: nothing where the model's own words are not true. */
  reply: Reply;
  /** What the person has to say first. */
  question: string | null;
  /** Why the answer goes back to the model; if it comes again, what is left of it is shown before it is carried out. */
  faults: Fault[];
}

/** What one request has told the model. */
export interface Told {
  offered: readonly ModelTool[];
  records: WorkspaceRecords;
  task: OpenTask | null;
  numbers: RecordNumbers;
  texts: Map<string, RecordText>;
  /** The file that the chat has made last, where the space doesn't hold it. */
  own: OwnDocument | null;
  /** The message with its files, as the model read it. */
  message: string;
  hasPictures: boolean;
  /** The whole request. */
  sent: string;
  /** What waits for «дальше». */
  next: readonly OfferedAction[];
}

/**
 * An answer of the model: its calls are read, completed by what only the records can say, and held against the few
 * principles of `DOUBTS`. Nothing here makes another call of one.
 */
export async function readAnswer(
  conversation: Conversation,
  { text: written, calls }: ModelAnswer,
  told: Told,
): Promise<ReadAnswer> {
  const { asked, caller, access } = conversation;
  const { offered, records, numbers, task, texts } = told;
  const called = { ...records, speakerId: caller.user.id };
  const read = readCalls(calls, offered, {
    now: asked.saidAt,
    timeZone: asked.timeZone,
    withIds: (action) => withRecordIds(action, numbers, called),
    dueOf: (taskId) => (task ?? records.tasks.find(({ id }) => id === taskId))?.due_date,
  });
  const faults = read.flatMap((call) => call.faults);
  const sound = read.flatMap(({ action, faults: own }) =>
    action && own.every(({ isBeside }) => isBeside) ? [action] : [],
  );
  const own = sound.filter((action) => !task || meansOpenTask(action, task));
  await readEdited(conversation, own, records, texts);
  const edits = own.map((action) => withTexts(action, texts));
  faults.push(...edits.flatMap((edit) => edit.faults));

  const whole = edits
    .filter((edit) => !edit.faults.some(({ check }) => check === 'quotation'))
    .map(({ action }) => asFileAnew(action, told.own));
  const known = withNewItems(records, whole);
  const checked = await checkActions(conversation, withWhatFollows(whole, known), records);
  const ready = await unfinished(conversation, checked.actions, records);
  const heard = {
    said: saidIn(conversation, told),
    records: withNewItems(judged(records, booksOfRequest(conversation), texts), whole),
  };
  const waiting = waitingCards(asked.history);
  // «Да» to a card: it waits on, and another one beside it would store the same twice.
  const isWaiting = (action: ProposedAction) =>
    waiting.some((card) => isSameCard(action, card) && !correctsNote(action, card, asked)) &&
    !isOrderedNow(action, heard);
  // «Их 10» repeats a card with a new item and its receipt: the one could not be carried out without the other.
  const isCorrected = (group: readonly ProposedAction[]) =>
    !group.every(isWaiting) &&
    (isCorrection(asked) ||
      waiting.some((card) => group.some((action) => isSameCard(action, card)) && isRepeated(card, waiting, group)));
  const corrected = togetherIn(ready.actions).filter(isCorrected).flat();
  const wanted = ready.actions.filter((action) => corrected.includes(action) || !isWaiting(action));
  const actions = countsBehind(behindTransfers(wanted, heard.records.assets), asked.text);
  // What waits for «дальше» may be ordered anew, or put right.
  const open = [...told.next, ...waiting];
  const replaced = cardsReplaced(actions, waiting, asked, heard, told.next);
  const answer = { actions, ...heard };
  const stranger = access.gate.isTeam && findAssigneeQuestion(actions, assigneesOf(records.people, access));
  faults.push(
    ...checked.faults,
    ...ready.faults,
    ...actions.flatMap((action, at) => {
      const card = replaced[at];
      const isWhole = !card || isRepeated(card, open, actions);
      return [...doubtsOf(action, answer), ...lostWithCard(action, card, isWhole)];
    }),
    ...(stranger ? [{ check: 'assignee', told: stranger, question: stranger }] : []),
  );

  const text = asPeopleRead(written, numbers, records);
  const honest = sanitizeAssistantReply(text, actions, 'auto', asked.text);
  const isTrue = honest === text && !(actions.length === 0 && tellsOwnDeed(text, asked.text));
  const agrees = agreement(asked.text, false) && cardsOf(asked.history).isOffered && !text.includes('?');
  const question =
    [
      actions.length === 0 && (agrees || ready.actions.length > 0) ? USE_THE_CARD : null,
      task && own.length < sound.length ? ONLY_OPEN_TASK : null,
      checked.question,
      ...faults.map((fault) => fault.question),
    ].find(Boolean) ?? null;
  if (actions.length === 0 && (!text || !isTrue) && holdsList(conversation)) {
    return { reply: say(READS_LIST), question: null, faults };
  }
  if (calls.length === 0 && !isTrue && !question && offered.length > 0)
    faults.push({ check: 'words', told: NOTHING_CALLED });
  // Beside a file or a picture the client says itself what happens.
  const isOnlyMade = actions.length > 0 && !actions.some(isRecordingAction);
  // What stood beside calls that can't be carried out would promise them.
  const isPromise = actions.length === 0 && calls.length > 0 && !text.includes('?');
  const shown = (isTrue && !isPromise) || (!isTrue && actions.length > 0 && !isOnlyMade) ? honest : '';
  // «Не надо» takes back what was offered last, and nothing above it.
  const leavesCard = actions.length === 0 && takesBack(asked.text) && cardsOf(asked.history).waitsAbove;
  const said = leavesCard && shown && !shown.includes('?') ? `${shown} ${CARD_STILL_WAITS}` : shown;
  const isOlder = !asked.capabilities.includes(TEXT_EDITS);
  const edited = isOlder ? actions.map((action) => withWholeTexts(action, texts)) : actions;
  const replaces = replaced.some((card) => card && waiting.includes(card));
  return {
    reply: {
      text: [said, replaces && CARD_REPLACED].filter(Boolean).join(' '),
      actions: packEdits(joinSteps(edited.map((action, at) => inPlaceOf(action, replaced[at])))),
    },
    question,
    faults,
  };
}

const NOTHING_CALLED =
  'Инструмент не вызван, поэтому ничего не изменилось. Если человек что-то поручил или рассказал, что сделано, вызови инструмент. Если нет, ответь ещё раз.';
