import { numeralsToDigits } from '../../../core/text/numerals.ts';
import { russian } from '../../../core/text/russianPattern.ts';
import { isTaskCreationRequest } from '../../../reports/requests/taskRequest.ts';
import { worksOffline } from '../actions/offlineActions.ts';
import { offlineLimitText } from '../actions/progressText.ts';
import { answerQuestion } from './answeredQuestion.ts';
import { parseAppCommand } from './appCommands.ts';
import {
  ask,
  type IntentContext,
  type IntentResult,
  PASS,
  type ParserStep,
  STOP,
  type UserRequest,
} from './intentTypes.ts';
import { createMoneyAccount } from './money/accounts.ts';
import { askWhetherMoney, recordMoney } from './money/movements.ts';
import { stripPersonaAddress } from './personaAddress.ts';
import { rememberFact } from './rememberFact.ts';
import { leaveLookUps, leaveReports, leaveTalk, leaveTaskEdits } from './reservedTexts.ts';
import { joinResults, splitByPlace, splitOrders } from './severalOrders.ts';
import { correctMovement } from './stock/correctMovement.ts';
import { createCard } from './stock/createAsset.ts';
import { describeCard, moveCard, renameCard, setQuantity, writeSerialNumbers } from './stock/editAsset.ts';
import { commitIssueList } from './stock/issueListCommit.ts';
import { askHowMany, recordSpokenMovement, recordStockMove, recordTransfer } from './stock/movements.ts';
import { parseNewPositionWithOperation } from './stock/newItemWithOperation.ts';
import { createSection, createSectionWithItems, parseSectionRename } from './stock/sections.ts';
import { answerWhichCard } from './tasks/answerWhichCard.ts';
import { createDescribedTask, createOrderedTask } from './tasks/createTask.ts';
import { problemSuggestion } from './tasks/problemOffer.ts';
import { parseTaskEditByTitle } from './tasks/taskEdits.ts';
import { createTaskWithResources } from './tasks/taskWithResources.ts';
import { clarificationKey } from './tasks/whichCard.ts';

/** The first step that recognises a text decides, so a narrow wording stands before a wide one. */
const STEPS: readonly ParserStep[] = [
  leaveTalk,
  leaveLookUps,
  rememberFact,
  ({ text }, { workspaceId }) => (isTaskCreationRequest(text) ? null : parseAppCommand(text, workspaceId)) ?? PASS,
  commitIssueList,
  ({ text }, context) => parseNewPositionWithOperation(text, context) ?? PASS,
  ({ text }, context) => parseTaskEditByTitle(text, context.workspaceId, context) ?? PASS,
  leaveTaskEdits,
  ({ text }, { sections, workspaceId }) => parseSectionRename(text, sections, workspaceId) ?? PASS,
  leaveReports,
  correctMovement,
  // An open question is answered before its words can be taken for a new order.
  answerWhichCard,
  createTaskWithResources,
  createOrderedTask,
  createSectionWithItems,
  createSection,
  // Accounts before goods: «добавь кассу» makes no stock card.
  createMoneyAccount,
  createCard,
  writeSerialNumbers,
  describeCard,
  forNow(renameCard),
  forNow(setQuantity),
  forNow(moveCard),
  forNow(recordMoney),
  forNow(askWhetherMoney),
  // Sentences with both places before those that leave one out.
  forNow(recordStockMove),
  forNow(recordSpokenMovement),
  forNow(recordTransfer),
  forNow(askHowMany),
  ({ text }) => problemSuggestion(text) ?? PASS,
  createDescribedTask,
];

const ASKED_OR_LATER = russian`\?|\<(?:завтра|послезавтра)\>`;

/** A longer text is a letter or a document. It may speak of goods and money, and orders nothing. */
const LONGEST_ORDER = 500;

/** Nothing moves because somebody asked about it, or said what is to happen tomorrow. */
function forNow(step: ParserStep): ParserStep {
  return (request, context) => {
    const isOrder = request.order.length <= LONGEST_ORDER && !ASKED_OR_LATER.test(request.order);
    return isOrder ? step(request, context) : PASS;
  };
}

/**
 * Turns a Russian request into actions on the workspace's records, or into a question; without a network and without a
 * language model. Null means that the text is not for the parser.
 */
export function parseLocalIntent(text: string, context: IntentContext): IntentResult | null {
  const result = readMessage(text, context);
  return result?.actions.length ? result : (answerQuestion(text.trim(), context, readMessage) ?? result);
}

function readMessage(text: string, context: IntentContext): IntentResult | null {
  const spoken = splitOrders(stripPersonaAddress(text));
  const orders = spoken.flatMap((order) =>
    order.length <= LONGEST_ORDER ? splitByPlace(order, context.assets) : [order],
  );
  return orders.length > 1
    ? joinResults(orders.map((order) => readOrder(order, context)))
    : readOrder(orders[0], context);
}

function readOrder(text: string, context: IntentContext): IntentResult | null {
  const request = readRequest(text, context);
  if (!request.text) return null;
  for (const step of STEPS) {
    const outcome = step(request, context);
    if (outcome === STOP) return null;
    if (outcome !== PASS) return context.offline ? withinReach(outcome) : outcome;
  }
  return null;
}

const PLEASE = russian`(?:^|,? )пожалуйста(?:,? |$)`;

function readRequest(message: string, context: IntentContext): UserRequest {
  const text = message.trim();
  const addressed = stripPersonaAddress(text);
  return {
    text,
    addressed,
    order: numeralsToDigits(addressed.replace(PLEASE, ' ').trim()),
    hadOpenQuestion: context.openQuestions?.has(clarificationKey(context)) ?? false,
  };
}

/** Without a network: what only the server can do is said at once. */
const withinReach = (result: IntentResult): IntentResult =>
  result.actions.every(worksOffline) ? result : ask(offlineLimitText());
