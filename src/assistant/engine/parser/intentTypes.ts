import type { BookCurrency } from '../../../core/money/currencies.ts';
import { newUuid } from '../../../core/records/ids.ts';
import type { AssigneeCandidate } from '../../../core/tasks/assignees/assigneeMatching.ts';
import type { Asset, AssetSection, InventoryEvent } from '../../../core/warehouse/warehouseTypes.ts';
import { needsConfirmation } from '../actions/confirmation.ts';
import type { UserClock } from '../dates/localTime.ts';
import type { ActionPayload, ProposedAction } from '../orchestrator/requestTypes.ts';

export type KnownTask = { id: string; title: string; status?: string; due_date?: string | null };

/** A question about an order, and the words in which the user answered it. */
export interface GivenAnswer {
  question: string;
  words: string;
  /** Counts only if it can mean nothing else. */
  isExact?: boolean;
}

/** What the conversation has said before the text. */
export interface SaidBefore {
  /** What was asked about this order so far: a step that would ask it again takes the answer instead. */
  answers?: readonly GivenAnswer[];
  /** The text of the assistant's last message. */
  lastAssistant?: string;
  /** The user's last messages, joined by line breaks. */
  recentUser?: string;
}

/** What the parser knows beside the text. It reads nothing else, on the device and on the server alike. */
export interface IntentContext extends UserClock, SaidBefore {
  workspaceId: string;
  speakerId?: string;
  assets: readonly Asset[];
  sections: readonly AssetSection[];
  /** Recent movements, newest first, with the speaker's own last ones. */
  events: readonly InventoryEvent[];
  /** The tasks as the caller knows them: an edit then names the task by id, or asks which one is meant. */
  tasks?: readonly KnownTask[];
  /** Full names of the members, so that a name counts as one in any letter case. */
  people?: readonly string[];
  /** Whom a task can be given to. A name that means none of them, or several, is asked about. */
  assignees?: readonly AssigneeCandidate[];
  /** The currency of the workspace's books. */
  currency?: BookCurrency;
  /** Why the user may not do something here. Records that he may not see are missing from this context, too. */
  refusalOf?: (action: Pick<ProposedAction, 'type' | 'payload'>) => string | null;
  /** There is no network: what only the server can do is answered so, instead of failing later. */
  offline?: boolean;
}

export interface IntentResult {
  handled: true;
  say: string;
  /** None for questions and refusals. */
  actions: ProposedAction[];
  /** The answer to what was said completes the order. */
  awaitsAnswer?: true;
  /** Nothing was ordered: only an order is offered. */
  isOffer?: true;
}

/** The message in the forms that the steps compare. */
export interface UserRequest {
  /** As typed, trimmed. */
  text: string;
  /** Without the assistant's name as a form of address, "пожалуйста" and a smile at the end. */
  addressed: string;
  /** Without words of lead-in either. */
  order: string;
  /** The same, sign for sign, without any name: «в раздел Зал выдачи» issues nothing. What decides the kind reads these. */
  unnamed: { addressed: string; order: string };
}

/** A step answers, ends the parse because the text is not for the parser, or leaves the text to the next step. */
export type StepOutcome = IntentResult | typeof STOP | typeof PASS;
export const STOP = 'stop';
export const PASS = 'pass';

export type ParserStep = (request: UserRequest, context: IntentContext) => StepOutcome;

/** A reply that changes nothing: a question, a refusal, an answer. */
export const ask = (say: string): IntentResult => ({ handled: true, say, actions: [] });

/** Ends the reading of an order, from wherever it arises, with what the user is asked or told instead. */
class Unclear extends Error {
  constructor(readonly reply: IntentResult) {
    super(reply.say);
  }
}

export const refuse = (say: string): never => {
  throw new Unclear(ask(say));
};

/** What was read, or the reply that has ended the reading. */
export function outcomeOf<Value>(read: () => Value): Value | IntentResult {
  try {
    return read();
  } catch (thrown) {
    if (thrown instanceof Unclear) return thrown.reply;
    throw thrown;
  }
}

/** Tells a reply from what was looked for. */
export const isReply = (found: unknown): found is IntentResult =>
  typeof found === 'object' && found !== null && 'handled' in found;

/** Reads an answer; null when the words don't give what was asked for. */
export type AnswerReader<Value> = (words: string, isExact: boolean) => Value | null;

/** «Петру.» says no more than «Петру». */
const LAST_MARKS = /[.!…\s]+$/;

/** What a step still has to know: what the user has answered to the question, or the question itself. */
export function answerOrAsk<Value>(question: string, read: AnswerReader<Value>, { answers = [] }: SaidBefore): Value {
  const given = answers.findLast((answer) => answer.question.startsWith(question));
  const answer = given && read(given.words.replace(LAST_MARKS, ''), given.isExact ?? false);
  if (answer === undefined || answer === null) throw new Unclear({ ...ask(question), awaitsAnswer: true });
  return answer;
}

/** An acknowledgement with the actions that follow from the user's text. */
export function act(
  say: string,
  userText: string,
  { workspaceId }: Pick<IntentContext, 'workspaceId'>,
  ...actions: [type: string, payload: ActionPayload][]
): IntentResult {
  const common = {
    status: 'confirmed',
    result: null,
    message: userText.trim(),
    confidence: 'HIGH',
    workspace_id: workspaceId,
    created_at: new Date().toISOString(),
  } as const;
  return {
    handled: true,
    say,
    actions: actions.map(([type, payload]) => ({ id: `tmp-${newUuid()}`, type, payload, ...common })),
  };
}

/** What was put together or guessed waits for the user's word. */
export const asProposal = (result: IntentResult): IntentResult => ({
  ...result,
  actions: result.actions.map((action) => (needsConfirmation(action) ? action : { ...action, shown_first: true })),
});
