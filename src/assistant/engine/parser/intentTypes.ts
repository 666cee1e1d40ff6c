import type { BookCurrency } from '../../../core/money/currencies.ts';
import { newUuid } from '../../../core/records/ids.ts';
import type { Asset, AssetSection, InventoryEvent } from '../../../core/warehouse/warehouseTypes.ts';
import type { ActionPayload, ProposedAction } from '../orchestrator/requestTypes.ts';
import type { OpenQuestions } from './tasks/whichCard.ts';

/** The user's own clock. Without a time zone the device's own holds. */
export interface UserClock {
  now?: Date;
  timeZone?: string;
}

export type KnownTask = { id: string; title: string };

/** What the parser knows beside the text. It reads nothing else, on the device and on the server alike. */
export interface IntentContext extends UserClock {
  workspaceId: string;
  /** The conversation; keeps the open questions of two conversations apart. */
  threadId?: string;
  assets: readonly Asset[];
  sections: readonly AssetSection[];
  /** Recent movements, newest first. */
  events: readonly InventoryEvent[];
  /** The tasks as the caller knows them: an edit then names the task by id, or asks which one is meant. */
  tasks?: readonly KnownTask[];
  /** Full names of the members, so that a name counts as one in any letter case. */
  people?: readonly string[];
  /** The text of the assistant's last message. */
  lastAssistant?: string;
  /** The user's last messages, joined by line breaks. */
  recentUser?: string;
  /** The currency of the workspace's books. */
  currency?: BookCurrency;
  /**
   * Questions that wait for an answer. The device keeps one map until sign-out; the server makes a new one for every
   * request, or one user would answer another's question.
   */
  openQuestions?: OpenQuestions;
  /** There is no network: what only the server can do is answered so, instead of failing later. */
  offline?: boolean;
}

export interface IntentResult {
  handled: true;
  say: string;
  /** None for questions and refusals. */
  actions: ProposedAction[];
}

/** The message in the forms that the steps compare. */
export interface UserRequest {
  /** As typed, trimmed. */
  text: string;
  /** Without the assistant's name as a form of address. */
  addressed: string;
  /** Without "пожалуйста" and words of lead-in either. */
  order: string;
  /** A which-card question was open when the message came. */
  hadOpenQuestion: boolean;
}

/** A step answers, ends the parse because the text is not for the parser, or leaves the text to the next step. */
export type StepOutcome = IntentResult | typeof STOP | typeof PASS;
export const STOP = 'stop';
export const PASS = 'pass';

export type ParserStep = (request: UserRequest, context: IntentContext) => StepOutcome;

/** A reply that changes nothing: a question, a refusal, an answer. */
export const ask = (say: string): IntentResult => ({ handled: true, say, actions: [] });

/** Tells a reply from the record that was looked for. */
export const isReply = (found: object): found is IntentResult => 'handled' in found;

/** An acknowledgement with the actions that follow from the user's text. */
export function act(
  say: string,
  userText: string,
  { workspaceId }: Pick<IntentContext, 'workspaceId'>,
  ...actions: [type: string, payload: ActionPayload][]
): IntentResult {
  return {
    handled: true,
    say,
    actions: actions.map(([type, payload]) => buildIntentAction(type, payload, workspaceId, userText)),
  };
}

export function buildIntentAction(
  type: string,
  payload: ActionPayload,
  workspaceId: string,
  userText: string,
): ProposedAction {
  return {
    id: `tmp-${newUuid()}`,
    type,
    payload,
    status: 'confirmed',
    result: null,
    message: userText.trim(),
    confidence: 'HIGH',
    workspace_id: workspaceId,
    created_at: new Date().toISOString(),
  };
}
