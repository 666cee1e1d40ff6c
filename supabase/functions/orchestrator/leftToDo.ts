/*
 * Sifts the actions proposed for a message down to those that it really orders. Mere talk or a
 * goodbye loses what it cannot have asked for, consent to a waiting card drops the recording
 * actions, and any other message is compared with what earlier replies have done. What remains is
 * marked as a replacement if it corrects the cards still on offer. Everything is worked out from
 * the message and the history, with no state kept between calls.
 */
import { isRecordingAction } from '../../../src/assistant/engine/actions/actionTypes.ts';
import { takesUp } from '../../../src/assistant/engine/actions/meant/completedTask.ts';
import { changesLast, stillToDo } from '../../../src/assistant/engine/actions/meant/stillToDo.ts';
import type { ProposedAction } from '../../../src/assistant/engine/orchestrator/requestTypes.ts';
import { agreement } from '../../../src/assistant/engine/parser/answers.ts';
import { USE_THE_CARD } from '../../../src/assistant/engine/parser/conversation.ts';
import { asksUser } from '../../../src/assistant/engine/requests/questions.ts';
import { AT_YOUR_SERVICE, isGoodbye, isOnlyTalk } from '../../../src/assistant/engine/requests/smallTalk.ts';
import { trimText } from '../../../src/core/text/normalizeText.ts';
import type { CheckedActions } from './checkActions.ts';
import { doneActions, justDone, stillOffered } from './history.ts';
import type { Conversation } from './reply.ts';

/** Without what earlier answers have carried out, or still offer. */
export function leftToDo(conversation: Conversation, actions: readonly ProposedAction[]): CheckedActions {
  const { text, history } = conversation.asked;
  // «Да» to a card: its buttons also say what of it is meant.
  const isConsent = agreement(text, false) !== null && stillOffered(history).length > 0;
  // «Супер» to a question may agree.
  const isAnswer = isConsent || asksUser(lastReply(history));
  // A goodbye rules out only the types in MAKES_WORK: a stock movement told along with it stays,
  // unless the whole message is mere talk.
  const isUnasked = (action: ProposedAction) =>
    isRecordingAction(action) && (isOnlyTalk(text) || (MAKES_WORK.test(action.type) && isGoodbye(text)));
  if (!isAnswer && actions.some(isUnasked)) {
    const others = actions.filter((action) => !isUnasked(action));
    return { actions: others, question: AT_YOUR_SERVICE, problems: [ORDERS_NOTHING] };
  }
  // The card that is agreed to already holds the recording actions; proposing them again would
  // order them twice.
  const left = isConsent
    ? actions.filter((action) => !isRecordingAction(action))
    : stillToDo(actions, text, doneActions(history), justDone(history));
  // An empty proposal is no repetition and gets no question. One action proposed and none left is:
  // the person is sent to the waiting card, or told that it is done.
  const isRepeated = left.length === 0 && actions.length > 0;
  return {
    actions: correctsOffer(conversation, left) ? left.map(replacing) : left,
    question: isRepeated ? (stillOffered(history).length > 0 ? USE_THE_CARD : ALREADY_DONE) : null,
    problems: [],
  };
}

const MAKES_WORK = /^(?:CREATE_TASK_DRAFT|REMEMBER_FACT)$/;
const ALREADY_DONE = 'Это уже сделано. Что-нибудь ещё?';
const ORDERS_NOTHING =
  'человек прощается, благодарит или соглашается и ничего не поручает: ответь словами, без вызовов';

const lastReply = (history: Conversation['asked']['history']): string | undefined =>
  history.findLast(({ role }) => role === 'assistant')?.content.trim();

/** «Нет, лучше семь», or «в пятницу» to a task: what is offered anew takes the place of the card that still waits. */
function correctsOffer({ asked }: Conversation, actions: readonly ProposedAction[]): boolean {
  const offered = stillOffered(asked.history);
  const before = asked.history.findLast(({ role }) => role === 'user')?.content ?? '';
  const isOffered = ({ type }: { type: string }) => actions.some((action) => action.type === type);
  const titles = actions.map(({ payload }) => trimText(payload.title));
  // True for an empty list as well, hence the check of the length below. One waiting card without
  // a title makes it false.
  const isCompleted = offered.every(({ payload }) => {
    const earlier = trimText(payload?.title);
    return earlier && titles.some((title) => takesUp(title, earlier, asked.text));
  });
  // Each waiting card needs a new action of its type. If a task and a stock movement wait and only
  // a task is proposed, nothing is replaced.
  return offered.length > 0 && offered.every(isOffered) && (changesLast(asked.text, before) || isCompleted);
}

/**
 * Works on a copy, so the proposed action stays unchanged. historyMessages drops keys that begin
 * with an underscore, so the model does not see this mark in earlier calls.
 */
const replacing = (action: ProposedAction): ProposedAction => ({
  ...action,
  payload: { ...action.payload, _replaces: true },
});
